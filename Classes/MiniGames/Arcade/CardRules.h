#pragma once

#include <string>
#include <string_view>
#include <vector>

// The rules of twenty-one. There is no deck: a card is dealt as a rank alone, and gets its face when it is turned.
namespace cards {

struct Card {
    std::string rank, suit = {}; // no suit while it lies face down

    // "7" or "7_heart"
    static Card named(std::string_view name);
    std::string name() const { return isFaceUp() ? rank + "_" + suit : rank; }
    bool isFaceUp() const { return !suit.empty(); }
    bool isAce() const { return rank == "a"; }
    bool isFigure() const { return rank == "j" || rank == "q" || rank == "k"; }
    bool isBlack() const { return suit == "spade" || suit == "club"; }
    bool operator==(const Card&) const = default;
};

using Hand = std::vector<Card>;

inline constexpr int best = 21, dealerStandsOn = 17;

int getNumCardsBack(const Hand& hand);
// Of the cards that lie face up. Aces count 11, and as many as must count 1.
int getCardsOnHandPointsSum(const Hand& hand);
// With one more card, which as an ace counts 1.
int getFutureCardsOnHandPointsSum(const Hand& hand, const std::string& group);

// The rank of a card that isn't on the table yet.
std::string generateCardGroup(const Hand& table);
// A face that isn't on the table yet. Any figure may become any other.
Card generateCardData(const std::string& group, const Hand& table);

enum class Outcome { Draw, PlayerWins, DealerWins };
Outcome outcomeOf(int player, int dealer);

} // namespace cards
