/*
 * Drives the running game through its settings, account, support, invitation, notification and
 * social screens, and checks the results on screen, in saved state and in the files it writes.
 * Tests start the game with begin(), wait for a named node and tap it with press(), and then look
 * at labels, windows or managers. Account pages play a script that writePages() leaves in
 * pages.json, so it must be written before the pages open; what they were answered is read from
 * recording.txt. Where something has to outlast a restart, a first run goes inside
 * inAnEarlierLife() and the game is started again after it.
 */
#include "Classes/Data/DataManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Server/VXNCommunicator.h"
#include "Classes/Settings/NotificationsWindow.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Settings/RateUsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/social/BFacebook.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"
#include "engine/host/Application.h"
#include "engine/host/Platform.h"
#include "engine/input/TextInput.h"
#include "engine/scene/Protocols.h"
#include "server-sdk/Manager.h"
#include "server-sdk/context/Settings.h"
#include "tests/engine/WebServerForTests.h"
#include "tests/game/GameTest.h"

#include <fstream>
#include <regex>

using namespace offerServices;
using testing::HasSubstr;
using testing::StartsWith;
namespace fs = std::filesystem;

namespace {

// A file that can't be opened gives an empty string, not an error, so a missing file shows up as a
// failed comparison in the caller.
std::string contentOf(const fs::path& file) {
    std::ifstream stream(file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

// The name is appended with no separator, so an empty name gives the writable folder itself, which
// the recursive searches below rely on.
fs::path onThePhone(const std::string& name) { return engine::Files::get().writableFolder() + name; }

// A missing node and a node that isn't a label both end as a null pointer and give "nothing", so
// an expectation fails with a readable text instead of crashing.
std::string textOf(const std::string& name) {
    const auto* label = dynamic_cast<engine::LabelProtocol*>(sight::find(name));
    return label ? label->getString() : "nothing";
}

class Settings : public GameTest {
protected:
    // The sums below start from this: 110 energy is these 10 plus 100 for signing in.
    Settings() { options.energy = 10; }

    // The device options have to be complete before start(). The mailbox lies under players, the
    // one folder that the account test keeps when it empties the home folder.
    bool begin() {
        options.device.push_back("mailbox=" + (options.home / "players/mailbox").string());
        if (!start()) return false;
        player().ignoring = {"windows", "rewards"};
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY");
        return true;
    }

    // Polls while game time passes and gives false once the seconds run out. A check that
    // something stays away should pass a short time, since it waits the whole of it.
    bool shows(const std::string& name, double seconds = 10) { return game().passUntil([&] { return sight::find(name) != nullptr; }, seconds); }

    // Each as soon as it has come to rest.
    testing::AssertionResult press(std::initializer_list<std::string> names, const std::string& pictureName = {}) {
        // The names must be taken by reference: the last one is recognised by its address, and its
        // picture is taken just before its tap. Each node is looked up again after the 0.7 second
        // rest, because the one found first may have been replaced or removed by then.
        for (const std::string& name : names) {
            if (!shows(name)) return did(false) << name << " doesn't show";
            pass(0.7);
            if (!pictureName.empty() && &name == names.end() - 1) picture(pictureName);
            if (!sight::find(name) || !player().tapNode(*sight::find(name))) return did(false) << name;
        }
        pass(0.7);
        return testing::AssertionSuccess();
    }

    // Settings are reached through the pause window, so that one has to open first.
    testing::AssertionResult openSettings() {
        windows().addOpenWndAction("WND_PAUSE");
        return press({"btn_settings"});
    }

    void goBack() {
        player().pressBackKey();
        pass(0.7);
    }

    // Both arguments are JSON arrays of calls, one for the login page and one for the profile
    // page. Each call replaces the whole file, and the temporary stream closes it before the
    // function returns, so the pages can't read half a script.
    static void writePages(const std::string& login, const std::string& profile = R"([{"hook": "get-profile"}])") {
        std::ofstream(onThePhone("pages.json")) << R"({"login": )" << login << R"(, "profile": )" << profile << "}";
    }

    bool pagesClose() { return game().passUntil([] { return windows().getSWIDState() == SWIDS_NONE; }); }

    // Two steps in a fixed order: the login has a code sent, and only then can verify succeed.
    // "@code" stands for that code, which differs from the literal numbers tried in the table of
    // calls below.
    const std::string signIn = R"([{"hook": "login-with", "arguments": {"email": "ada@example.org"}}, {"hook": "verify", "arguments": {"code": "@code"}}])";
};

TEST_F(Settings, volumeAutoPlayAndLanguageOutlastARestart) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin() && openSettings());
        ASSERT_TRUE(press({"btn_sound_gameplay"}, "settings"));
        // A tap in the middle of the bar sets about half volume. After the restart 52 is expected
        // within 2, so 50 to 54 pass.
        player().tapAt(sight::middleOf(*sight::find("music_bar/music_bar")));
        ASSERT_TRUE(press({"btn_auto_cs"}, "settings-sound"));
        goBack();
        // Picking lng_en brings no question, while another language asks first. Answering no to
        // lng_ru leaves the list open, so lng_fr can be picked straight after.
        ASSERT_TRUE(press({"btn_lang", "lng_en"}, "settings-language"));
        EXPECT_FALSE(sight::find("request_label"));
        ASSERT_TRUE(press({"lng_ru", "btn_no", "lng_fr"}));
        EXPECT_THAT(textOf("request_label"), HasSubstr("Français"));
        ASSERT_TRUE(press({"btn_yes"}, "settings-question"));
        // The confirmed language is followed by a fresh start within this first life; the one
        // after it then has to find French already saved.
        ASSERT_TRUE(start());
    });
    ASSERT_TRUE(begin() && openSettings());
    picture("settings-french");
    EXPECT_EQ(textOf("lbl_lang"), "Langue : Français");
    EXPECT_NEAR(profile().loadMusicVolume(), 52, 2);
    EXPECT_TRUE(DataManager::getInstance().getComicsAutoPlayEnable());
    // The button switches automatic play for comics alone, so the dialogue setting must still be
    // off.
    EXPECT_FALSE(DataManager::getInstance().getDialogAutoPlayEnable());

    // Back leaves the language list for the main page of the settings first; only a further back
    // closes the window.
    ASSERT_TRUE(press({"btn_lang"}));
    goBack();
    EXPECT_TRUE(sight::find("background_new") && !sight::find("lang_container"));
    ASSERT_TRUE(press({"btn_about"}) && press({"background/btn_close"}));
    EXPECT_TRUE(windows().isWindowOpen("WND_SETTINGS"));
    goBack();
    EXPECT_FALSE(windows().isWindowOpen("WND_SETTINGS"));
}

TEST_F(Settings, theConsentBannerHeadsTheListWhileItIsDue) {
    options.device = {"ads.consent=false", "language=ru"};
    options.window = {1024, 768};
    ASSERT_TRUE(begin() && openSettings());
    ASSERT_TRUE(press({"btn_consent"}, "settings-consent"));
    // The drag runs from 440 above the slider's middle to 480 below it on the y axis, 920 in all,
    // which moves the list with the banner at its head. btn_about must still answer a tap
    // afterwards.
    const engine::Vec2 knob = sight::middleOf(*sight::find("background_new/slider"));
    player().slide(std::array{knob + engine::Vec2(0, 440), knob - engine::Vec2(0, 480)});
    ASSERT_TRUE(press({"btn_about"}));
    EXPECT_TRUE(windows().isWindowOpen("WND_INFO"));
    goBack();
    EXPECT_TRUE(windows().isWindowOpen("WND_SETTINGS"));
}

TEST_F(Settings, anAccountPaysOnceAndTakesItsProgressToAnotherPhone) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        // Marks this player's progress, so that the second phone can show whether it has the
        // account's state or a new one.
        setPlayerNumber("KEEPSAKE", 7);
        writePages(signIn);
        ASSERT_TRUE(openSettings() && press({"btn_sing_in"}) && pagesClose());
        ASSERT_TRUE(press({"complete_btn"}, "account-reward"));
        EXPECT_TRUE(game().passUntil([] { return !sight::find("AD_PROCESS_LAYER"); }));
        // 10 at the start plus the reward of 100.
        EXPECT_EQ(inventory().getEnergy(), 110);

        const std::string code = contentOf(options.home / "players/mailbox");
        const std::string token = dynamic_cast<VXNCommunicator&>(server()).getVXNManager()->GetSettings()->GetSablewrightIdentifierToken();
        // The word boundaries keep the code from matching inside a longer number. Of the token,
        // the part after its first dot is searched for. An empty mailbox would leave a pattern
        // that matches any file with a word in it, so the check would fail rather than pass
        // unnoticed.
        const std::regex secrets("\\b" + code + "\\b|" + token.substr(token.find('.') + 1));
        // Neither secret may be in any file the game has written, except those directly inside a
        // folder named players.
        for (const auto& file : fs::recursive_directory_iterator(onThePhone("")))
            if (file.is_regular_file() && file.path().parent_path().filename() != "players") EXPECT_FALSE(std::regex_search(contentOf(file), secrets)) << file;
    });
    // Emptying the home folder makes this a new phone. The players folder stays, as it holds what
    // must outlive the phone, the mailbox included.
    for (const auto& entry : fs::directory_iterator(options.home))
        if (entry.path().filename() != "players") fs::remove_all(entry);
    ASSERT_TRUE(begin());
    // Still 0 before signing in, which shows that the 7 found later comes from the account and not
    // from leftover files.
    EXPECT_EQ(playerNumber("KEEPSAKE"), 0);
    writePages(signIn);
    ASSERT_TRUE(openSettings() && press({"btn_sing_in"}) && pagesClose());
    ASSERT_TRUE(start() && openSettings());
    EXPECT_EQ(playerNumber("KEEPSAKE"), 7);
    // 110 and not 210: signing in to the same account again doesn't pay the reward twice.
    EXPECT_EQ(inventory().getEnergy(), 110);
    EXPECT_EQ(textOf("nickname_label"), "ada");

    // The login script is empty because the player is signed in and the profile page opens; its
    // only call logs out. The start that follows must find no account.
    writePages("[]", R"([{"hook": "logout"}])");
    ASSERT_TRUE(press({"btn_go_to_id"}, "settings-account") && pagesClose() && start());
    EXPECT_FALSE(server().isSablewrightIDInited());
}

TEST_F(Settings, theAccountsPagesGetAnAnswerToEveryCall) {
    ASSERT_TRUE(begin());
    // The order matters, since each call meets the state left by those before it. The same verify
    // can't be sent before a login, is refused with a wrong code, and succeeds with the right one.
    // Deletion takes two calls, the second with the id and code; a login then reports the account
    // as deleted until it asks to restore it. Answers are JSON inside a JSON string, hence the
    // backslashes before the quotes.
    const std::pair<std::string, std::string> calls[] = {
        {R"("get-profile")", "Not logged in"},
        {R"("suggest-profile")", "Guest-"},
        {R"("suggest-profile")", "Account suggestion disabled"},
        {R"("verify", "arguments": {"code": 1})", "Could not send request"},
        {R"("login-with", "arguments": {"email": 5})", "Invalid arguments"},
        {R"("login-with", "arguments": {"email": "ada@example.org", "eventData": {}})", "Invalid arguments"},
        {R"("login-with", "arguments": {"email": "ada"})", "No mail address"},
        {R"("login-with", "arguments": {"email": "ada@example.org"})", R"(codeLength\":6.0)"},
        {R"("get-client-data")", R"(verifyCodeLength\":6.0)"},
        {R"("verify", "arguments": {"code": -1})", "Invalid arguments"},
        {R"("verify", "arguments": {"code": 1})", "Not verified"},
        {R"("log-event", "arguments": {"event": "page"})", "null"},
        {R"("verify", "arguments": {"code": "@code"})", "null"},
        {R"("get-profile")", R"(nick\":\"ada)"},
        {R"("set-profile", "arguments": {"subscriptions": [{"id": "news"}]})", "Invalid arguments"},
        {R"("set-profile", "arguments": {"nick": "Countess", "subscriptions": [{"id": "news", "enable": true}]})", "Countess"},
        {R"("get-support-info")", R"(url\":\"\")"},
        {R"("delete-account")", R"(id\":\"***)"},
        {R"("delete-account", "arguments": {"verify": {"id": "@id", "code": "@code"}})", R"("{}")"},
        {R"("login-with", "arguments": {"email": "ada@example.org"})", R"(state\":\"deleted)"},
        {R"("login-with", "arguments": {"email": "ada@example.org", "restore": true})", R"(state\":\"verify)"},
        {R"("cancel-verify")", "null"},
        {R"("verify", "arguments": {"code": "@code"})", "Could not send request"},
    };
    std::string script;
    // Each entry holds the quoted hook name and perhaps its arguments, and is wrapped here into
    // one object. The first gets the opening bracket and the others a comma; the closing bracket
    // is added when the script is written.
    for (const auto& [call, answer] : calls) script += (script.empty() ? "[" : ",") + (R"({"hook": )" + call + "}");
    writePages(script + "]", "[]");
    server().showSablewrightIdView();
    ASSERT_TRUE(pagesClose());

    const std::string recording = contentOf(onThePhone("recording.txt"));
    int number = 0;
    for (const auto& [call, answer] : calls) {
        // Answers are numbered from 1 in the order of the calls. The quotes around the number keep
        // 1 from finding 11, and the text is cut at the line's end so that a later answer can't
        // satisfy this check.
        const size_t start = recording.find(" [\"" + std::to_string(++number) + "\",");
        ASSERT_NE(start, std::string::npos) << call;
        EXPECT_THAT(recording.substr(start, recording.find('\n', start) - start), HasSubstr(answer)) << call;
    }
}

TEST_F(Settings, theWelcomeHasTwoPagesAndThenBannersOfferTheAccount) {
    ASSERT_TRUE(begin());
    windows().addOpenWndAction("WND_SABLEWRIGHT_ID_WELCOME");
    ASSERT_TRUE(press({"window_1/btn_close"}, "welcome-1") && press({"window_2/btn_close"}, "welcome-2"));
    EXPECT_TRUE(windows().getOpennedWindows().empty());

    windows().addOpenWndAction("WND_STORE");
    // No script has been written in this test yet, so this only proves that the banner opens the
    // login view.
    ASSERT_TRUE(press({"swid_banner/btn_action"}, "account-banner") && pagesClose());
    EXPECT_THAT(contentOf(onThePhone("recording.txt")), HasSubstr(R"(showView ["login")"));
    goBack();

    writePages(signIn);
    // 15 is more than the 10 the player has, so the payment can't be made and the window with the
    // account banner comes up. Nothing is deducted: the end is 10 + 100 = 110.
    inventory().useEnergy(15, eEnergyOperationType::PAY_FOR_CUTSCENE);
    ASSERT_TRUE(press({"swid_popup_banner/btn_action"}, "account-banner-energy") && pagesClose() && press({"complete_btn"}));
    EXPECT_TRUE(game().passUntil([] { return inventory().getEnergy() == 110; }));
    EXPECT_FALSE(windows().isWindowOpen("WND_NO_ENERGY"));
}

TEST_F(Settings, signingInEndsTheWelcomeAndFetchesThePlayersPicture) {
    ASSERT_TRUE(begin());
    // One of the game's own images serves as the portrait, so the answer holds a picture the game
    // can decode.
    const std::string portrait = engine::Files::get().readBytes(BGameManager::getInstance()->getResourceManager()->getResPath("DISC"));
    // Content-Length has to be the exact number of bytes, or the client would cut the picture
    // short or wait for more. The server stays up until the test ends, as the download may come
    // late.
    const WebServer pictures("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(portrait.size()) + "\r\n\r\n" + portrait);
    writePages(signIn, R"([{"hook": "get-profile"}, {"hook": "set-profile", "arguments": {"picture": ")" + pictures.url + R"("}}])");
    windows().addOpenWndAction("WND_SABLEWRIGHT_ID_WELCOME");
    ASSERT_TRUE(press({"window_1/btn_action"}) && pagesClose() && press({"complete_btn"}));
    ASSERT_TRUE(did(player().settle()));
    EXPECT_TRUE(windows().getOpennedWindows().empty());
    ASSERT_TRUE(openSettings());
    // The picture has to be fetched first, so the wait is 60 seconds instead of the usual 10.
    EXPECT_TRUE(shows("player_avatar_setted", 60));
}

TEST_F(Settings, aDeletedPlayerBeginsAnew) {
    options.device = {"language=ko"};
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin() && openSettings());
        setPlayerNumber("KEEPSAKE", 7);
        ASSERT_TRUE(press({"btn_support", "btn_copy_id"}, "support"));
        // The copied text begins with the game's name, the device and the player, in this order,
        // and carries the current energy, 10 from the fixture.
        EXPECT_THAT(engine::platform::clipboardText(), StartsWith("Quillmarsh, " + server().getDeviceID() + ", " + server().getPlayerID() + ", "));
        EXPECT_THAT(engine::platform::clipboardText(), HasSubstr(", ENERGY 10, "));
        ASSERT_TRUE(press({"complete_btn"}, "support-copied") && press({"btn_contact"}));
        EXPECT_THAT(engine::platform::openedUrls(), testing::ElementsAre(server().getSupportUrl()));

        ASSERT_TRUE(press({"btn_delete_account", "btn_proceed"}, "deletion-1") && press({"text_edit"}, "deletion-2"));
        engine::TextInput::get().insert("dele");
        // The button takes no touches until the whole phrase is typed; "dele" alone isn't enough.
        EXPECT_FALSE(sight::takesTouches(*sight::find("btn_delete")));
        engine::TextInput::get().insert("te me");

        // A token that the server refuses deletes nothing, and is replaced.
        GameDirector::getInstance().onDeactivateTokenReceived("stale");
        ASSERT_TRUE(press({"btn_delete"}, "deletion-typed"));
        // After the refusal the player stays on the typing page, and the same button works on the
        // next tap with the new token.
        EXPECT_FALSE(sight::find("page_3"));
        takeErrors();
        ASSERT_TRUE(press({"btn_delete"}) && shows("page_3"));
        // Back must not leave the last page, as the player is already deleted.
        goBack();
        picture("deletion-3");
        EXPECT_TRUE(sight::find("page_3"));
    });
    // Nothing on the phone is wiped here, unlike in the account test, so a KEEPSAKE of 0 comes
    // from the deletion itself.
    ASSERT_TRUE(start());
    EXPECT_EQ(playerNumber("KEEPSAKE"), 0);
}

TEST_F(Settings, invitationsLeadToTheirLinks) {
    ASSERT_TRUE(begin());
    // A reference, so links opened later in the test appear in it.
    const auto& links = engine::platform::openedUrls();
    // No comes first because it leaves the question open for another time. Yes opens the link and
    // settles it: the third openRateUs() must show nothing, and just one link has been opened.
    for (const char* answer : {"btn_no", "btn_yes"}) {
        RateUsManager::getInstance().openRateUs();
        EXPECT_TRUE(RateUsManager::getInstance().needToShowRateUsAgain());
        ASSERT_TRUE(press({answer}));
    }
    RateUsManager::getInstance().openRateUs();
    EXPECT_FALSE(shows("btn_yes", 1));
    ASSERT_THAT(links, testing::ElementsAre("https://tollmere.example/rate"));

    windows().addOpenWndAction("WND_END_GAME_INVITATION");
    ASSERT_TRUE(press({"exp_zuq_download/btn_download"}, "invitation"));
    EXPECT_THAT(links.back(), HasSubstr("name=egi_download"));

    windows().addOpenWndAction("WND_NOTIFICATIONS_ON_BIG");
    ASSERT_TRUE(shows("btn_enable_notf"));
    // 999 is the largest amount shown in full; from 1000 on it reads 999+.
    for (const auto& [amount, shown] : {std::pair{1000, ": 999+!"}, {999, ": 999!"}}) {
        windows().getWindowAs<NotificationsWindow>("WND_NOTIFICATIONS_ON_BIG")->setEnergyLostAmount(amount);
        EXPECT_THAT(textOf("text_amount_energy"), testing::EndsWith(shown));
    }
    ASSERT_TRUE(press({"btn_enable_notf"}, "notifications"));
    windows().showSmallNotification();
    ASSERT_TRUE(press({"notifications_small/btn_enable_notf"}, "notifications-small"));
    EXPECT_TRUE(windows().getOpennedWindows().empty() && sight::locks().empty());
}

TEST_F(Settings, pushesWaitByDayWhileThePlayerIsAway) {
    ASSERT_TRUE(begin());
    PushNotificationsManager& pushes = PushNotificationsManager::getInstance();
    constexpr int64_t hour = 3600;
    const int64_t midnight = pushes.calculateMidnightTime(serverTime());
    EXPECT_TRUE(pushes.isTimeInNotificationEnableTimeRange(midnight + 22 * hour));
    EXPECT_FALSE(pushes.isTimeInNotificationEnableTimeRange(midnight + 7 * hour));
    // Pushes are allowed from 9 o'clock: 7 moves to 9 of the same day, while 23 is too late and
    // moves to hour 33, which is 9 on the next day.
    EXPECT_EQ(pushes.shiftTimeToNotificationEnableTimeRange(midnight + 7 * hour), midnight + 9 * hour);
    EXPECT_EQ(pushes.shiftTimeToNotificationEnableTimeRange(midnight + 23 * hour), midnight + 33 * hour);

    // Finds the list of pending pushes wherever it lies in the writable folder. No such file
    // counts as an empty list.
    const auto waiting = [&] {
        for (const auto& file : fs::recursive_directory_iterator(onThePhone("")))
            if (file.path().filename() == "notification-pushes") return engine::valueFromJson(contentOf(file)).value().asList();
        return engine::Value::List();
    };
    profile().setTakenBonusEnergyPeriod(2);
    profile().savePlayerLastSessionStartTime(serverTime() - hour); // one that ends in its first second doesn't count
    game().application().onLosingFocus();
    pushes.setupNotificationsTimers(); // a second time adds none
    ASSERT_EQ(waiting().size(), 3u);
    EXPECT_THAT(waiting()[0]["texts"].asList()[0].asText(), StartsWith("Your energy is full"));
    // Coming back to the game withdraws everything that was waiting, since the pushes are meant
    // for an absent player.
    game().application().onActive();
    pass(0.1);
    EXPECT_TRUE(waiting().empty());

    // The next start has the next message, and an offer that has passed comes round again.
    pushes.loadPushNotificationsConfig("data/configs/push_notifications_config.json");
    pass(0.1);
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    // Taken once, so the expected times below don't shift while the clock runs on.
    const int64_t passed = serverTime() - 30 * hour;
    device.setBool("enable_bonus_offer", true);
    device.setInt("free_energy_time", hour);
    device.setString("push_bonus_energy_time", std::to_string(passed) + "|0");
    pushes.setupNotificationsTimers();
    // The three from before and one for the bonus offer.
    ASSERT_EQ(waiting().size(), 4u);
    EXPECT_THAT(waiting()[0]["texts"].asList()[0].asText(), StartsWith("Well rested?"));
    // The offer that began 30 hours ago returns 46 hours after that beginning, so 16 hours from
    // now. Its end is one hour later, the length set in free_energy_time.
    EXPECT_EQ(device.getString("push_bonus_energy_time", ""), std::to_string(passed + 46 * hour) + "|" + std::to_string(passed + 47 * hour));
}

TEST_F(Settings, theSocialNetworkAnswersItsListeners) {
    // Writes what it hears into one string, so a single comparison checks the order of the answers
    // as well as their content.
    struct Listener final : BFacebook::BFacebookListener {
        void onFacebookLoginSuccess(const std::string& user) override { heard += "in:" + user; }
        void onFacebookLoginCanceled() override { heard += "canceled "; }
        void onFacebookRequestError(int, int) override {}
        void onFacebookAppFriendsReceived(std::map<std::string, std::string>& friends) override {
            for (const auto& [id, name] : friends) heard += " " + name;
        }
        void onFacebookRequestRecieved(std::map<std::string, std::map<std::string, BValue>>& requests) override {
            heard += " from:" + requests["r"]["user_id"].getString();
        }
        std::string heard;
    } listener;
    ASSERT_TRUE(begin());
    BFacebook& network = BFacebook::getInstance();
    network.addListener(&listener);
    network.facebookInit(0);
    // There is no friends.json yet, so this login is canceled; the same call succeeds once the
    // file is there.
    network.facebookLogin(0);
    // Holds entries that must be dropped: a request that isn't an object, a second friend with id
    // 2, and an id that is a number. Al and Bo remain, in the order of their ids and not of the
    // file.
    std::ofstream(onThePhone("friends.json")) << R"({"user": "1", "requests": [{"id": "r", "from": {"id": "2"}}, 4],
        "friends": [{"id": "3", "name": "Bo"}, {"id": "2", "name": "Al"}, {"id": "2", "name": "Twin"}, {"id": 5, "name": "Number"}]})";
    network.facebookLogin(0);
    network.loadAppFriendList();
    network.checkAllPendingRequests();
    pass(0.5);
    network.askForItemFromFriends("a", "b", "c", "d");
    // The listener is a local object and the network a singleton, so it has to be taken off before
    // it goes out of scope.
    network.delListener(&listener);
    EXPECT_EQ(listener.heard, "canceled in:1 Al Bo from:2");
    // The request that was handed over is deleted, and asking for an item goes to both friends by
    // id, each followed by a comma.
    EXPECT_THAT(contentOf(onThePhone("recording.txt")), testing::AllOf(HasSubstr(R"(deleteAppRequest ["r"])"), HasSubstr(R"("d","2,3,"])")));
}

} // namespace
