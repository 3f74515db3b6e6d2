#include "tools/game-server/Subscriptions.h"

#include "tools/game-server/Wire.h"

namespace gameserver {

void Subscriptions::add(const std::string& id, const std::string& channel, const std::string& player,
                        WebSocketPeer* peer) {
    std::lock_guard lock(mutex_);
    listeners_[id] = {channel, player, peer};
    if (channel == "impersonation-status") pushLocked(id, {{"type", "init"}, {"id", id}});
}

void Subscriptions::remove(const std::string& id) {
    std::lock_guard lock(mutex_);
    listeners_.erase(id);
}

void Subscriptions::forget(const WebSocketPeer* peer) {
    std::lock_guard lock(mutex_);
    std::erase_if(listeners_, [peer](const auto& entry) { return entry.second.peer == peer; });
}

void Subscriptions::push(const std::string& id, const Json& event) {
    std::lock_guard lock(mutex_);
    pushLocked(id, event);
}

void Subscriptions::pushLocked(const std::string& id, const Json& event) {
    const auto found = listeners_.find(id);
    if (found == listeners_.end() || id.size() > 255) return;
    found->second.peer->send("push" + std::string(1, static_cast<char>(id.size())) + id + encode(event, 0));
}

std::string Subscriptions::requestImpersonation(const std::string& asked, const std::string& responseChannel) {
    const std::string id = randomIdentifier();
    const std::string code = randomIdentifier().substr(0, 6);

    std::lock_guard lock(mutex_);
    requests_[id] = {asked, responseChannel, code};
    for (const auto& [listener, subscription] : listeners_)
        if (subscription.channel == "impersonation-request" && subscription.player == asked)
            pushLocked(listener, {{"requestId", id}, {"code", code}});
    return id;
}

bool Subscriptions::answerImpersonation(const std::string& player, const Json& answer) {
    std::lock_guard lock(mutex_);
    const auto found = requests_.find(text(answer, "requestId"));
    if (found == requests_.end()) return false;
    const Request request = found->second;
    if (request.asked != player || request.code != text(answer, "code")) return false;
    requests_.erase(found);

    const bool allowed = member(answer, "allowed") == true;
    Json event = {{"type", "reply"}, {"requestId", text(answer, "requestId")}, {"allowed", allowed}};
    if (allowed) event["token"] = randomIdentifier();
    pushLocked(request.responseChannel, event);
    return true;
}

} // namespace gameserver
