/*
 * Scores hands of twenty-one and picks new cards by chance. With no deck to draw from, the
 * generators look at the table and offer only what four suits of each rank leave over. A rank is
 * chosen first and a suit later, so the two steps each check the table anew.
 */
#include "Classes/MiniGames/Arcade/CardRules.h"

#include "engine/core/Random.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace cards {

namespace {

constexpr const char* ranks[] = {"2", "3", "4", "5", "6", "7", "8", "9", "10", "j", "q", "k", "a"};
constexpr const char* suits[] = {"club", "spade", "diamond", "heart"};

int lowValueOf(const Card& card) { return card.isAce() ? 1 : card.isFigure() ? 10 : engine::toInt(card.rank); }

// An empty list would ask for a number from 0 to -1, so both callers check for that first.
template <class T> const T& anyOf(const std::vector<T>& things) { return things[static_cast<size_t>(engine::randomInt(0, static_cast<int>(things.size()) - 1))]; }

} // namespace

Card Card::named(std::string_view name) {
    const size_t bar = name.find('_');
    return {std::string(name.substr(0, bar)), bar == name.npos ? "" : std::string(name.substr(bar + 1))};
}

int getNumCardsBack(const Hand& hand) { return static_cast<int>(std::ranges::count(hand, false, &Card::isFaceUp)); }

int getCardsOnHandPointsSum(const Hand& hand) {
    int sum = 0;
    bool hasAce = false;
    for (const Card& card : hand) {
        if (!card.isFaceUp()) continue;
        sum += lowValueOf(card);
        hasAce |= card.isAce();
    }
    // Aces were added as 1, and at most one can be raised to 11, since two would make 22. An ace,
    // an ace and a 9 give 11, then 21; with a further 5 the sum stays 16.
    return hasAce && sum + 10 <= best ? sum + 10 : sum;
}

int getFutureCardsOnHandPointsSum(const Hand& hand, const std::string& group) { return getCardsOnHandPointsSum(hand) + lowValueOf({group}); }

// A rank enters the pool once for each card of it still free: with three sevens out, a seven has
// one entry against four for an untouched rank. Cards lying face down count too.
std::string generateCardGroup(const Hand& table) {
    std::vector<std::string> pool;
    for (const char* rank : ranks)
        for (auto used = std::ranges::count(table, rank, &Card::rank); used < std::ssize(suits); ++used) pool.emplace_back(rank);
    return pool.empty() ? std::string() : anyOf(pool);
}

Card generateCardData(const std::string& group, const Hand& table) {
    Hand faces;
    for (const std::string& rank : Card{group}.isFigure() ? std::vector<std::string>{"j", "q", "k"} : std::vector{group})
        for (const char* suit : suits)
            if (const Card face{rank, suit}; !std::ranges::count(table, face)) faces.push_back(face);
    // A prepared deal may ask for a fifth of a rank.
    return faces.empty() ? Card{group, suits[0]} : anyOf(faces);
}

Outcome outcomeOf(int player, int dealer) {
    // Two hands over 21 draw even when they differ, as 22 and 25 do.
    if (player == dealer || std::min(player, dealer) > best) return Outcome::Draw;
    return dealer > best || (player <= best && dealer < player) ? Outcome::PlayerWins : Outcome::DealerWins;
}

} // namespace cards
