/*
 * Answers signed requests over HTTP and over a websocket channel, serves content files, and mixes
 * planned faults into all three. Requests from both ways meet in reply, which checks the
 * signature, has the service carry out the batch and picks what goes wrong; its callers turn the
 * result into an HTTP response or a frame. Handlers run on the listener's threads, so the journal
 * has its own mutex and the count of resumes is atomic. The listener is replaced at each start and
 * after an outage, while players, packs, faults and journal live on.
 */
#include "tools/game-server/GameServer.h"

#include "tools/game-server/Wire.h"

#include <algorithm>

namespace gameserver {

namespace {

constexpr char Binary[] = "application/octet-stream";
constexpr size_t JournalLength = 2000;

// What travels instead of a good download. The entry keeps its name but for the one that tries to leave its folder.
std::string spoilt(const std::string& zip, const std::string& entry, Fault fault) {
    if (fault == Fault::PackChanged) return zipOf(entry, "Not what the list promised");
    if (fault == Fault::PackEscaping) return zipOf("../" + entry, "Should never be written");
    std::string damaged = zip;
    // Only the second half is zeroed, so the length stays as it was and a check of the size alone
    // notices nothing.
    std::fill(damaged.begin() + static_cast<std::ptrdiff_t>(zip.size() / 2), damaged.end(), '\0');
    return damaged;
}

} // namespace

// The members are built in the order of their declaration: the port is held first, so its number
// can go into the address, and packs and faults exist before the service that is given them. The
// address is therefore known before anything listens.
GameServer::GameServer(Options options)
    : options_(std::move(options)), port_(options_.port),
      address_((options_.secure ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(port())),
      service_(options_.players, options_.settings, packs_, faults_) {
    packs_.setHome(address_);
    service_.setContentAddress(address_ + "/packs");
    if (options_.secure) certificate_ = std::make_unique<Certificate>();
    if (!options_.packs.empty()) packs_.publishFolder(options_.packs);
}

// Stopping first makes a second call a restart. It fails when the service lacks some of its
// players or the port can't be bound.
bool GameServer::start() {
    stop();
    return service_.hasAllPlayers() && open();
}

void GameServer::stop() {
    // The outage thread goes first, as it may be about to open a new listener. Once it is joined,
    // nothing else replaces the one that is dropped below.
    if (outage_.joinable()) {
        outage_.request_stop();
        outage_.join();
    }
    listener_.reset();
}

// Builds a fresh listener with all its handlers; one that has been closed is not used again.
// Assigning it destroys the former one, which closes it if need be.
bool GameServer::open() {
    listener_ = std::make_unique<Listener>(certificate_ ? certificate_->context() : nullptr,
                                           [this](Connection& connection) { serveChannel(connection); });
    const auto route = [this](auto answer) {
        return [this, answer](const httplib::Request& request, httplib::Response& response) {
            (this->*answer)(request, response);
        };
    };
    // Handlers are tried in the order they are added, so the particular addresses have to come
    // before the ones that match everything.
    if (options_.control) listener_->Post("/control/.*", route(&GameServer::obey));
    // The ad network that stands in for a real one runs on this machine.
    listener_->Post("/video-reward", [this](const httplib::Request& request, httplib::Response& response) {
        if (!service_.rewardVideo(request.body)) response.status = 403;
    });
    listener_->Post(".*", route(&GameServer::answerRequest));
    listener_->Get(".*", route(&GameServer::answerDownload));

    if (!listener_->bind(port_)) return false;
    listener_->listen();
    return true;
}

void GameServer::inject(Fault fault, int times, Json detail) {
    // An outage concerns the whole server and starts at once, so it never enters the list of
    // planned faults.
    if (fault == Fault::Offline) return goOffline(std::chrono::milliseconds(number(detail, "milliseconds", 1000)));
    faults_.inject(fault, times, std::move(detail));
}

// Needs an open listener. The order may come from a handler, which can't wait for its own end, so
// connections are only refused here, and the thread does the closing that waits.
void GameServer::goOffline(std::chrono::milliseconds duration) {
    listener_->refuse();
    outage_ = std::jthread([this, duration](std::stop_token stopped) {
        listener_->close();
        std::mutex mutex;
        std::unique_lock lock(mutex);
        // Sleeps for the duration, or until stop asks it to end. The condition is always false, so
        // a chance wake-up doesn't shorten the outage.
        std::condition_variable_any().wait_for(lock, stopped, duration, [] { return false; });
        if (!stopped.stop_requested()) open();
    });
}

// The signature covers the body as it travels, so it is checked before anything is decoded. A
// wrong one gives 403, an unreadable body 400.
GameServer::Reply GameServer::reply(std::string_view body, std::string_view hash, int encoding, WebSocketPeer* peer) {
    if (hash != signature(options_.signingKey, body)) return {.status = 403};
    auto json = decode(body, encoding);
    if (!json) return {.status = 400};
    const Batch batch(std::move(*json));
    // These two are taken before the service sees the batch, so the players stay as they were and
    // the client can send it again.
    if (const auto detail = faults_.take(Fault::Unavailable, batch.commands)) return {.status = number(*detail, "status", 503)};
    if (faults_.take(Fault::ConnectionReset, batch.commands)) return {.fault = Fault::ConnectionReset};

    Service::Answer answer = service_.answer(batch, peer);
    record({batch.names, batch.data, member(answer.json, "data"), answer.player, answer.repeated});
    if (answer.json.is_null()) return {.status = 503};

    Reply reply;
    // The batch has been carried out by now. One fault of this list is taken at most, but a late
    // answer is asked for separately and can come on top of it.
    reply.fault = faults_.takeOneOf({Fault::NoAnswer, Fault::Silence, Fault::StalledAnswer, Fault::DrippingAnswer, Fault::WrongHash,
                                     Fault::MissingHash, Fault::BrokenJson, Fault::HugeAnswer}, batch.commands);
    if (const auto late = faults_.take(Fault::LateAnswer, batch.commands)) reply.delay = number(*late, "milliseconds", 600'000);
    if (reply.fault == Fault::HugeAnswer) answer.json["data"]["filler"] = std::string(1'100'000, 'x');
    reply.body = encode(answer.json, encoding);
    // No MessagePack value begins with the byte c1, and a lone brace is unfinished JSON. The hash
    // is made afterwards from this body, so it fits and only the parsing fails.
    if (reply.fault == Fault::BrokenJson) reply.body = compressed(encoding & MessagePack ? "\xc1" : "{", encoding);
    reply.hash = signature(options_.signingKey, reply.body);
    if (reply.fault == Fault::WrongHash) reply.hash = digest(reply.hash);
    if (reply.fault == Fault::MissingHash) reply.hash.clear();
    return reply;
}

void GameServer::answerRequest(const httplib::Request& request, httplib::Response& response) {
    const int encoding = std::atoi(request.get_header_value("CO").c_str());
    // Read before the request is carried out, so that a resume during the work already counts for
    // this answer.
    const int before = resumed_;
    const Reply reply = this->reply(request.body, request.get_header_value("CH"), encoding, nullptr);

    Connection& connection = Listener::current();
    if (reply.fault == Fault::ConnectionReset) return connection.reset();
    // Waits in steps of 10 milliseconds, so 600'000 takes up to 60'000 rounds. A resume or a
    // client that leaves ends it early, and a delay of 0 skips it.
    for (int waited = 0; waited < reply.delay && resumed_ == before && !connection.isGoneAfter(10); waited += 10) {}
    if (reply.fault == Fault::Silence) connection.isGoneAfter(-1);
    if (reply.fault == Fault::Silence || reply.fault == Fault::NoAnswer) return connection.hangUp();

    response.status = reply.status;
    if (!reply.hash.empty()) response.set_header("content-hash", reply.hash);
    const bool drips = reply.fault == Fault::DrippingAnswer;
    if (!drips && reply.fault != Fault::StalledAnswer) return response.set_content(reply.body, Binary);
    // Runs after this method has returned, so it holds a copy of the reply. Each call sends one
    // byte: a dripping answer then pauses 20 milliseconds, which makes fifty a second, while a
    // stalled one waits until the client is gone.
    response.set_content_provider(reply.body.size(), Binary, [=, &connection](size_t offset, size_t, httplib::DataSink& sink) {
        sink.write(reply.body.data() + offset, 1);
        return !connection.isGoneAfter(drips ? 20 : -1);
    });
}

void GameServer::answerDownload(const httplib::Request& request, httplib::Response& response) {
    // Devices ask for the front page to learn whether they are online.
    if (request.path == "/") return response.set_content("Online\n", "text/plain");

    // Recorded before any check, so downloads that end in 404 or 416 are in the journal too.
    record({request.path, {{"range", request.get_header_value("Range")}}, {}, request.get_header_value("Player")});
    ContentPacks::File file = packs_.find(request.path);
    // The fault is asked for last, so an address that has no file anyway doesn't use up its turn.
    if (!file || request.path.find("/gone/") != std::string::npos || faults_.take(Fault::PackMissing)) {
        response.status = 404;
        return;
    }
    if (const auto fault = faults_.takeOneOf({Fault::PackChanged, Fault::PackEscaping, Fault::PackDamaged})) {
        const std::string name = std::filesystem::path(request.path).stem();
        file = std::make_shared<const std::string>(spoilt(*file, name, *fault));
    }
    // Comes after the exchange above, since a spoilt file may have another size. Of 100 bytes, a
    // range from 99 is served and one from 100 is not.
    if (!request.ranges.empty() && request.ranges[0].first >= static_cast<ssize_t>(file->size())) {
        response.status = 416;
        return;
    }

    const auto fault = faults_.takeOneOf({Fault::PackCutShort, Fault::PackPaused});
    bool halfSent = false;
    // The library calls this again for what remains until all is sent, so halfSent has to outlive
    // a call. The count of resumes is taken now: only a later one lets the download go on.
    const auto send = [=, this, &connection = Listener::current(), before = resumed_.load()](
                          size_t offset, size_t length, httplib::DataSink& sink) mutable {
        if (!fault) return sink.write(file->data() + offset, length);
        // The first call sends half, rounded up: 501 of 1001 bytes. The next one breaks off, or
        // waits for a resume and sends the rest.
        if (!std::exchange(halfSent, true)) return sink.write(file->data() + offset, (length + 1) / 2);
        if (fault == Fault::PackCutShort) return false;
        while (resumed_ == before)
            if (connection.isGoneAfter(10)) return false;
        return sink.write(file->data() + offset, length);
    };
    response.set_content_provider(file->size(), Binary, send);
}

void GameServer::serveChannel(Connection& connection) {
    if (faults_.take(Fault::SilentUpgrade)) {
        connection.isGoneAfter(-1);
        return;
    }
    WebSocketPeer peer(
        [&connection](std::string_view bytes) {
            return connection.write(bytes.data(), bytes.size()) == static_cast<ssize_t>(bytes.size());
        },
        [this, &peer](const std::string& message) { answerMessage(message, peer); });

    char block[1 << 14];
    ssize_t size = 0;
    // Feeds the peer whatever arrives, in pieces that need not match its messages, until the
    // client ends or the peer wants no more.
    do size = connection.read(block, sizeof block);
    while (size > 0 && peer.read({block, static_cast<size_t>(size)}));
    // The service was given this peer's address with each request, and the peer ends with this
    // method.
    service_.forget(&peer);
}

// "req ", 16 digits that name the request, the body's signature, its encoding in digits, and the body.
void GameServer::answerMessage(std::string_view message, WebSocketPeer& peer) {
    // The fixed part is 4 + 16 + 40 = 60 characters. Anything shorter or of another kind is passed
    // over, and the channel stays open.
    if (message.size() < 60 || !message.starts_with("req ")) return;
    if (const auto detail = faults_.take(Fault::ChannelClosed)) return peer.close(number(*detail, "code", 1001));

    std::string id(message.substr(4, 16));
    const std::string_view hash = message.substr(20, 40);
    message.remove_prefix(60);
    int encoding = 0;
    // "17" gives 1 and then 17. The mask keeps the number below 256, so a long row of digits can't
    // overflow it.
    for (; !message.empty() && message[0] >= '0' && message[0] <= '9'; message.remove_prefix(1))
        encoding = (encoding * 10 + message[0] - '0') & 255;

    Reply reply = this->reply(message, hash, encoding, &peer);
    // The channel has no HTTP status, so a close code says it: 1001 for a server that is going
    // away, 1008 for a request it won't accept.
    if (reply.status != 200) return peer.close(reply.status == 503 ? 1001 : 1008);
    if (reply.fault == Fault::NoAnswer || reply.fault == Fault::Silence || reply.fault == Fault::StalledAnswer) return;

    if (faults_.take(Fault::UnknownReply)) id.assign(16, '0');
    // A missing hash becomes forty zeros, because the body has to begin at place 60 in the frame.
    reply.hash.resize(40, '0');
    std::string frame = "resp" + id + reply.hash + reply.body;
    if (faults_.take(Fault::ShortReply)) frame.resize(59);
    peer.send(frame);
}

void GameServer::record(Exchange exchange) {
    // Called without the lock, so a watcher may read the journal itself. Several threads can be in
    // it at once.
    if (options_.watcher) options_.watcher(exchange);
    std::lock_guard lock(journalMutex_);
    journal_.push_back(std::move(exchange));
    if (journal_.size() > JournalLength) journal_.pop_front();
    journalGrew_.notify_all();
}

std::deque<GameServer::Exchange> GameServer::journal() const {
    std::lock_guard lock(journalMutex_);
    return journal_;
}

bool GameServer::waitFor(const std::function<bool(const std::deque<Exchange>&)>& condition,
                         std::chrono::milliseconds atMost) const {
    std::unique_lock lock(journalMutex_);
    // Looks at the whole journal, so what came before the call counts as well. The condition runs
    // under the lock and must not ask for the journal again.
    return journalGrew_.wait_for(lock, atMost, [&] { return condition(journal_); });
}

// What "/control" understands, each with a JSON object as its body.
void GameServer::obey(const httplib::Request& request, httplib::Response& response) {
    // A body that can't be parsed counts as one without members instead of throwing, so orders
    // such as "clear" need none.
    const Json body = Json::parse(request.body, nullptr, false);
    const std::string order = request.path.substr(std::string_view("/control/").size());
    const auto fault = Faults::named(text(body, "fault"));

    // The whole body becomes the detail, so "command" or "milliseconds" stand beside "fault" and
    // "times". An unknown fault matches no branch and ends in 400.
    if (order == "inject" && fault) inject(*fault, number(body, "times", 1), body);
    else if (order == "clear") clearFaults();
    else if (order == "resume") resume();
    else if (order == "reload-packs" && !options_.packs.empty()) packs_.publishFolder(options_.packs);
    else if (order == "answer") service_.answerWith(text(body, "command"), member(body, "result"));
    else if (order == "add") service_.addToAnswers(text(body, "member"), member(body, "value"));
    else if (order == "offer") service_.changeOffer(body);
    else if (order == "point") service_.addPoint(text(body, "point"), text(body, "player"));
    else if (order == "push") service_.push(text(body, "id"), member(body, "event"));
    else response.status = 400;
}

} // namespace gameserver
