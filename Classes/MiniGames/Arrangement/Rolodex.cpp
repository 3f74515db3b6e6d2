#include "Classes/MiniGames/Arrangement/Rolodex.h"

#include <utility>

namespace {

constexpr Rolodex::Pair emptyPair{};

} // namespace

Rolodex::Rolodex(const std::vector<int>& plates) : pairs_((plates.size() + 1) / 2 + 1) {
    for (size_t i = 0; i < plates.size(); ++i) pairs_[i / 2][i % 2] = plates[i];
}

bool Rolodex::turn(Side towards) {
    if (pairs_.size() <= 2 && currentPair_ == 0 && !isShownPairFull()) return false;
    shrinkRolodex();
    const size_t count = pairs_.size();
    if (towards == Right) currentPair_ = currentPair_ + 1 < count ? currentPair_ + 1 : 0;
    else currentPair_ = currentPair_ == 0 ? count - 1 : currentPair_ > count ? 0 : currentPair_ - 1;
    return true;
}

// One pass, which doesn't look at a pair that has just moved up; the next turn sees to that.
void Rolodex::shrinkRolodex() {
    int* hole = nullptr;
    for (size_t i = 0; i + 1 < pairs_.size(); ++i) {
        auto& [left, right] = pairs_[i];
        if (left && right) continue;
        if ((left || right) && !hole) {
            hole = left ? &right : &left;
            continue;
        }
        if (left || right) *std::exchange(hole, nullptr) = left + right;
        pairs_.erase(pairs_.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

int Rolodex::take(Side side) { return std::exchange(pairs_[currentPair_][side], 0); }

Rolodex::Box Rolodex::putBack(int plate, Side nearer) {
    if (!isShownPairFull()) {
        const Side side = shown()[Left] ? Right : shown()[Right] ? Left : nearer;
        pairs_[currentPair_][side] = plate;
        return {side, true};
    }
    Side side = pairs_.back()[Right] ? Left : Right;
    if (pairs_.back()[side]) pairs_.emplace_back();
    pairs_.back()[side] = plate;
    return {side, false};
}

void Rolodex::checkRolodexEndEmptyPairs() {
    if (pairs_.back() != emptyPair) pairs_.emplace_back();
    else if (shown() == emptyPair && pairs_.size() == currentPair_ + 2) pairs_.pop_back();
}
