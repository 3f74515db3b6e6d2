#pragma once

#include <array>
#include <cstddef>
#include <vector>

// Pages of two boxes that hold numbered plates. One page is shown, and the last is kept empty for what comes back.
class Rolodex {
public:
    enum Side : size_t { Left, Right };
    using Pair = std::array<int, 2>; // 0 for an empty box
    struct Box {
        Side side;
        bool isShown;
    };

    explicit Rolodex(const std::vector<int>& plates = {});
    explicit Rolodex(std::vector<Pair> pairs, size_t currentPair) : pairs_(std::move(pairs)), currentPair_(currentPair) {}

    const Pair& shown() const { return pairs_[currentPair_]; }
    const std::vector<Pair>& getPairs() const { return pairs_; }
    bool isShownPairFull() const { return shown()[Left] && shown()[Right]; }

    // Towards the left the page before comes up. False where there is nothing more to see.
    bool turn(Side towards);
    // 0 from an empty box.
    int take(Side side);
    // Onto the shown page while it has room, else at the end.
    Box putBack(int plate, Side nearer);
    void checkRolodexEndEmptyPairs();

private:
    void shrinkRolodex();

    std::vector<Pair> pairs_;
    size_t currentPair_ = 0;
};
