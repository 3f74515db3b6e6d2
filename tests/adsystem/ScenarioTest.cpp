/*
 * Plays whole scenarios with the ad modules: settings such as "network" and "ads.video" decide
 * what a module meets, time is moved on by hand, and the listener's calls are compared as lines of
 * text. Modules are built before the communicator starts, so that they take part in the
 * connection. Each check expects just the lines since the one before, which makes the order of
 * steps within a test matter. Calls that start something return at once, and their outcome arrives
 * as later lines.
 */
#include "tests/adsystem/AdSystemForTests.h"

namespace {

TEST_F(AdSystemTest, startsWithItsModulesAndTriesAgainWhileOffline) {
    set("network", "offline");
    const Video video(communicator, &listener, parameters);
    communicator.Start();
    EXPECT_THAT(heardWithin(1), ElementsAre("device known", "not connected"));
    EXPECT_FALSE(communicator.IsConnected());
    set("network", "online");
    // Start() is not called again: the communicator retries by itself, and eleven seconds are
    // enough for the next attempt.
    EXPECT_THAT(heardWithin(11), ElementsAre("connected", "videos from 2"));
    EXPECT_TRUE(communicator.IsConnected());
}

TEST_F(AdSystemTest, rewardedVideosEndAsTheyWill) {
    // Loading depends on both columns: "reward" without a network ends like "none". Closing early
    // still counts as an impression but brings no reward line.
    const struct { const char* setting; const char* network; Lines loading, showing; } cases[] = {
        {"reward", "online", {"video loaded hall"}, {"video open hall", "impression 2 5000", "reward video_reward 1 hall", "video closed hall"}},
        {"close", "online", {"video loaded hall"}, {"video open hall", "impression 2 5000", "video closed hall"}},
        {"none", "online", {"video not loaded hall no video"}, {"video not open hall not loaded"}},
        {"reward", "offline", {"video not loaded hall no video"}, {"video not open hall not loaded"}},
    };
    Video video(communicator, &listener, parameters);
    start();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.setting);
        set("ads.video", c.setting);
        set("network", c.network);
        video.Load("hall");
        // Load() only begins the loading, and the video shown in the row before has been used up,
        // so nothing is available yet.
        EXPECT_FALSE(video.IsAvailable("hall"));
        EXPECT_EQ(heardWithin(2), c.loading);
        EXPECT_EQ(video.IsAvailable("hall"), c.loading[0] == "video loaded hall");
        // Also called when loading failed, since the refusal has to be reported to the listener
        // too.
        video.Show("hall");
        EXPECT_EQ(heardWithin(2), c.showing);
        EXPECT_FALSE(video.IsAvailable("hall"));
    }
    // Both can still be asked after the last rows loaded nothing, and they agree with the reward
    // line of the first row.
    EXPECT_EQ(video.GetRewardCurrency("hall"), "video_reward");
    EXPECT_EQ(video.GetRewardAmount("hall"), 1.0f);
}

TEST_F(AdSystemTest, ownInterstitialReportsEachButtonInBothForms) {
    // The row with "removed 1" has to stay last: after it ShowCustom() returns false, while every
    // row expects it to return true. In the other rows a new ad is loaded after closing, which
    // readies the next round.
    const struct { const char* button; const char* network; Lines heard; } cases[] = {
        {"1", "online", {"shown", "pressed 1", "closed 1", "loaded"}},
        {"2", "online", {"shown", "pressed 2", "closed 2", "loaded"}},
        {"0", "offline", {"shown", "failed 0 1", "closed 1", "loaded"}},
        {"0", "online", {"shown", "pressed 0", "closed 0", "removed 1"}},
    };
    set("ads.interstitial", "0");
    SablewrightInterstitial ad(communicator, &listener, parameters);
    EXPECT_FALSE(ad.Show());
    start();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.button);
        set("ads.interstitial", c.button);
        set("network", c.network);
        // Both forms report the same events and differ in the first word, so "shown" is expected
        // as "ad shown" and then as "custom shown".
        for (const std::string form : {"ad ", "custom "}) {
            EXPECT_TRUE(form == "ad " ? ad.Show() : ad.ShowCustom());
            Lines expected;
            for (const auto& line : c.heard) expected.push_back(form + line);
            EXPECT_EQ(heardWithin(3), expected);
        }
    }
    EXPECT_FALSE(ad.ShowCustom());
    // The image is still delivered when there is no ad left to show.
    ad.RequestImageBitmap();
    EXPECT_THAT(heardWithin(1), ElementsAre("bitmap 64 4 4"));
}

TEST_F(AdSystemTest, playerIsAskedForConsent) {
    Privacy::AddListener(listener);
    // Refusing comes first, so the second round also shows that a player can change the answer
    // through the options.
    for (const bool agrees : {false, true}) {
        set("ads.consent", agrees ? "true" : "false");
        agrees ? Privacy::ShowGDPROptionsPopup() : Privacy::RequestGDPRConsentPopup();
        EXPECT_THAT(heardWithin(1), ElementsAre("consent closed"));
        // The configurations are ordered: values below noConsent stand for a player who agreed.
        EXPECT_EQ(Privacy::GetGoogleAdsConfiguration() < Privacy::noConsent, agrees);
    }
}

TEST_F(AdSystemTest, offersComeAndGo) {
    set("ads.offer", "half price");
    const Offers offers(communicator, &listener);
    communicator.Start();
    EXPECT_THAT(heardWithin(2), ElementsAre("device known", "connected", "next offer 1 1", "offer 1 1 60 half price"));
    // As long as the 60 in the offer's line, after which the offer ends without any call from the
    // game.
    passTime(60);
    EXPECT_THAT(listener.heard(), ElementsAre("offer over"));
}

TEST_F(AdSystemTest, savesGoToThePlayerAndConflictsAreResolved) {
    set("ads.save.conflict", "true");
    Saves saves(communicator, &listener);
    EXPECT_TRUE(saves.Read().empty());
    communicator.Start();
    // Called before the connection is up; the player is set once it is there, so "connected" comes
    // first.
    saves.SetPlayerId("anna");
    EXPECT_THAT(heardWithin(1), ElementsAre("device known", "connected", "player anna", "conflict 1 saved elsewhere 1 Another device", "saves ready"));
    EXPECT_TRUE(saves.IsConflictPending());

    // Zero bytes at both ends show that the data is kept by length and not cut like a C string.
    const Bytes data = {0, 255, 0};
    // The 1 is the number from the conflict line. Resolving leaves a save pending, and Flush()
    // sends it.
    saves.ResolveConflict(1, data, true, false);
    EXPECT_FALSE(saves.IsConflictPending());
    EXPECT_TRUE(saves.IsSavePending());
    saves.Flush();
    EXPECT_THAT(heardWithin(1), ElementsAre("save state 1", "save state 0"));
    EXPECT_EQ(saves.Read(), data);

    set("network", "offline");
    // Empty data is a valid save. It replaces the three bytes locally even though sending it
    // fails.
    saves.Write({});
    saves.Flush();
    saves.SetPlayerId("boris");
    EXPECT_THAT(heardWithin(1), ElementsAre("save state 1", "saves not connected", "player not connected"));
    EXPECT_TRUE(saves.Read().empty());
    saves.UnsetPlayerId();
    EXPECT_THAT(heardWithin(1), ElementsAre("no player"));
    EXPECT_FALSE(saves.IsPlayerSet());
}

TEST_F(AdSystemTest, contentFilesComeInSteps) {
    DLC files(communicator, &listener, parameters);
    // Files left by an earlier run would be found up to date and never loaded.
    std::filesystem::remove_all(files.GetPathToDlcFolder());
    start();
    // Updates and checks draw their numbers from one count, and the number returned here opens the
    // values in each line about that file.
    EXPECT_EQ(files.UpdateDlcFile("room.pak", false), 1);
    EXPECT_THAT(heardWithin(1), ElementsAre("file begun 1 4000", "file 1 1000 4000", "file 1 2000 4000", "file 1 3000 4000",
                                            "file 1 4000 4000", "file complete 1 room.pak"));
    EXPECT_TRUE(std::filesystem::exists(files.GetPathToDlcFolder() + "room.pak"));
    EXPECT_EQ(files.DlcFileSize("room.pak"), 4000);
    EXPECT_EQ(files.UpdateDlcFile("room.pak", false), 2);
    EXPECT_EQ(files.DlcFileUpToDate("cellar.pak"), 3);
    EXPECT_THAT(heardWithin(1), ElementsAre("file up to date 2", "file checked 3 0"));

    EXPECT_EQ(files.UpdateDlcFile("cellar.pak", false), 4);
    // Long enough for the first of four steps, so the cancellation falls in the middle of loading.
    passTime(0.3);
    files.CancelDlcUpdate(4);
    EXPECT_THAT(heardWithin(1), ElementsAre("file begun 4 4000", "file 4 1000 4000", "file canceled 4"));
    EXPECT_EQ(files.UpdateDlcFile("cellar.pak", "attic.pak", true), 5);
    passTime(0.3);
    set("network", "offline");
    EXPECT_THAT(heardWithin(1), ElementsAre("file begun 5 4000", "file 5 1000 4000", "file failed 5 1"));
    // Neither the canceled nor the failed update leaves a file behind.
    EXPECT_FALSE(files.DlcFileExists("cellar.pak"));
    EXPECT_EQ(timesRecorded("DLC.UpdateDlcFile [\"cellar.pak\",\"attic.pak\",true]"), 1);
}

TEST_F(AdSystemTest, otherModulesReportToo) {
    set("ads.points", "7");
    // A gift that the listener does not take is offered again, and once taken it does not come
    // back.
    listener.takesPoints = false;
    const Points points(communicator, &listener);
    Interstitials interstitials(communicator, &listener, parameters);
    Banners banners(communicator, &listener, parameters);
    Offerwalls offerwalls(communicator, &listener, parameters);
    SablewrightOfferwall games(communicator, &listener, parameters);
    Friends friends(communicator, &listener);
    EXPECT_FALSE(interstitials.Show());
    communicator.Start();
    passTime(0.25);
    passTime(0.1);
    EXPECT_THAT(listener.heard(), ElementsAre("device known", "connected", "points gift 7"));
    listener.takesPoints = true;
    EXPECT_THAT(heardWithin(1), ElementsAre("points gift 7"));

    EXPECT_TRUE(interstitials.Show());
    EXPECT_THAT(heardWithin(2), ElementsAre("interstitial shown 2", "interstitial hidden 2"));
    EXPECT_TRUE(banners.AllowedToShow());
    banners.Show();
    // No time passes between the two calls, yet both are reported, in order.
    banners.Hide();
    EXPECT_THAT(heardWithin(1), ElementsAre("banner open 2", "banner closed 2"));
    EXPECT_TRUE(offerwalls.Show());
    EXPECT_THAT(heardWithin(2), ElementsAre("offerwall shown 2", "offerwall points 2 5", "offerwall hidden 2"));

    SablewrightOfferwall::GameAd game;
    EXPECT_FALSE(games.GetAdByIndex(game, 0));
    games.RefreshAdsList();
    EXPECT_THAT(heardWithin(1), ElementsAre("games loaded 2"));
    EXPECT_TRUE(games.GetAdByIndex(game, 0));
    EXPECT_EQ(game.link, "https://ads.example/lantern");
    // The result is false, but the structure is filled in all the same: the title is new and the
    // link of the ad before is cleared.
    EXPECT_FALSE(games.GetAdByIndex(game, 1)); // leads nowhere yet
    EXPECT_EQ(game.gameTitle, "Raven");
    EXPECT_EQ(game.link, "");

    friends.SetProgress({0, 1, 2});
    friends.InviteFriends(1, {"boris", "anna"}, 2);
    friends.RequestFriendsProgress({"anna"});
    friends.GetChallengers();
    // No friends, no line. The two invitations above are expected as anna, then boris, though they
    // were passed the other way round.
    friends.InviteFriends(1, {}, 0);
    EXPECT_THAT(heardWithin(1), ElementsAre("invited 1 anna 1", "invited 1 boris 1", "progress 2 anna 3", "challenger 3 anna", "challenger 3 boris"));
}

} // namespace
