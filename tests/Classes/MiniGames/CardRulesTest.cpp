/*
 * Checks how card hands are added up, which cards may still be dealt beside those on the table,
 * and how two totals decide a round. Hands are written as card names with spaces between them, and
 * handOf turns them into cards. Dealing is random, so that test draws many times and compares the
 * sets of results instead of single draws.
 */
#include "Classes/MiniGames/Arcade/CardRules.h"
#include "engine/core/Text.h"

#include <gmock/gmock.h>

#include <set>

using namespace cards;

namespace {

Hand handOf(const char* names) {
    Hand hand;
    for (const std::string& name : engine::split(names, ' ')) hand.push_back(Card::named(name));
    return hand;
}

TEST(CardRules, acesCountOneWhereElevenWouldBeTooMuch) {
    const struct { const char* hand; int points; } cases[] = {
        {"a_club a_spade", 12}, {"a_heart k_club", 21}, {"a_heart 9_club 5_spade", 15}, {"a_heart k_club q_club", 21},
        {"a_heart a_club a_spade k_club k_heart", 23}, {"k_club 7", 10}, {"10_club 6_heart", 16},
    };
    // An ace drops from 11 to 1 where 11 would pass 21: two aces make 11 + 1 = 12, while three
    // aces with two kings are 23 even with every ace at 1.
    for (const auto& c : cases) EXPECT_EQ(getCardsOnHandPointsSum(handOf(c.hand)), c.points) << c.hand;
    EXPECT_EQ(getFutureCardsOnHandPointsSum(handOf("5_club"), "a"), 6);
}

TEST(CardRules, nothingIsDealtThatLiesOnTheTable) {
    const Hand table = handOf("7 7_club 7_heart 7_spade q_heart j");
    std::set<std::string> groups, figures;
    for (int draw = 0; draw < 1000; ++draw) {
        groups.insert(generateCardGroup(table));
        figures.insert(generateCardData("j", table).name());
    }
    EXPECT_THAT(groups, testing::AllOf(testing::SizeIs(12), testing::Not(testing::Contains("7"))));
    // The figures are three ranks in four suits, 12 cards, less the queen of hearts; the j without
    // a suit takes none of them away.
    EXPECT_THAT(figures, testing::AllOf(testing::SizeIs(11), testing::Not(testing::Contains("q_heart"))));
    EXPECT_EQ(generateCardData("7", table).name(), "7_diamond");
}

TEST(CardRules, theHigherHandWinsUnlessItIsOver) {
    using enum Outcome;
    const struct { int player, dealer; Outcome outcome; } cases[] = {
        {19, 19, Draw}, {22, 25, Draw}, {20, 19, PlayerWins}, {12, 22, PlayerWins}, {23, 12, DealerWins}, {17, 21, DealerWins},
    };
    for (const auto& c : cases) EXPECT_EQ(outcomeOf(c.player, c.dealer), c.outcome) << c.player << " against " << c.dealer;
}

} // namespace
