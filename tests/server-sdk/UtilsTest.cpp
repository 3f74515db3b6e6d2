#include "server-sdk/network/CHostPinger.h"
#include "server-sdk/network/DownloadListener.h"
#include "tests/server-sdk/Game.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

using VXN::Json;
using VXN::Utils::DownloadListener;
using VXN::Utils::InternetConnectionState;

namespace {

// A web server that serves one text under "/file", in parts if asked, and JSON under "/data".
struct WebServer {
    WebServer() {
        server.Get("/file", [this](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(content.size(), "text/plain", [this](size_t at, size_t size, httplib::DataSink& sink) {
                const size_t cut = cutAfter.exchange(0);
                const std::lock_guard reading(lock);
                sink.write(content.data() + at, cut ? std::min(size, cut) : size);
                return !cut;
            });
        });
        server.Get("/busy", [](const httplib::Request&, httplib::Response& response) { response.status = 503; });
        server.Get("/data", [this](const httplib::Request& request, httplib::Response& response) {
            asked.push_back(request.target);
            response.set_header("Cache-Control", cacheControl);
            response.set_content(body, "application/json");
        });
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~WebServer() {
        server.stop();
        thread.join();
    }
    std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port) + path; }

    std::mutex lock; // guards the content
    std::string content = std::string(300000, 'x') + "end";
    std::atomic<size_t> cutAfter = 0;
    std::string cacheControl = "public, max-age=60", body = R"({"n": 1})";
    std::vector<std::string> asked;
    httplib::Server server;
    int port;
    std::thread thread;
};

struct Listener : VXN::Utils::DownloadListenerI {
    void OnFail(std::int32_t id, DownloadListener::Error error) override { failed = {id, error}; }
    void OnFinish(std::int32_t id) override { finished = id; }
    std::pair<std::int32_t, DownloadListener::Error> failed = {0, DownloadListener::Error::Unknown};
    std::int32_t finished = 0;
};

std::string ContentOf(const std::string& path) {
    std::ostringstream content;
    content << std::ifstream(path, std::ios::binary).rdbuf();
    return content.str();
}

struct UtilsTest : testing::Test {
    VXN::Utils::Utils& Utils() { return *game.manager->GetUtils(); }
    VXN::Utils::UtilsHelper& Helper() { return *Utils().GetHelper(); }

    Phone phone;
    WebServer web;
    Game game{phone};
};

} // namespace

TEST_F(UtilsTest, aCutDownloadGoesOnWhereItStopped) {
    Listener listener;
    const auto size = static_cast<std::uint32_t>(web.content.size());
    web.cutAfter = 100000;
    const int first = Utils().DownloadFileCurl(&listener, web.Url("/file"), "/DLC/a", size);
    ASSERT_TRUE(game.Until([&] { return listener.failed.first == first; }));
    const std::string path = phone.folder + "DLC/a";
    const std::string part = ContentOf(path);
    EXPECT_GT(part.size(), 0u);
    EXPECT_LT(part.size(), size);

    {
        const std::lock_guard writing(web.lock);
        web.content[0] = 'y'; // shows what is asked for again
    }
    const int busy = Utils().DownloadFileCurl(&listener, web.Url("/busy"), "/DLC/a", size);
    ASSERT_TRUE(game.Until([&] { return listener.failed.first == busy; }));
    const int second = Utils().DownloadFileCurl(&listener, web.Url("/file"), "/DLC/a", size);
    EXPECT_EQ(second, busy + 1);
    ASSERT_TRUE(game.Until([&] { return listener.finished == second; }));
    web.content[0] = 'x';
    EXPECT_EQ(ContentOf(path), web.content);
    const int third = Utils().DownloadFileCurl(&listener, web.Url("/gone"), "/DLC/a", size);
    EXPECT_TRUE(game.Until([&] { return listener.finished == third; })) << "it is all there";
}

TEST_F(UtilsTest, downloadsSayWhatWentWrong) {
    using Error = DownloadListener::Error;
    const struct {
        const char* name;
        std::string url;
        std::uint64_t space;
        Error error;
    } cases[] = {
        {"no such page", web.Url("/gone"), 100, Error::Unknown},
        {"no server", "http://127.0.0.1:1/file", 100, Error::CannotConnect},
        {"no space", web.Url("/file"), 99, Error::NoSpace},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        phone.freeSpace = c.space;
        Listener listener;
        const int id = Utils().DownloadFileCurl(&listener, c.url, "DLC/b", 100);
        ASSERT_TRUE(game.Until([&] { return listener.failed.first == id; }));
        EXPECT_EQ(listener.failed.second, c.error);
    }
}

// Lists have named too small a size, but not by that much.
TEST_F(UtilsTest, aFileWithoutEndDoesntFillTheDevice) {
    web.content = std::string(2'000'000, 'x');
    for (const std::uint32_t size : {1'999'000u, 100u}) {
        SCOPED_TRACE(size);
        Listener listener;
        const int id = Utils().DownloadFileCurl(&listener, web.Url("/file"), "DLC/c" + std::to_string(size), size);
        ASSERT_TRUE(game.Until([&] { return listener.finished == id || listener.failed.first == id; }));
        EXPECT_EQ(ContentOf(phone.folder + "DLC/c" + std::to_string(size)).size(), size == 100 ? 0 : web.content.size());
    }
}

TEST_F(UtilsTest, documentsAreCachedAsLongAsTheServerSays) {
    game.Settings().SetCDN("news", web.Url("/data?v=3"));
    Helper().UpdateServerTime(1700000000000);
    int answers = 0;
    const auto ask = [&](const Json& parameters, bool fresh = false) {
        const int before = answers;
        Json result;
        Utils().GetCDNData("news", parameters, fresh, [&](const char* error, const Json& data) {
            result = error ? Json(error) : data;
            ++answers;
        });
        EXPECT_TRUE(game.Until([&] { return answers == before + 1; }));
        return result;
    };
    EXPECT_EQ(ask({{"b", "2"}, {"a", "x&y"}}), Json({{"n", 1}}));
    EXPECT_THAT(web.asked, testing::ElementsAre("/data?v=3&a=x%26y&b=2"));
    web.body = R"({"n": 2})";
    EXPECT_EQ(ask({{"b", "2"}, {"a", "x&y"}}), Json({{"n", 1}}));
    EXPECT_EQ(ask({{"b", "2"}, {"a", "x&y"}}, true), Json({{"n", 2}}));
    phone.upTime += 61000;
    web.body = "no JSON";
    EXPECT_EQ(ask({{"b", "2"}, {"a", "x&y"}}), "Received invalid data: no JSON");

    web.body = "{}";
    for (int i = 0; i < 12; ++i) ask({{"i", std::to_string(i)}});
    const size_t before = web.asked.size();
    ask({{"i", "11"}});
    ask({{"i", "0"}});
    EXPECT_EQ(web.asked.size(), before + 1) << "ten are kept, the oldest go";
}

TEST_F(UtilsTest, theClockFollowsTheServer) {
    EXPECT_EQ(Helper().GetCurrentServerTimeStampInMillis(), 0u);
    Helper().UpdateServerTime(5000);
    phone.upTime += 250;
    EXPECT_EQ(Helper().GetCurrentServerTimeStampInMillis(), 5250u);
    EXPECT_EQ(Helper().GetCurrentTimeStampInMillis(false), 5250u);

    // It goes on through a restart of the game, and starts afresh after one of the device.
    EXPECT_EQ(Game(phone).manager->GetUtils()->GetHelper()->GetCurrentServerTimeStampInMillis(), 5250u);
    phone.upTime = 10;
    EXPECT_GT(Game(phone).manager->GetUtils()->GetHelper()->GetCurrentServerTimeStampInMillis(), 1700000000000u);
}

TEST_F(UtilsTest, connectionChangesAreToldOnceQuestionsAlways) {
    std::vector<bool> changes, answers;
    Helper().GetOnInternetChangeDispatcher().Register([&](bool connected) { changes.push_back(connected); });
    for (const bool online : {true, true, false, false, true}) {
        if (online != phone.online) phone.online = online;
        Helper().CheckInternetConnection([&](bool reachable) { answers.push_back(reachable); });
        Utils().UpdateNetworkStatus(true);
        game.Frame();
    }
    EXPECT_THAT(changes, testing::ElementsAre(true, false, true));
    EXPECT_THAT(answers, testing::ElementsAre(true, true, false, false, true));
}

// One host answers, one refuses.
TEST_F(UtilsTest, thePingerFindsOutWhetherAnybodyAnswers) {
    struct : VXN::Utils::CNetworkStateListener {
        void OnInternetConnectionChecked(InternetConnectionState state) override { checked.push_back(state); }
        void OnConnectionStateChanged(InternetConnectionState) override { ++changes; }
        void OnConnectionSpeedChanged(VXN::Utils::InternetConnectionSpeed) override {}
        std::vector<InternetConnectionState> checked;
        int changes = 0;
    } listener;
    VXN::Utils::CHostPinger pinger({{"127.0.0.2", 1}}, game.manager.get());
    pinger.AddListener(&listener);
    const auto ping = [&](const char* host, int port) {
        const size_t before = listener.checked.size();
        EXPECT_TRUE(pinger.PingNow(host, port));
        EXPECT_FALSE(pinger.PingNow(host, port)) << "one round at a time";
        EXPECT_TRUE(game.Until([&] {
            pinger.Update();
            return listener.checked.size() > before;
        }));
    };
    ping("", -1);
    EXPECT_EQ(listener.checked.back(), InternetConnectionState::Offline);
    EXPECT_EQ(pinger.GetConnectionSpeed(), VXN::Utils::InternetConnectionSpeed::None);
    ping("127.0.0.1", web.port);
    EXPECT_EQ(listener.checked.back(), InternetConnectionState::Online);
    EXPECT_EQ(pinger.GetLatestSummary().size(), 2u);
    EXPECT_EQ(listener.changes, 2);
}
