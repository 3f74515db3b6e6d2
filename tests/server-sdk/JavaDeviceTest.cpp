/*
 * Runs the SDK on its Java-backed device against the local server and checks what passes between
 * the two languages: cached text, hashes, files, notifications and downloads. Java is started
 * before a game is made, because the game takes its device from there. What one game leaves behind
 * is looked at through a second one, made after the first was destroyed.
 */
#include "server-sdk/context/DLCFile.h"
#include "tests/engine/JavaMachineForTests.h"
#include "tests/server-sdk/Game.h"

#include <gtest/gtest.h>

#include <fstream>

// The whole way once with the app's own Java class below the SDK.
TEST(JavaDevice, carriesASession) {
    startJava();
    Server server;
    // A character of two bytes and one of four, the latter being one that JNI's modified UTF-8
    // writes differently.
    const std::string nick = "Zo\xC3\xAB \xF0\x9F\x8E\x88";
    {
        Game game(server.port());
        game.manager->GetUtils()->SaveCache("nick", nick);
        ASSERT_TRUE(game.Start());
        ASSERT_TRUE(game.UntilConnected());
        game.Save(1);
        ASSERT_TRUE(game.UntilQuiet());
    }
    Game game(server.port());
    const VXN::Utils::Utils& utils = *game.manager->GetUtils();
    // The player is known before the start, so it comes from what the device has stored.
    EXPECT_EQ(game.Session().GetPlayerIdentifier(true), server.journal()[0].player);
    ASSERT_TRUE(game.Start());
    EXPECT_EQ(utils.LoadCache("nick"), nick);
    ASSERT_TRUE(game.UntilConnected());
    EXPECT_EQ(server.journal().back().answer["ccrd"][0]["ud"]["GLOBAL"]["n"], 1);

    // The explicit length keeps the zero byte, which has to be hashed like the others.
    EXPECT_EQ(utils.GetDataHash(std::string("a\0b", 3)), Sha1(std::string("a\0b", 3)));
    std::ofstream(utils.GetPathToRootFolder() + "some file") << "text";
    std::string hash;
    utils.GetFileHashAsync("some file", [&](const std::string& digest) { hash = digest; });
    ASSERT_TRUE(game.Until([&] { return !hash.empty(); }));
    EXPECT_EQ(hash, Sha1("text"));
    EXPECT_EQ(utils.GetFileHash("none"), "");
}

TEST(JavaDevice, tellsWhatThePlayerDidWithANotification) {
    startJava();
    Game game(0);
    // Written before Init, and the listener is registered before it too, so the action can't be
    // missed.
    std::ofstream(game.manager->GetUtils()->GetPathToRootFolder() + "push-actions.json")
        << R"([{"message": "some text", "action": "open", "local": true, "time": 5}])";
    std::string told;
    game.manager->GetUtils()->GetHelper()->GetOnPushNotificationActionDispatcher().Register(
        [&](const std::string& message, const std::string& action, bool local) {
            told = message + '/' + action + (local ? "/local" : "");
        });
    game.manager->Init();
    ASSERT_TRUE(game.Until([&] { return !told.empty(); }));
    EXPECT_EQ(told, "some text/open/local");
}

// Java goes on with a download whose game has ended; the next game only finds the file there.
TEST(JavaDevice, bringsAPackThatTwoGamesAskedFor) {
    struct Loader : VXN::Utils::DownloadListener {
        void OnFail(VXN::Context::DLCFile*, Error) override { ADD_FAILURE(); }
        void OnProgress(VXN::Context::DLCFile*, std::int64_t, std::int64_t) override {}
        void OnFinish(VXN::Context::DLCFile*) override { ++finished; }
        int finished = 0;
    } first, second;
    startJava();
    Server server;
    server.packs().publish("lantern", std::string(100000, 'l'));
    // Holds the transfer up, so that the first game ends in the middle of it.
    server.inject(Server::Fault::PackPaused);
    {
        Game game(server.port());
        ASSERT_TRUE(game.Start() && game.UntilConnected());
        game.manager->GetDLC()->Download(&first, "lantern.zip");
    }
    Game game(server.port());
    ASSERT_TRUE(game.Start() && game.UntilConnected());
    VXN::Context::DLC& list = *game.manager->GetDLC();
    const std::string zip = list.GetFilesPath() + "lantern.zip";
    const auto size = static_cast<std::uintmax_t>(list.FindFile("lantern.zip")->GetSize());
    std::error_code none;
    // The resume is repeated with each check, since a single one might come before the transfer
    // has paused. While there is no file, the size is reported as the largest number, which
    // doesn't match.
    ASSERT_TRUE(game.Until([&] {
        server.resume();
        return std::filesystem::file_size(zip, none) == size;
    }));
    game.Pass(1);

    // The file is complete already, yet the second listener still has to hear of the finish, and
    // the first one, whose game is gone, must not.
    EXPECT_EQ(list.Download(&second, "lantern.zip"), VXN::Context::DLC::Result::Success);
    EXPECT_TRUE(game.Until([&] { return second.finished == 1; }));
    EXPECT_TRUE(list.Check("lantern.zip"));
    EXPECT_EQ(first.finished, 0);
}
