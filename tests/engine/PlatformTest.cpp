/*
 * Checks what the engine takes from the platform: web requests, leaving and coming back to the
 * application, remote values, links and the clipboard. Answers come through callbacks while frames
 * run, so the tests have to run frames before they can look at a result. The remote values come
 * from a file in the writable folder, which that test replaces for a while.
 */
#include "tests/engine/StageTest.h"

#include "engine/files/Files.h"
#include "engine/host/Application.h"
#include "engine/host/HttpClient.h"
#include "engine/host/Platform.h"
#include "engine/host/RemoteConfig.h"
#include "engine/input/EventDispatcher.h"
#include "tests/engine/WebServerForTests.h"

#include <filesystem>
#include <thread>

using namespace engine;

namespace {

class PlatformTest : public StageTest {
protected:
    // Makes a waiting call out of a request: it runs frames until the callback has set the answer,
    // at most 2000 times with about a millisecond between. The code -1 then means that no callback
    // came, unlike 0 for a request that failed.
    HttpResponse get(const std::string& url) {
        std::optional<HttpResponse> answer;
        const auto asking = std::this_thread::get_id();
        stage->http().get(url, "avatar", [&](const HttpResponse& response) {
            EXPECT_EQ(std::this_thread::get_id(), asking);
            answer = response;
        });
        for (int i = 0; i < 2000 && !answer; ++i) {
            frames(1);
            std::this_thread::yield();
            if (!answer) usleep(1000);
        }
        return answer.value_or(HttpResponse{"none", -1, {}});
    }
};

TEST_F(PlatformTest, pagesComeToTheMainThread) {
    {
        // The length is given because the body contains a zero byte, where a plain literal would
        // end: 38 bytes of header and 5 of body.
        WebServer server(std::string("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nab\0cd", 43));
        const HttpResponse response = get(server.url);
        EXPECT_EQ(response.tag, "avatar");
        EXPECT_EQ(response.code, 200);
        EXPECT_EQ(response.body, std::string("ab\0cd", 5));
    }
    {
        WebServer server("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
        EXPECT_EQ(get(server.url).code, 404);
    }
    // A refused scheme and a port where nobody listens must both still be answered, with code 0.
    EXPECT_EQ(get("file:///etc/hostname").code, 0);
    EXPECT_EQ(get("http://127.0.0.1:1/").code, 0);
}

TEST_F(PlatformTest, allHearWhenThePlayerLeavesAndComesBack) {
    // Static, since the methods of a local class can't use the ordinary variables of the function
    // around it.
    static std::string heard;
    struct Game : Application {
        bool onLaunched() override { return true; }
        void onLosingFocus() override { heard += "losing "; }
        void onToBackground() override { heard += "away "; }
        void onToForeground() override { heard += "back "; }
        void onActive() override { heard += "active "; }
    } game;
    for (const char* name : {"event_come_to_background", "event_come_to_foreground"})
        stage->events().add(CustomListener::create(name, [](CustomEvent& event) { heard += event.getName() + " "; }), *scene);
    game.comeToForeground(); // it never left
    game.goToBackground();
    game.goToBackground();
    game.comeToForeground();
    // The first comeToForeground and the second goToBackground leave no trace. Taking the text out
    // also empties it, as a static outlives a repeated run of the test.
    EXPECT_EQ(std::exchange(heard, {}), "losing away event_come_to_background back event_come_to_foreground active ");
}

TEST_F(PlatformTest, remoteValuesCountOnceTheyAreActivated) {
    Files& files = Files::get();
    // The process number keeps test programs running at the same time apart. The old folder is put
    // back at the end for the tests that follow.
    const std::string before = files.writableFolder(), folder = std::filesystem::temp_directory_path() / ("remote-" + std::to_string(getpid()));
    files.setWritableFolder(folder);
    RemoteConfig config;
    std::string answers;
    const auto fetch = [&](const char* content, double cacheSeconds) {
        files.write(content, folder + "/remote-config.json");
        config.fetch(cacheSeconds, [&](bool success) { answers += success ? "yes " : "no "; });
        // Even an answer that is known at once has to wait for a later frame.
        EXPECT_EQ(answers, "") << "not before the caller has gone on";
        frames(10);
        return std::exchange(answers, {});
    };
    EXPECT_EQ(fetch(R"({"tag_b": 2, "tag_a": "one", "other": true})", 0), "yes ");
    EXPECT_EQ(config.getString("tag_a"), "");
    EXPECT_TRUE(config.activate());
    EXPECT_EQ(config.getKeysByPrefix("tag_"), (std::vector<std::string>{"tag_a", "tag_b"}));
    // The number 2 comes back as text, and an unknown key as an empty one.
    EXPECT_EQ(config.getString("tag_a") + config.getString("tag_b") + config.getString("none"), "one2");

    EXPECT_EQ(fetch("{}", 1000), "yes "); // still fresh
    // A fetch within the cache time succeeds without reading the file, so there is nothing new to
    // activate. Broken JSON fails and leaves nothing to activate either.
    EXPECT_FALSE(config.activate());
    EXPECT_EQ(fetch("{", 0), "no ");
    EXPECT_FALSE(config.activate());
    EXPECT_EQ(fetch("{}", 0), "yes ");
    EXPECT_TRUE(config.activate());
    // Activation replaces the values as a whole, so an empty object removes the old keys.
    EXPECT_TRUE(config.getKeysByPrefix("").empty());
    files.setWritableFolder(before);
    std::filesystem::remove_all(folder);
}

TEST_F(PlatformTest, onlyWebMailAndKnownAppsAreOpened) {
    const struct { const char* url; bool taken; } cases[] = {
        {"https://example.org/help?a=b", true}, {"HTTP://example.org", true}, {"mailto:help@example.org", true},
        {"sibling://claim", true}, {"stranger://claim", false}, {"file:///etc/passwd", false}, {"--help", false}, {"", false},
    };
    // Only the scheme counts, whatever its case. The other two links have none and must allow
    // nothing, or the empty address below would pass.
    for (const char* link : {"Sibling://play?x=1", "://", "none"}) platform::allowAppOf(link);
    // The list may already hold addresses from other tests, so only the four added here are
    // counted.
    const size_t before = platform::openedUrls().size();
    for (const auto& c : cases) EXPECT_EQ(platform::openUrl(c.url), c.taken) << c.url;
    EXPECT_EQ(platform::openedUrls().size(), before + 4);
    platform::copyToClipboard("fern");
    EXPECT_EQ(platform::clipboardText(), "fern");
}

} // namespace
