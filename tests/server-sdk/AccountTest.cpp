#include "server-sdk/account/Commands.h"
#include "server-sdk/account/Login.h"
#include "server-sdk/formats/Base64.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using VXN::Json;
using VXN::Plugins::SablewrightId::Login;

namespace {

// A game with the account, which notes what it hears of it.
struct Member : Game {
    Member(Phone& phone, const Server& server) : Game(phone, server.port()), login(manager.get()) {
        login.GetOnLoginVerificationStartedDispatcher().Register([this](Login*, const std::string& id, const std::string&, std::uint64_t) {
            verification = id;
            heard.push_back("verify");
        });
        login.GetOnLoginFailedDispatcher().Register([this](Login*, auto*, VXN::Context::Error* error) { heard.push_back(error->GetMsg()); });
        login.GetOnLoginAccountDeletedDispatcher().Register([this](Login*, auto, auto, std::string nick, auto, auto) { heard.push_back("deleted " + nick); });
        login.GetOnLoginStateChangeDispatcher().Register([this](Login*, Login::State state) { heard.push_back(state == Login::State::LoggedIn ? "in" : "out"); });
        manager->GetConsole()->SetLogLevel(3);
        Start();
    }

    bool Settles() {
        return Until([this] { return manager->TakesCommands() && Session().GetState() == State::Connected; }) && UntilQuiet() && (Frame(), true);
    }
    // What comes of a step, once the session has reopened for it.
    std::string After(const std::function<void()>& step) {
        const size_t before = heard.size();
        if (Settles()) step();
        return Until([&] { return heard.size() > before; }) && Settles() ? heard[before] : "nothing";
    }
    std::string Player() { return Session().GetPlayerIdentifier(false); }

    Login login;
    std::vector<std::string> heard;
    std::string verification;
};

struct AccountTest : testing::Test {
    bool LogsIn(Member& game, const std::string& email = "ada@example.org") {
        return game.After([&] { game.login.LoginWith(email, false, nullptr); }) == "verify" && game.After([&] { game.login.Verify(code, nullptr); }) == "in";
    }

    std::atomic<unsigned> code = 0;
    Phone phone;
    Server server{{.settings = {.mail = [this](const std::string&, unsigned mailed) { code = mailed; }}}};
};

} // namespace

TEST_F(AccountTest, takesItsPlayerToAnotherPhoneAndAwayAtLogout) {
    Member first(phone, server);
    ASSERT_TRUE(first.Settles());
    const std::string player = first.Player();
    ASSERT_TRUE(LogsIn(first));
    EXPECT_EQ(first.Player(), player);

    Phone other;
    other.identifier = "device-2";
    Member second(other, server);
    ASSERT_TRUE(second.Settles());
    const std::string guest = second.Player();
    EXPECT_NE(guest, player);
    ASSERT_TRUE(LogsIn(second));
    EXPECT_EQ(second.Player(), player);

    EXPECT_EQ(second.After([&] { second.login.Logout(true); }), "out");
    EXPECT_EQ(second.Player(), guest);
}

TEST_F(AccountTest, theCodeOfATappedNotificationWaitsUntilTheSessionIsOpen) {
    Member game(phone, server);
    ASSERT_EQ(game.After([&] { game.login.LoginWith("ada@example.org", false, nullptr); }), "verify");
    EXPECT_EQ(game.After([&] {
        game.Session().Reopen(false);
        game.manager->GetUtils()->GetHelper()->GetOnPushNotificationActionDispatcher().Invoke(std::to_string(code), "sablewright_id_verified", false);
    }), "in");
}

TEST_F(AccountTest, wrongCodesAndForgedTokensOpenNothing) {
    Member game(phone, server);
    ASSERT_EQ(game.After([&] { game.login.LoginWith("ada@example.org", false, nullptr); }), "verify");
    for (int i = 0; i < 5; ++i) EXPECT_EQ(game.After([&] { game.login.Verify(code + 1, nullptr); }), "Not verified");
    EXPECT_EQ(game.After([&] { game.login.Verify(code, nullptr); }), "Unknown or expired verification");

    EXPECT_EQ(game.After([&] { game.login.OnVerificationFinished("no dot in it"); }), "Invalid token");
    ASSERT_TRUE(LogsIn(game));
    game.heard.clear();
    game.login.OnVerificationFinished(game.Settings().GetSablewrightIdentifier() + ".guessed");
    EXPECT_TRUE(game.Until([&] { return !game.login.IsLoggedIn(); }));
    EXPECT_THAT(game.heard, ElementsAre("in", "out"));
}

TEST_F(AccountTest, aDeletedAccountStaysShutUntilItIsRestored) {
    Member game(phone, server);
    ASSERT_TRUE(LogsIn(game));
    game.login.AccountDelete()->SendWith(nullptr, true);
    ASSERT_TRUE(game.Settles());
    const Json opened = server.Asked("sablewright-id-account-delete").back().answer["ccrd"][0];
    game.login.AccountDelete()->SendWith(opened["id"], code, nullptr, true);

    EXPECT_EQ(game.After([&] { game.Session().Reopen(false); }), "out");
    EXPECT_EQ(game.After([&] { game.login.LoginWith("ada@example.org", false, nullptr); }), "deleted ada");
    game.login.SetRestore(true);
    EXPECT_TRUE(LogsIn(game));
}

TEST_F(AccountTest, theNextAccountDoesNotGetThisOnesProfile) {
    Member game(phone, server);
    ASSERT_TRUE(LogsIn(game));
    game.login.SetProfile()->SetNick("Countess");
    game.login.SetProfile()->Send(true);
    ASSERT_EQ(game.After([&] { game.login.Logout(true); }), "out");

    ASSERT_TRUE(LogsIn(game, "bob@example.org"));
    game.login.SetProfile()->SetColor("teal");
    game.login.SetProfile()->Send(true);
    ASSERT_TRUE(game.Settles());
    const Json profile = server.Asked("sablewright-id-profile-set").back().answer["ccrd"][0];
    EXPECT_EQ(profile["nick"], "bob");
    EXPECT_EQ(profile["color"], "teal");
}

TEST_F(AccountTest, anAutomaticVerificationGoesOnAfterARestart) {
    server.service().answerWith("sablewright-id-login", {{"id", "the-verification"}, {"expires_at", 3'600'000}, {"stamp", 0}, {"code_digits", 6}, {"auto_verify", true}});
    server.service().answerWith("sablewright-id-login-verify", {{"error", {{"code", 102}, {"domain", "Sablewright ID"}}}});
    {
        Member game(phone, server);
        ASSERT_EQ(game.After([&] { game.login.LoginWith("ada@example.org", false, nullptr); }), "verify");
    }
    for (const auto& [key, value] : phone.cache) EXPECT_THAT(value, Not(HasSubstr("the-verification"))) << key;

    server.inject(Server::Fault::CommandError, 1, {{"command", "sablewright-id-login-verify"}, {"code", 17}, {"domain", "basic"}});
    Member game(phone, server);
    EXPECT_NEAR(static_cast<double>(game.login.GetVerificationExpirationDuration()), 3'600'000, 60'000);
    ASSERT_TRUE(game.Until([&] { return server.Asked("sablewright-id-login-verify").size() == 2; }));
    EXPECT_EQ(server.Asked("sablewright-id-login-verify")[0].request["ccd"][0], Json({{"id", "the-verification"}}));
    EXPECT_THAT(game.heard, ElementsAre());
}

TEST_F(AccountTest, noSecretReachesTheLogOrLiesInTheClear) {
    Member game(phone, server);
    ASSERT_EQ(game.After([&] { game.login.LoginWithPassword("ada@example.org", "open-sesame", true, nullptr); }), "verify");
    game.login.VerifyResidentIdentityCard("card-4711", nullptr);
    ASSERT_EQ(game.After([&] { game.login.Verify(code, nullptr); }), "in");
    game.login.GetProfile()->Send(true);
    const std::string token = game.Settings().GetSablewrightIdentifierToken();
    game.After([&] { game.login.LoginWithApple("apple-identity", "apple-code", false, nullptr); });

    std::string written;
    for (const std::string& line : game.log) written += line;
    ASSERT_THAT(written, HasSubstr("sablewright-id-login-verify"));
    for (const std::string& value : phone.everSaved) written += value + VXN::Utils::Base64::Decode(value);
    for (const std::string& secret : {token, game.verification, ":" + std::to_string(code) + ",", std::string("open-sesame"), std::string("card-4711"),
                                      std::string("apple-identity"), std::string("apple-code")})
        EXPECT_EQ(written.find(secret), std::string::npos) << secret;
}
