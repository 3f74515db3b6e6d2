/*
 * Keeps the planned faults in the order they were injected and hands them out, a turn at a time,
 * to the code that asks whether one is due. Both inject and take work on the same list under one
 * mutex, so orders and requests may come from different threads. The choice among several faults
 * is built on take, which does the locking and the counting.
 */
#include "tools/game-server/Faults.h"

#include <algorithm>

namespace gameserver {

std::optional<Fault> Faults::named(std::string_view name) {
    static const struct { std::string_view name; Fault fault; } names[] = {
        {"unavailable", Fault::Unavailable},
        {"refusal", Fault::Refusal},
        {"connection-reset", Fault::ConnectionReset},
        {"other-player", Fault::OtherPlayer},
        {"no-answer", Fault::NoAnswer},
        {"silence", Fault::Silence},
        {"stalled-answer", Fault::StalledAnswer},
        {"dripping-answer", Fault::DrippingAnswer},
        {"late-answer", Fault::LateAnswer},
        {"wrong-hash", Fault::WrongHash},
        {"missing-hash", Fault::MissingHash},
        {"broken-json", Fault::BrokenJson},
        {"huge-answer", Fault::HugeAnswer},
        {"no-session", Fault::NoSession},
        {"command-rejected", Fault::CommandRejected},
        {"command-error", Fault::CommandError},
        {"late-reward", Fault::LateReward},
        {"channel-closed", Fault::ChannelClosed},
        {"short-reply", Fault::ShortReply},
        {"unknown-reply", Fault::UnknownReply},
        {"silent-upgrade", Fault::SilentUpgrade},
        {"pack-missing", Fault::PackMissing},
        {"pack-cut-short", Fault::PackCutShort},
        {"pack-paused", Fault::PackPaused},
        {"pack-changed", Fault::PackChanged},
        {"pack-damaged", Fault::PackDamaged},
        {"pack-escaping", Fault::PackEscaping},
        {"first-address-gone", Fault::FirstAddressGone},
        {"offline", Fault::Offline},
    };
    for (const auto& entry : names)
        if (entry.name == name) return entry.fault;
    return std::nullopt;
}

// Plans for the same fault stay separate entries, so the earlier one is used up before the later
// one has its turn.
void Faults::inject(Fault fault, int times, Json detail) {
    std::lock_guard lock(mutex_);
    planned_.push_back({fault, times, std::move(detail)});
}

void Faults::clear() {
    std::lock_guard lock(mutex_);
    planned_.clear();
}

std::optional<Json> Faults::take(Fault fault, const std::vector<std::string>& commands) {
    std::lock_guard lock(mutex_);
    for (auto it = planned_.begin(); it != planned_.end(); ++it) {
        // A plan without a command concerns every request. One limited to a command is passed over
        // and keeps its turns until that command comes.
        const std::string command = text(it->detail, "command");
        const bool concerned = command.empty() || std::count(commands.begin(), commands.end(), command) > 0;
        if (it->fault != fault || !concerned) continue;

        // Copied first, because erasing the entry destroys its detail.
        Json detail = it->detail;
        // With 2 times, the first take leaves 1 and the second removes the plan. A negative count
        // moves away from zero and so stays.
        if (--it->times == 0) planned_.erase(it);
        return detail;
    }
    return std::nullopt;
}

// The order of the list decides, and only the fault that is returned loses a turn; the others wait
// for a later request.
std::optional<Fault> Faults::takeOneOf(std::initializer_list<Fault> faults, const std::vector<std::string>& commands) {
    for (const Fault fault : faults)
        if (take(fault, commands)) return fault;
    return std::nullopt;
}

} // namespace gameserver
