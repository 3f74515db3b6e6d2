#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Energy/EnergyBankClaimWindow.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Offers/AdProcessLayer.h"
#include "Classes/Offers/AdsManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/host/Application.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "tests/game/GameTest.h"
#include "tools/game-server/GameServer.h"

#include <set>

using namespace offerServices;
using engine::TouchPhase;
using engine::Vec2;

namespace {

class Offers : public GameTest {
protected:
    Offers() { options.energy = 10; }

    bool begin() {
        if (!start()) return false;
        player().ignoring = {"rewards", "WND_NO_ENERGY", "WND_STORE", "WND_PAUSE", "WND_SPECIAL_OFFER", "WND_AD_CONSENT", "WND_ENERGY_BANK_CLAIM"};
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
        return game().passUntil([] { return AdsManager::getInstance().isEnergyAdAvailable(); }, 5);
    }

    // As soon as it shows, and whatever else goes on.
    testing::AssertionResult press(const std::string& name, const std::string& pictureName = {}) {
        if (!game().passUntil([&] { return sight::find(name) != nullptr; }, 10)) return did(false) << name << " doesn't show";
        pass(1);
        if (!pictureName.empty()) picture(pictureName);
        return did(sight::find(name) && player().tapNode(*sight::find(name))) << name;
    }

    bool layerGoes(double seconds = 10) { return game().passUntil([] { return !sight::find("AD_PROCESS_LAYER"); }, seconds); }

    bool shows(const std::string& name, double within = 5) { return game().passUntil([&] { return sight::find(name) != nullptr; }, within); }
    bool goes(const std::string& name, double within = 5) { return game().passUntil([&] { return !sight::find(name); }, within); }

    static engine::ScrollView& storeList() { return dynamic_cast<engine::ScrollView&>(*sight::find("scroll_view")); }
    // How much of the list has gone out at the top.
    static float scrolledOff() { return storeList().getInnerContainerSize().height - storeList().getContentSize().height + storeList().getInnerContainerPosition().y; }

    void openLink(const std::string& link) {
        game().application().onDeepLink(link);
        AdsManager::getInstance().onAfterGainFocus();
    }
};

TEST_F(Offers, aVideoPaysOnceAndItsEnergyOutlastsARestart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
        ASSERT_TRUE(press("btn_watch_ad", "no-energy"));
        ASSERT_TRUE(press("complete_btn", "video-reward"));
        ASSERT_TRUE(layerGoes());
        AdsManager::getInstance().receiveAd(AdsManager::rewardedVideo);
        EXPECT_EQ(inventory().getEnergy(), 30);
    });
    ASSERT_TRUE(start());
    EXPECT_EQ(inventory().getEnergy(), 30);
}

TEST_F(Offers, aVideoPaysOnceThoughTheGameEndsDuringItsFlight) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
        ASSERT_TRUE(press("complete_btn"));
        pass(0.3);
        ASSERT_TRUE(sight::find("AD_PROCESS_LAYER"));
    });
    ASSERT_TRUE(start());
    pass(3);
    EXPECT_FALSE(sight::find("AD_PROCESS_LAYER"));
    EXPECT_EQ(inventory().getEnergy(), 30);
}

TEST_F(Offers, theTutorialLeadsToTheFreeOffer) {
    ASSERT_TRUE(begin());
    TutorialsSystem::getInstance().setTutorialsEnabled(true);
    TutorialsSystem::getInstance().resetTutorial("NO_ENERGY");
    inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(press("btn_add_energy", "energy-tutorial"));
    ASSERT_TRUE(press("free_offer/btn_action", "free-offer"));
    pass(3);
    EXPECT_EQ(inventory().getEnergy(), 60);
    EXPECT_TRUE(TutorialsSystem::getInstance().isTutorialCompleted("NO_ENERGY"));
}

TEST_F(Offers, aVideoThatIsClosedEarlyPaysNothing) {
    options.device = {"ads.video=close"};
    ASSERT_TRUE(begin());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    ASSERT_TRUE(sight::find("AD_PROCESS_LAYER"));
    ASSERT_TRUE(layerGoes());
    AdsManager::getInstance().receiveAd(AdsManager::rewardedVideo);
    EXPECT_EQ(inventory().getEnergy(), 10);
    player().pressBackKey();
    EXPECT_TRUE(game().passUntil([] { return windows().isWindowOpen("WND_QUIT_GAME"); }, 2));
}

TEST_F(Offers, theGameIsSilentUnderAVideo) {
    options.device = {"ads.video=close"};
    ASSERT_TRUE(begin());
    const auto isSilent = [] { return AudioManager::getInstance()->getMusicVolumeMultiplier() == 0 && AudioManager::getInstance()->getSoundsVolumeMultiplier() == 0; };
    ASSERT_FALSE(isSilent());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    EXPECT_TRUE(game().passUntil(isSilent, 5));
    EXPECT_TRUE(game().passUntil([&] { return !isSilent(); }, 10));
}

TEST_F(Offers, aVideoThatTheServerNeverConfirmsPaysNothing) {
    options.device = {"ads.reward.server="};
    ASSERT_TRUE(begin());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    ASSERT_TRUE(layerGoes(70));
    inventory().addEnergy(1, eEnergyOperationType::RECEIVED_BONUS); // no longer held back
    EXPECT_EQ(inventory().getEnergy(), 11);
}

TEST_F(Offers, aVideoThatTheServerConfirmsOnlyAfterARestartStillPays) {
    options.device = {"ads.reward.server="};
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
        pass(10);
        ASSERT_TRUE(sight::find("AD_PROCESS_LAYER")) << "it still waits for the server's word";
    });
    ASSERT_TRUE(begin());
    ASSERT_TRUE(game().server().service().rewardVideo(server().getPlayerID()));
    ASSERT_TRUE(shows("complete_btn", 100));
    ASSERT_TRUE(press("complete_btn") && layerGoes());
    EXPECT_EQ(inventory().getEnergy(), 30);
}

// The amounts that come with the start hold its reward already.
TEST_F(Offers, aVideoPaysOnceThoughTheGiftBeforeItHasToBeRemovedAgain) {
    options.device = {"ads.reward.server="};
    std::string player;
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
        pass(10);
        game().server().service().addPoint("add_time_booster:1");
        ASSERT_TRUE(game().server().service().rewardVideo(server().getPlayerID()));
        std::_Exit(HasFailure());
    });
    options.beforeLaunch = [](gameserver::GameServer& server) { server.inject(gameserver::Fault::Refusal, 1, {{"command", "rm_older_point"}, {"code", 1029}, {"domain", "basic"}}); };
    ASSERT_TRUE(begin());
    ASSERT_TRUE(game().passUntil([] { return inventory().getTimeBoosters() == 1; }, 100));
    pass(200);
    picture("video-again");
    EXPECT_EQ(inventory().getEnergy(), 30);
}

TEST_F(Offers, withoutConsentThePlayerIsAskedAgain) {
    options.device = {"ads.consent=false"};
    ASSERT_TRUE(begin());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    ASSERT_TRUE(press("btn_yes", "consent"));
    pass(1);
    EXPECT_TRUE(windows().isWindowOpen("WND_AD_CONSENT"));
    EXPECT_FALSE(sight::find("AD_PROCESS_LAYER"));
}

TEST_F(Offers, inSeasonPacksHoldMore) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        setPlayerFlag("seasons_enabled", true);
    });
    options.beforeLaunch = [](gameserver::GameServer& server) { // the game hears of it before it has loaded its views
        const int64_t tomorrow = (time(nullptr) + 86'400) * 1000LL;
        server.service().addToAnswers("offers", {{{"oid", "summer"}, {"code", SOI_SEASON}, {"end", tomorrow}, {"data", R"({"season": {"pu_id": "SOF_SUMMER_PACK"}})"}}});
    };
    ASSERT_TRUE(begin());
    windows().openSeasonOfferWnd();
    ASSERT_TRUE(shows("anim_ghost"));
    pass(1.2);
    EXPECT_EQ(dynamic_cast<BSpineAnimation&>(*sight::find("anim_ghost")).getCurTrackName(), "idle");
    ASSERT_TRUE(press("window/btn_action", "season"));
    ASSERT_TRUE(game().passUntil([] { return sight::find("scroll_view") && !storeList().isTouchEnabled(); }, 3)) << "it scrolls to the packs by itself";
    const auto middleOf = [](const char* name) { return sight::middleOf(*sight::find(name)); };
    EXPECT_LT(middleOf("lbl_header_shop").distance((middleOf("store/left") + middleOf("store/right")) / 2), 2);
    EXPECT_FALSE(dynamic_cast<engine::Widget&>(*sight::find("buy_offer_2/btn_action")).isTouchEnabled());
    ASSERT_TRUE(press("buy_offer_2/btn_action", "store-season"));
    EXPECT_EQ(inventory().getEnergy(), 10 + 220);
    EXPECT_TRUE(storeList().isTouchEnabled());

    storeList().jumpToPercentVertical(100);
    server().forceSendRequest({}, {}); // the answer lists the season again
    pass(3);
    EXPECT_NEAR(storeList().getInnerContainerPosition().y, 0, 1);
}

TEST_F(Offers, aSeasonThatWasAnnouncedBeforeItBeginsHasItsWindow) {
    ASSERT_TRUE(begin());
    setPlayerFlag("seasons_enabled", true);
    const int now = static_cast<int>(serverTime()), end = now + 200'000;
    const BValue::Map params = {{"season", BValue::Map{{"pu_id", "SOF_SUMMER_PACK"}}}};
    AdsManager::getInstance().setServerOfferEnabled({.id = SOI_SEASON, .enabled = true, .startTime = now + 3600, .endTime = end, .params = params}, true);
    SeasonOffersManager::getInstance().parseSeasonOffers(params, now - 10, end); // an hour later; the server's clock doesn't step with the frames
    windows().addOpenWndAction("WND_SPECIAL_OFFER", BValue::Map{{"delay", 2.0f}});
    windows().openSeasonOfferWnd();
    ASSERT_TRUE(shows("anim_ghost"));
    pass(1.2);
    EXPECT_EQ(dynamic_cast<BSpineAnimation&>(*sight::find("anim_ghost")).getCurTrackName(), "idle") << "though it had to wait for another window";
}

TEST_F(Offers, threeVideosMakeOneHint) {
    ASSERT_TRUE(begin());
    inventory().setHintsAmount(0, eHintsOperationType::SET_BY_DEBUG);
    windows().addOpenWindowsSimultaneouslyAction({{"WND_PAUSE", BValue()}, {"WND_STORE", BValue::Map{{"scroll_pos", "hints"}}}});
    for (int video = 1; video <= 3; ++video) {
        EXPECT_EQ(inventory().getHintsAmount(), 0);
        ASSERT_TRUE(press("ad_offer_2/btn_action", video == 3 ? "store-hints" : ""));
        ASSERT_TRUE(press("complete_btn", video == 3 ? "token" : ""));
        ASSERT_TRUE(layerGoes());
    }
    pass(2);
    EXPECT_EQ(inventory().getHintsAmount(), 1);
    EXPECT_EQ(AdsManager::getInstance().getWatchedHintAdsAmount(), 0);
    EXPECT_FALSE(sight::find("hint_lamp")) << "it has flown to the button";
    EXPECT_TRUE(NodeHelper::getChild("ad_progress_screen|hint_lamp", sight::find("ad_offer_2"))) << "and waits in its card for the next time";
}

TEST_F(Offers, aLampWithoutEventsLetsGoOfTheStoreToo) {
    ASSERT_TRUE(begin());
    inventory().setHintsAmount(0, eHintsOperationType::SET_BY_DEBUG);
    setPlayerNumber("WATCHED_HINT_ADS", 2);
    windows().addOpenWindowsSimultaneouslyAction({{"WND_PAUSE", BValue()}, {"WND_STORE", BValue::Map{{"scroll_pos", "hints"}}}});
    ASSERT_TRUE(shows("ad_offer_2/btn_action"));
    auto& lamp = dynamic_cast<BSpineAnimation&>(*sight::find("ad_offer_2/lamp"));
    struct : BSpineAnimationListener {
        void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) override {
            completed.push_back(track);
            card->onBSpineAnimationTrackComplete(track, entry);
        }
        BSpineAnimationListener* card = nullptr;
        std::vector<std::string> completed;
    } withoutEvents;
    withoutEvents.card = lamp.getBSpineAnimationListener();
    lamp.setBSpineAnimationListener(&withoutEvents);

    EXPECT_TRUE(press("ad_offer_2/btn_action") && press("complete_btn") && layerGoes());
    EXPECT_TRUE(game().passUntil([&] { return std::ranges::count(withoutEvents.completed, "action_3") && sight::locks().empty(); }, 5));
    EXPECT_EQ(inventory().getHintsAmount(), 1);
    lamp.setBSpineAnimationListener(withoutEvents.card);
}

TEST_F(Offers, theThirdVideoGivesItsHintAfterARestart) {
    const auto watch = [&](int videos) {
        windows().addOpenWindowsSimultaneouslyAction({{"WND_PAUSE", BValue()}, {"WND_STORE", BValue::Map{{"scroll_pos", "hints"}}}});
        while (videos-- > 0) ASSERT_TRUE(press("ad_offer_2/btn_action", "store-tabs") && press("complete_btn") && layerGoes());
        pass(2);
    };
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        inventory().setHintsAmount(0, eHintsOperationType::SET_BY_DEBUG);
        watch(2);
    });
    ASSERT_TRUE(begin());
    EXPECT_EQ(inventory().getHintsAmount(), 0);
    watch(1);
    EXPECT_EQ(inventory().getHintsAmount(), 1);
    EXPECT_EQ(AdsManager::getInstance().getWatchedHintAdsAmount(), 0);
}

TEST_F(Offers, threeVideosMakeOneBoosterEvenWithARestartBetweenThem) {
    const auto watch = [&](eGivenResourceType reward) {
        ASSERT_TRUE(game().passUntil([] { return AdsManager::getInstance().isTimeBoosterAdAvailable(); }, 5));
        AdsManager::getInstance().showAd(AdsManager::rewardedVideo, reward);
        ASSERT_TRUE(press("complete_btn"));
        ASSERT_TRUE(layerGoes());
    };
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        for (int video = 0; video < 2; ++video) watch(eGivenResourceType::TOKEN_BOOST);
    });
    ASSERT_TRUE(begin());
    EXPECT_EQ(AdsManager::getInstance().getWatchedTimeBoosterAdsAmount(), 2);
    watch(eGivenResourceType::BOOSTER);
    EXPECT_EQ(inventory().getTimeBoosters(), 1);
    EXPECT_EQ(AdsManager::getInstance().getWatchedTimeBoosterAdsAmount(), 0);
}

TEST_F(Offers, anOfferThatRanOutMeanwhileGivesWayToItsFollower) {
    options.window = {1024, 768};
    ASSERT_TRUE(begin());
    SOffersManager& offers = SOffersManager::getInstance();
    const std::string twoDaysAgo = std::to_string(serverTime() - 2 * 24 * 60 * 60);
    // The chain leads through all of them, and on.
    std::set<std::string> past;
    for (std::string offer = "STARTER_PACK"; past.insert(offer).second; offer = offers.getUpdatableOffer()->getOfferID()) {
        offers.restoreOffersStateFromCmd(
            {{"stage", 1}, {"il_ts", twoDaysAgo}, {"il_time", 86400.0f}, {"of_id", offer}, {"of_act_ts", twoDaysAgo}, {"of_state", 1}});
        ASSERT_TRUE(offers.isOfferRunning()) << "nothing follows " << offer;
        offers.notifyOfferShown();
        windows().openSpecialOfferWnd();
        ASSERT_TRUE(press("btn_close", "follower-of-" + offer));
    }
    EXPECT_EQ(past.size(), offers.getOffersId().size());

    // Once it has popped up, the HUD's button leads to it.
    ASSERT_TRUE(press("btn_soffer", "offer-button"));
    ASSERT_TRUE(press("window/btn_action"));
    pass(3);
    EXPECT_EQ(inventory().getEnergy(), 10 + 500);
    EXPECT_FALSE(sight::find("btn_soffer"));
    ASSERT_TRUE(press("btn_energy"));
    pass(1);
    picture("store-square");
}

TEST_F(Offers, anOfferThatEndsWhileItsWindowOpensTakesTheWindowAlong) {
    ASSERT_TRUE(begin());
    SOffersManager& offers = SOffersManager::getInstance();
    ASSERT_TRUE(offers.runOfferManually("STARTER_PACK"));
    offers.notifyOfferShown();
    windows().openSpecialOfferWnd();
    ASSERT_TRUE(windows().findWindow("WND_SPECIAL_OFFER") && windows().findWindow("WND_SPECIAL_OFFER")->checkState(WS_OPENING));
    offers.update(6 * 60 * 60);
    pass(2);
    EXPECT_FALSE(windows().isWindowOpen("WND_SPECIAL_OFFER"));
}

TEST_F(Offers, anOfferThatNeverEndsCountsNothingDown) {
    ASSERT_TRUE(begin());
    SOffersManager& offers = SOffersManager::getInstance();
    offers.parseOffersInfo(BValue::Map{{"special_offers", BValue::Map{{"SOF_LAST_CONVERSION", BValue::Map{{"energy", 700}}}}}});
    const std::string anHourAgo = std::to_string(serverTime() - 3600);
    offers.restoreOffersStateFromCmd({{"stage", 1}, {"of_id", "SOF_LAST_CONVERSION"}, {"of_act_ts", anHourAgo}, {"of_state", 1}});
    offers.notifyOfferShown();
    windows().openSpecialOfferWnd();
    ASSERT_TRUE(press("btn_close") && shows("btn_soffer"));
    EXPECT_EQ(dynamic_cast<engine::Label&>(*sight::find("btn_soffer/lbl_time")).getString(), "");
}

TEST_F(Offers, theStarterPackIsTakenOnceAndItsFollowerWaits) {
    ASSERT_TRUE(begin());
    SOffersManager& offers = SOffersManager::getInstance();
    ASSERT_TRUE(offers.runOfferManually("STARTER_PACK"));
    offers.notifyOfferShown();
    windows().addOpenWndAction("WND_SPECIAL_OFFER", BValue::Map{{"WND_NO_ENERGY", 15}});
    ASSERT_TRUE(press("btn_close", "starter-pack"));
    pass(1);
    ASSERT_TRUE(press("btn_add_energy", "no-energy-banner"));
    pass(1);
    ASSERT_TRUE(press("soffer_banner/btn_action", "store"));
    pass(2);
    ASSERT_TRUE(press("buy_offer_1/btn_action"));
    EXPECT_EQ(inventory().getEnergy(), 10 + 400 + 60);
    offers.restoreOffersState();
    EXPECT_EQ(offers.getWaitingOfferID(), "FAST_RECHARGE");
}

TEST_F(Offers, aBannerLeavesTheStoreAlsoWithoutATrackToHideBy) {
    ASSERT_TRUE(begin() && SOffersManager::getInstance().runOfferManually("STARTER_PACK"));
    windows().addOpenWndAction("WND_STORE");
    ASSERT_TRUE(shows("soffer_banner/banner"));
    BGDHelper::getModuleActionTracks(sight::find("soffer_banner/banner"), true)->setActionsTracksMap({});
    ASSERT_TRUE(press("soffer_banner/btn_action"));
    EXPECT_TRUE(goes("soffer_banner"));
}

TEST_F(Offers, fromTheThirdChapterTheStarterPackComesByItselfAndRunsOut) {
    options.storyJump = "CH2";
    options.energy = 200;
    ASSERT_TRUE(start());
    profile().switchChapter("CH3", true, true, false, true); // as the end of the second does
    ASSERT_TRUE(player().await("the third chapter", [] { return sight::sceneID() == "DINNING_HALL"; }) && player().settle());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
    SOffersManager& offers = SOffersManager::getInstance();
    inventory().useEnergy(inventory().getEnergy() + 5, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(press("start_window/btn_close", "starter-pack-by-itself"));
    ASSERT_TRUE(offers.isOfferRunning());
    ASSERT_TRUE(shows("banner_popup"));
    offers.update(6 * 60 * 60);
    EXPECT_TRUE(goes("banner_popup")) << "its button would do nothing";
    ASSERT_TRUE(press("btn_close"));

    const std::string began = std::to_string(serverTime() - 6 * 60 * 60 + 4);
    offers.restoreOffersStateFromCmd({{"stage", 1}, {"il_ts", began}, {"il_time", 86400.0f}, {"of_id", "STARTER_PACK"}, {"of_act_ts", began}, {"of_state", 1}});
    ASSERT_TRUE(offers.isOfferRunning());
    pass(7);
    EXPECT_FALSE(offers.isOfferRunning());
    EXPECT_FALSE(sight::find("btn_soffer"));
}

TEST_F(Offers, theStarterPackAlsoComesToWhoeverWasFurtherBeforeThereWereOffers) {
    ASSERT_TRUE(begin() && open("AQUA_ROOM", "CH5"));
    inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
    EXPECT_TRUE(shows("start_window"));
}

TEST_F(Offers, whoRunsOutWhileTheOffersAreUnknownSeesTheOtherWaysToEnergy) {
    options.storyJump = "CH3";
    options.energy = 200;
    options.beforeLaunch = [](gameserver::GameServer& server) {
        server.inject(gameserver::Fault::Refusal, 3, {{"command", "request_player_settings"}, {"code", 77}});
    };
    ASSERT_TRUE(start());
    TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
    player().ignoring = {"WND_NO_ENERGY"};
    inventory().useEnergy(inventory().getEnergy() + 5, eEnergyOperationType::PAY_FOR_CUTSCENE);
    EXPECT_TRUE(shows("btn_add_energy"));
}

TEST_F(Offers, whatTheServerMakesOfAnOfferCountsAtOnce) {
    ASSERT_TRUE(begin());
    const struct { const char *what, *id; int end; } cases[] = {{"prolonged", "follow", 5000}, {"replaced by another of its kind", "autumn", 9000}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        game().server().service().changeOffer({{"oid", c.id}, {"code", SOI_INSTAGRAM_FOLLOW}, {"end", c.end}});
        server().forceSendRequest({}, {});
        pass(2);
        EXPECT_TRUE(AdsManager::getInstance().isServerOfferEnabled(SOI_INSTAGRAM_FOLLOW));
        EXPECT_EQ(AdsManager::getInstance().getServerOfferInfo(SOI_INSTAGRAM_FOLLOW)->endTime, c.end / 1000);
    }
}

TEST_F(Offers, linksFromTheSiblingGamePayTheirRewards) {
    ASSERT_TRUE(begin());
    hud()->showBlackBar("BB_3_01", 0, false); // it stands still under the window, and keeps no reward waiting
    windows().addOpenWndAction("WND_NO_ENERGY", 15);
    pass(2);
    for (const char* name : {"eg_download", "eb_download"}) {
        openLink(std::string("tollmere://open?name=") + name + "&zuq_pid=7");
        ASSERT_TRUE(press("complete_btn") && layerGoes()) << name;
    }
    openLink("tollmere://open?name=eb_download&zuq_pid=7");
    pass(3);
    EXPECT_FALSE(sight::find("AD_PROCESS_LAYER"));
    EXPECT_EQ(inventory().getEnergy(), 10 + 150 + 150);
}

TEST_F(Offers, aGiftComesAtOnceToWhoeverRanOutOfEnergyInACloseUp) {
    ASSERT_TRUE(begin() && open("TEST_HALL") && press("cr_cu_chest"));
    pass(1);
    windows().addOpenWndAction("WND_NO_ENERGY", 15);
    pass(2);
    player().pressBackKey();
    pass(2);
    openLink("tollmere://open?name=eg_download&zuq_pid=7");
    EXPECT_TRUE(press("complete_btn") && layerGoes());
    EXPECT_TRUE(sight::isInCloseup());
}

TEST_F(Offers, aBonusThatIsAnnouncedWhileTheProgressLoadsComesAfterIt) {
    ASSERT_TRUE(begin());
    StoryLine::getInstance().addStoryPoint("CS_SEAPLANE_INTRO@END");
    AdsManager::getInstance().setPushRewardAvailable(true);
    ASSERT_TRUE(shows("complete_btn"));
    GameDirector::getInstance().reloadProgress(true);
    EXPECT_FALSE(sight::find("complete_btn"));
    EXPECT_THAT(sight::hud()->getPauseReasons(), testing::IsEmpty());
    ASSERT_TRUE(open("TEST_START"));
    EXPECT_TRUE(press("complete_btn") && layerGoes());
}

TEST_F(Offers, whatIsDueOpensByItself) {
    ASSERT_TRUE(begin());
    player().ignoring.insert({"WND_ENERGY_BANK_RESET", "WND_REWARD_ENERGY"});
    StoryLine::getInstance().addStoryPoint("CS_SEAPLANE_INTRO@END");
    setStaticFlag("ENERGY_BANK_UNLOCK", true);
    profile().setMonitoringVariable("ENERGY_SPENT", 99.9f, BValue::Map());
    inventory().useEnergy(5, eEnergyOperationType::PAY_FOR_CUTSCENE);
    openLink("tollmere://open?name=eb_claim&zuq_pid=7");
    hud()->checkAvailableStartingWindows();
    ASSERT_TRUE(press("stage/letter") && press("btn_claim") && press("complete_btn") && layerGoes());
    pass(2);
    EXPECT_EQ(inventory().getEnergy(), 105);

    profile().setIntToTag("STATIC_VAR", "eb_reset_shw", 1);
    hud()->checkAvailableStartingWindows();
    ASSERT_TRUE(press("btn_continue", "bank-reset"));
    pass(1);
    EXPECT_FALSE(AdsManager::getInstance().isShowEBResetWindow());

    GuiManager::setupBonusEnergyWindow();
    ASSERT_TRUE(press("reward_energy/complete_btn", "bonus-energy"));
    pass(4);
    EXPECT_GT(inventory().getEnergy(), 105);
    EXPECT_TRUE(playerFlag("received_bonus_en"));
}

TEST_F(Offers, aVideosLateRewardWaitsForTheGiftThatShows) {
    options.device = {"ads.reward.server="};
    ASSERT_TRUE(begin());
    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    ASSERT_TRUE(layerGoes(70));
    openLink("tollmere://shop_offer?offer_id=501");
    ASSERT_TRUE(shows("complete_btn"));
    ASSERT_TRUE(game().server().service().rewardVideo(server().getPlayerID()));
    server().forceSendRequest({}, {});
    pass(3);
    hud()->requestStartingWindowHandling(); // a window beneath it has closed
    ASSERT_TRUE(press("complete_btn"));
    ASSERT_TRUE(game().passUntil([] { return inventory().getEnergy() == 50; }, 5));
    pass(2);
    ASSERT_TRUE(press("complete_btn") && layerGoes());
    EXPECT_EQ(inventory().getEnergy(), 70);
}

TEST_F(Offers, aGiftWaitsForTheEndOfAMemorysRound) {
    ASSERT_TRUE(begin());
    profile().setCurrentLocationID("HO_MEMORIES");
    openLink("tollmere://shop_offer?offer_id=501");
    pass(3);
    EXPECT_FALSE(sight::find("AD_PROCESS_LAYER"));
    ASSERT_TRUE(open("TEST_START"));
    EXPECT_TRUE(press("complete_btn"));
}

TEST_F(Offers, aLinkPaysOnceHoweverItsNumberIsSpelt) {
    ASSERT_TRUE(begin());
    openLink("tollmere://shop_offer?offer_id=501");
    ASSERT_TRUE(press("complete_btn"));
    ASSERT_TRUE(layerGoes());
    for (const char* id : {"12a", "99999999999999", "0501", "501"}) {
        openLink(std::string("tollmere://shop_offer?offer_id=") + id);
        EXPECT_EQ(AdsManager::getInstance().getNotReceivedDeepLinkOfferReward(), -1) << id;
    }
    EXPECT_EQ(inventory().getEnergy(), 50);
}

TEST_F(Offers, aLinkWhoseOfferHasEndedIsNoNewsAtTheNextStart) {
    ASSERT_TRUE(begin());
    openLink("tollmere://shop_offer?offer_id=501");
    AdsManager::getInstance().setServerOfferEnabled({.id = 501, .enabled = false, .identifier = "gift"}, true);
    GameDirector::getInstance().reloadProgress(true);
    EXPECT_EQ(AdsManager::getInstance().getCurrentInGameLink(), IGL_NONE);
    EXPECT_EQ(AdsManager::getInstance().getNotReceivedDeepLinkOfferReward(), -1);
}

TEST_F(Offers, theBanksLetterPaysOnce) {
    ASSERT_TRUE(begin());
    windows().addOpenWndAction("WND_ENERGY_BANK_INTRO");
    ASSERT_TRUE(press("btn_continue", "bank-intro"));
    ASSERT_TRUE(press("btn_close", "bank-download"));
    profile().setMonitoringVariable("ENERGY_SPENT", 99.9f, BValue::Map());
    EXPECT_FALSE(AdsManager::getInstance().isServerOfferRewardAvailable(SOI_ENERGY_BANK));
    inventory().useEnergy(5, eEnergyOperationType::PAY_FOR_CUTSCENE);
    EXPECT_TRUE(AdsManager::getInstance().isServerOfferRewardAvailable(SOI_ENERGY_BANK));
    windows().addOpenWndAction("WND_PAUSE");
    ASSERT_TRUE(press("energy_bank/i_button", "bank"));
    ASSERT_TRUE(press("btn_close", "bank-info"));
    ASSERT_TRUE(press("btn_play"));

    openLink("tollmere://open?name=eb_claim&zuq_pid=7");
    windows().addOpenWndAction("WND_ENERGY_BANK_CLAIM");
    ASSERT_TRUE(press("stage/letter", "letter"));
    ASSERT_TRUE(press("btn_claim", "letter-open"));
    ASSERT_TRUE(press("complete_btn"));
    EXPECT_TRUE(game().passUntil([] { return !sight::find("stage") && !sight::find("AD_PROCESS_LAYER"); }, 6));
    EXPECT_EQ(inventory().getEnergy(), 105);
}

TEST_F(Offers, aLetterThatIsPutByComesBackFromTheMailButtonAndTheBanner) {
    ASSERT_TRUE(begin());
    inventory().addEnergy(190, eEnergyOperationType::RECEIVED_BONUS);
    openLink("tollmere://open?name=eb_claim&zuq_pid=7");
    windows().addOpenWndAction("WND_ENERGY_BANK_CLAIM");
    pass(1);
    const Vec2 middle = sight::middleOf(*sight::find("stage/letter"));
    player().touch(TouchPhase::Began, middle);
    player().touch(TouchPhase::Moved, middle + Vec2(0, 100));
    EXPECT_FALSE(shows("stage/text_2", 0.2)) << "too short a swipe";
    player().touch(TouchPhase::Moved, middle + Vec2(0, 250));
    EXPECT_TRUE(shows("stage/text_2", 0.2)) << "the finger is still down";
    player().touch(TouchPhase::Ended, middle + Vec2(0, 250));
    pass(0.55);
    picture("letter-opening");
    ASSERT_TRUE(press("btn_continue", "letter-later"));
    pass(1.5);
    picture("letter-leaving");
    ASSERT_TRUE(goes("stage"));

    // The back key leaves it where it was, and sealed again.
    ASSERT_TRUE(press("btn_mail", "mail-button") && press("stage/letter") && shows("btn_continue"));
    player().pressBackKey();
    ASSERT_TRUE(goes("stage") && shows("btn_mail"));

    inventory().useEnergy(190, eEnergyOperationType::PAY_FOR_CUTSCENE);
    inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(press("ooe_energy_claim/btn_claim", "bank-banner"));
    ASSERT_TRUE(press("stage/letter", "letter-back") && press("stage/btn_claim") && press("complete_btn"));
    ASSERT_TRUE(layerGoes() && goes("stage"));
    EXPECT_EQ(inventory().getEnergy(), 110);
    EXPECT_FALSE(sight::find("btn_mail"));
}

TEST_F(Offers, aFullBankIsOfferedToWhoeverRunsOut) {
    ASSERT_TRUE(begin());
    setStaticFlag("ENERGY_BANK_UNLOCK", true);
    SOffersManager::getInstance().onPackTaken("STARTER_PACK");
    profile().setMonitoringVariable("ENERGY_SPENT", 120.0f, BValue::Map());
    inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(shows("ooe_zuq_load"));
    ASSERT_TRUE(press("btn_close", "bank-banner-full"));
    EXPECT_FALSE(AdsManager::getInstance().canShowFirstEBForOOE());

    // A finger anywhere on the bank is one on its sign.
    windows().addOpenWndAction("WND_PAUSE");
    pass(1.5);
    const auto& sign = dynamic_cast<engine::Widget&>(*sight::find("energy_bank/i_button"));
    const Vec2 pig = sight::middleOf(*sight::find("energy_bank/pig"));
    player().touch(TouchPhase::Began, pig);
    EXPECT_TRUE(sign.isHighlighted());
    player().touch(TouchPhase::Ended, pig);
    EXPECT_FALSE(sign.isHighlighted());
    EXPECT_TRUE(game().passUntil([] { return windows().isWindowOpen("WND_ENERGY_BANK_INFO"); }, 2));
}

TEST_F(Offers, theLettersOwnFlightAndTheFailPopupPayNothingAndLetGo) {
    ASSERT_TRUE(begin());
    windows().addOpenWndAction("WND_ENERGY_BANK_CLAIM");
    ASSERT_TRUE(press("stage/letter") && shows("btn_claim"));
    windows().getWindowAs<EnergyBankClaimWindow>("WND_ENERGY_BANK_CLAIM")->runEnergyFlyAnim();
    ASSERT_TRUE(goes("stage", 8));

    AdsManager::getInstance().showAd(AdsManager::rewardedVideo, eGivenResourceType::ENERGY);
    auto& layer = dynamic_cast<AdProcessLayer&>(*sight::find("AD_PROCESS_LAYER"));
    ASSERT_TRUE(press("complete_btn") && layerGoes());
    layer.showFailPopUp();
    ASSERT_TRUE(press("confirm_btn", "video-failed") && layerGoes());
    EXPECT_EQ(inventory().getEnergy(), 10 + 20);
}

TEST_F(Offers, theStoreGlidesToItsBannersAndItsSliderKeepsInStep) {
    ASSERT_TRUE(begin());
    BGameManager::getInstance()->getConfiguration()->setDebugValue("SHOW_ALL_BANNERS", true);
    windows().addOpenWindowsSimultaneouslyAction({{"WND_PAUSE", BValue()}, {"WND_STORE", BValue()}});
    ASSERT_TRUE(shows("swid_banner") && shows("banner_energy"));
    EXPECT_GT(scrolledOff(), 100);
    pass(2);
    EXPECT_NEAR(scrolledOff(), 0, 1);
    picture("store-banners");
    const engine::Rect icon = sight::find("buy_offer_4/res_icon")->getBoundingBox(), amount = sight::find("buy_offer_4/lbl_amount")->getBoundingBox();
    EXPECT_NEAR(icon.minX(), (440 - 1.5f * icon.size.width - amount.size.width) / 2, 0.1);
    EXPECT_NEAR(amount.minX() - icon.minX(), 1.5f * icon.size.width, 0.1);

    auto& slider = dynamic_cast<engine::Slider&>(*sight::find("slider"));
    const Vec2 middle = sight::middleOf(slider);
    player().slide(std::array{middle + Vec2(0, 450), middle - Vec2(0, 520)});
    pass(0.5);
    EXPECT_NEAR(storeList().getInnerContainerPosition().y, 0, 25);
    picture("store-slid");
    storeList().jumpToPercentVertical(50);
    EXPECT_NEAR(slider.getPercent(), 50, 1);
}

TEST_F(Offers, followingUsPaysOnceAndItsBannerLeavesTheStore) {
    options.storyJump = "CH3";
    options.energy = 100;
    ASSERT_TRUE(begin());
    setPlayerFlag("STARTER_PACK_SHOWN", true);
    hud()->showBlackBar("BB_3_01", 0, false); // it stands still under the windows, and keeps no reward waiting
    windows().addOpenWndAction("WND_NO_ENERGY", 15);
    ASSERT_TRUE(shows("banner_popup_energy"));
    ASSERT_TRUE(press("btn_add_energy", "follow-no-energy"));
    ASSERT_TRUE(press("banner_energy/btn_action", "follow-store"));
    const int before = inventory().getEnergy();
    const float listHeight = storeList().getInnerContainerSize().height;

    // The player comes back from our page.
    GameDirector::getInstance().onBeforeLostFocus();
    GameDirector::getInstance().onLostFocus();
    GameDirector::getInstance().onGainFocus();
    ASSERT_TRUE(press("complete_btn", "follow-reward") && layerGoes());
    ASSERT_TRUE(goes("banner_energy"));
    EXPECT_EQ(inventory().getEnergy(), before + 30);
    EXPECT_EQ(storeList().getInnerContainerSize().height, listHeight - 260);
    EXPECT_EQ(sight::find("offers_panel")->getPositionY(), 0);
    EXPECT_FALSE(AdsManager::getInstance().isServerOfferRewardAvailable(SOI_INSTAGRAM_FOLLOW));

    bool hasJumped = false;
    server().applyStoryJump(*DataManager::getInstance().getStoryJumpInfo("CH3"), [&](bool done) { hasJumped = done; });
    ASSERT_TRUE(game().passUntil([&] { return hasJumped; }));
    EXPECT_FALSE(AdsManager::getInstance().isServerOfferRewardAvailable(SOI_INSTAGRAM_FOLLOW));
}

TEST_F(Offers, theInterstitialIsOfferedInEveryOtherCycleAndPaysByTheServersPoint) {
    options.device = {"ads.interstitial=0"};
    ASSERT_TRUE(begin());
    AdsManager& ads = AdsManager::getInstance();
    constexpr int cycle = 3600;
    const auto beganAgo = [&](int seconds) {
        profile().setValueToTag("PLAYER", "INTERSTITIAL_TIME_INFO",
                                BValue::Map{{"intersitial_time", std::to_string(serverTime() - seconds)}, {"intersitial_time_cycle", cycle}});
    };
    StoryLine::getInstance().addStoryPoint("CS_SEAPLANE_INTRO@END");
    beganAgo(2 * cycle - 5);
    const BValue::Map params = {{"cycle_time", cycle}, {"required_sp", "CS_SEAPLANE_INTRO@END"}, {"banner_type", "cross_promotion_energy"}};
    ads.setServerOfferEnabled({.id = SOI_INTERSTITIAL, .enabled = true, .rewardType = SORT_ENERGY, .params = params}, true);
    EXPECT_EQ(ads.getServerOfferState(SOI_INTERSTITIAL), SOS_NOT_AVAILABLE);
    beganAgo(2 * cycle); // the server's clock doesn't step with the frames
    ASSERT_TRUE(game().passUntil([&] { return ads.isServerOfferRewardAvailable(SOI_INTERSTITIAL); }, 7));

    windows().addOpenWndAction("WND_PAUSE");
    ASSERT_TRUE(shows("cross_promotion_energy"));
    game().server().service().addPoint("120:25");
    ASSERT_TRUE(press("cross_promotion_energy", "interstitial-banner"));
    ASSERT_TRUE(goes("cross_promotion_energy"));
    ads.setServerOfferEnabled({.id = SOI_INTERSTITIAL, .enabled = true, .rewardType = SORT_ENERGY, .params = params}, true); // renewed meanwhile
    ASSERT_TRUE(press("complete_btn", "interstitial-reward") && layerGoes());
    ASSERT_TRUE(press("btn_play"));
    EXPECT_FALSE(shows("AD_PROCESS_LAYER", 3));
    EXPECT_EQ(inventory().getEnergy(), 10 + 25);
}

TEST_F(Offers, aPlayerWhoComesBackAfterDaysIsToldOfTheBonusOnce) {
    options.energy = 300; // above the limit, so that none comes back by itself
    inAnEarlierLife([&] {
        ASSERT_TRUE(start());
        StoryLine::getInstance().addStoryPoint("CS_SEAPLANE_INTRO@END");
        GameDirector::getInstance().onSessionEnd(serverTime() - 5 * 24 * 60 * 60);
        pass(1);
    });
    launch();
    player().ignoring = {"rewards"};
    ASSERT_TRUE(start());
    ASSERT_TRUE(shows("text_lbl_push_1"));
    EXPECT_EQ(dynamic_cast<engine::Label&>(*sight::find("complete_pop_up/text_lbl")).getString(), "+40");
    ASSERT_TRUE(press("complete_btn", "push-reward") && layerGoes());
    EXPECT_FALSE(shows("AD_PROCESS_LAYER", 2));
    EXPECT_EQ(inventory().getEnergy(), 300 + 40);
}

} // namespace
