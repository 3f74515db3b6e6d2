#pragma once

#include "tools/game-server/Certificate.h"
#include "tools/game-server/ContentPacks.h"
#include "tools/game-server/Faults.h"
#include "tools/game-server/Listener.h"
#include "tools/game-server/Service.h"

#include <condition_variable>
#include <deque>

namespace gameserver {

// The game's server on this machine: keeps players, serves content files, offers the websocket channel at "/ws",
// and misbehaves on request. Only programs on this machine reach it.
class GameServer {
public:
    // What was asked for, in order: a request with its commands, or a download.
    struct Exchange {
        std::string name;                     // the commands with colons between them, or the address
        Json request;                         // the request's "data", or a download's "range"
        Json answer;
        std::string player;
        bool repeated = false;
    };

    struct Options {
        std::filesystem::path players;        // the folder of the players' files
        std::filesystem::path packs;          // a folder whose contents are offered as content files, if any
        std::string signingKey = "localserverkey";
        int port = 0;                         // 0 takes a free one, and keeps it through a restart
        bool secure = false;
        bool control = false;                 // faults can be injected at "/control" too
        Service::Settings settings;
        std::function<void(const Exchange&)> watcher; // hears of every exchange, on the thread that answers it
    };

    explicit GameServer(Options options);
    ~GameServer() { stop(); }

    bool start();
    void stop();

    int port() const { return port_.number(); }
    const std::string& address() const { return address_; }
    // What a client has to trust to speak to a secure server, as PEM text; empty for a plain one.
    std::string certificate() const { return certificate_ ? certificate_->pem() : ""; }

    void inject(Fault fault, int times = 1, Json detail = {});
    void clearFaults() { faults_.clear(); }
    Service& service() { return service_; }
    ContentPacks& packs() { return packs_; }
    // Lets paused downloads and late answers go on.
    void resume() { ++resumed_; }

    std::deque<Exchange> journal() const;
    // Waits until the journal satisfies the condition; false when it takes too long.
    bool waitFor(const std::function<bool(const std::deque<Exchange>&)>& condition,
                 std::chrono::milliseconds atMost = std::chrono::seconds(20)) const;

private:
    // An answer on its way out, and what goes wrong with it.
    struct Reply {
        int status = 200;
        std::string body, hash;
        std::optional<Fault> fault;
        int delay = 0; // milliseconds
    };

    Reply reply(std::string_view body, std::string_view hash, int encoding, WebSocketPeer* peer);
    bool open();
    void goOffline(std::chrono::milliseconds duration);
    void answerRequest(const httplib::Request& request, httplib::Response& response);
    void answerDownload(const httplib::Request& request, httplib::Response& response);
    void obey(const httplib::Request& request, httplib::Response& response);
    void serveChannel(Connection& connection);
    void answerMessage(std::string_view message, WebSocketPeer& peer);
    void record(Exchange exchange);

    Options options_;
    const KeptPort port_;
    const std::string address_;
    std::unique_ptr<Certificate> certificate_;
    Faults faults_;
    ContentPacks packs_;
    Service service_;
    std::unique_ptr<Listener> listener_;
    std::jthread outage_;
    std::atomic<int> resumed_ = 0; // how often they were told to go on

    mutable std::mutex journalMutex_;
    mutable std::condition_variable journalGrew_;
    std::deque<Exchange> journal_;
};

} // namespace gameserver
