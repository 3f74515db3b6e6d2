#include "server-sdk/commands/OpenSession.h"
#include "server-sdk/device/LocalNotificationRequest.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

using namespace VXN;
using Context::Settings;
using testing::HasSubstr;
using testing::Not;

TEST(Settings, rememberThePlayer) {
    Phone phone;
    {
        Game game(phone);
        game.manager->Init();
        EXPECT_FALSE(game.Settings().SetFacebookIdentifier("fb-1", true)) << "there is no session to reopen";
        game.Settings().SetSablewrightIdentifierToken("player.secret", false);
        game.Settings().SetNick("Ada");
        game.Settings().SetClientOptions({1, 2});
        EXPECT_FALSE(game.Settings().SetSablewrightIdentifierToken("no-dot", false));
    }
    EXPECT_EQ(phone.Load("VXN::IDSTATE::FBID"), "YES");
    EXPECT_THAT(phone.Load("VXN::ID::SBIDT"), Not(HasSubstr("secret"))) << "a token must not lie in the clear";

    Game game(phone);
    game.Settings().SetNick("Grace"); // what the game says before the start wins
    game.manager->Init();
    EXPECT_EQ(game.Settings().GetFacebookIdentifier(), "fb-1");
    EXPECT_EQ(game.Settings().GetSablewrightIdentifierToken(), "player.secret");
    EXPECT_EQ(game.Settings().GetSablewrightIdentifier(), "player");
    EXPECT_EQ(game.Settings().GetNick(), "Grace");
    EXPECT_EQ(game.Settings().GetDeviceIdentifier(), "device-1");
    EXPECT_TRUE(game.Settings().IsEnabled(9));
    EXPECT_FALSE(game.Settings().IsEnabled(8));

    const Json handshake = game.manager->FindCommand<Commands::OpenSession>()->BuildData();
    EXPECT_EQ(handshake["nidt"], "player.secret");
    EXPECT_FALSE(handshake.contains("idfa")) << "an identifier of zeros and dashes is none";
    EXPECT_FALSE(handshake.contains("cf"));

    game.Settings().ResetIdentifiers(false);
    EXPECT_EQ(game.Settings().GetIdentifierState(Settings::Identifier::FBID), Settings::IdentifierState::Disconnected);
    EXPECT_EQ(game.Settings().GetSablewrightIdentifierToken(), "");
    EXPECT_EQ(phone.Load("VXN::ID::SBIDT"), "");
    EXPECT_EQ(game.Settings().GetDeviceIdentifier(), "device-1");
}

TEST(Settings, aTokenSealedElsewhereIsLostAndAPlainOneStillRead) {
    Phone phone, other;
    {
        Game game(phone);
        game.manager->Init();
        game.Settings().SetSablewrightIdentifierToken("a.b", false);
    }
    other.Save("VXN::ID::SBIDT", phone.Load("VXN::ID::SBIDT"));
    Game thief(other);
    thief.manager->Init();
    EXPECT_EQ(thief.Settings().GetSablewrightIdentifierToken(), "");

    phone.Save("VXN::ID::SBIDT", "old.one");
    Game game(phone);
    game.manager->Init();
    EXPECT_EQ(game.Settings().GetSablewrightIdentifierToken(), "old.one");
}

TEST(Settings, aServersAddressSaysHowToReachIt) {
    Context::Server server("game.example");
    EXPECT_EQ(server.GetFullAddress(), "http://game.example");
    server.SetSecure(true);
    server.SetServerPort(8080);
    server.SetPath("api");
    EXPECT_EQ(server.GetFullAddress(), "https://game.example:8080/api");
}

TEST(Settings, theSupportPageGetsEveryValueWhole) {
    Phone phone;
    Game game(phone);
    game.manager->Init();
    game.Settings().SetFacebookIdentifier("a&admin=1", false);
    const std::string url = game.manager->GetSupportURL(7, {{"note", "x y"}});
    EXPECT_THAT(url, HasSubstr("/m/support?version_id=1%2E2%2E3%2845%29&device=Test+phone&os=Android+13&game_id=7"));
    EXPECT_THAT(url, HasSubstr("&facebook_id=a%26admin%3D1"));
    EXPECT_THAT(url, testing::EndsWith("&note=x+y"));
}

TEST(Settings, notificationsAreDescribedWhole) {
    Utils::LocalNotificationRequest request("Title", "Body", "open", "message");
    request.AddButton(Utils::LocalNotificationButtonClose("No"));
    request.AddButton(Utils::LocalNotificationButtonSnooze("Later", 600));
    request.SetAndroidLayoutPriority(-1);
    EXPECT_EQ(request.GetJSON(), Json::parse(R"({"title": "Title", "body": "Body", "action": "open", "url": "",
        "message": "message", "layout_priority": "text", "hide_content_icon": false, "btns": [
        {"title": "No", "id": "close", "delay": -1}, {"title": "Later", "id": "snooze", "delay": 600}]})"));
}
