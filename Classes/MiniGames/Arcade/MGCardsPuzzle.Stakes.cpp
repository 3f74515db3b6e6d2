/*
 * Carries the stakes of a round into the pot and out again, shows the result and clears the table.
 * Each stage starts the next from a callback at the end of its animation: chips in, dealing,
 * result, chips out, clearing, and then a new round or the exit. A skip may come at any stage, so
 * chipsMoving_ and stakesInPot_ record where the chips are. While chips fly, the skip waits for
 * them to land.
 */
#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/text/Label.h"

using namespace cards;
using namespace engine;

namespace {

constexpr float betweenChips = 0.2f, offTheTable = 650;

// The track of a side's flash.
std::string verdictOn(int points, Outcome outcome, Outcome won) {
    if (outcome == Outcome::Draw) return "draw";
    // Here "ace" stands for a win with exactly 21, whatever the cards.
    return outcome != won ? "loss" : points == best ? "ace" : "win";
}

Color3 colourOf(const std::string& verdict) {
    return verdict == "draw" ? Color3{244, 200, 95} : verdict == "win" || verdict == "ace" ? Color3{24, 208, 84} : Color3{222, 94, 98};
}

} // namespace

// --- Into the pot

void MGCardsPuzzle::placeChips() {
    const float wait = delayBeforePlaceChips_ + (currentRound_ == 1 ? delayFirstRoundStart_ : 0);
    chipsMoving_ = true;
    placeStake(dealer_, wait, [this] { playAlone("TWO_CHIPS_SLIDE"); }, [] {});
    // The player's stake leaves 0.2 later and so lands last, which is why its landing ends the
    // stage.
    placeStake(player_, wait + betweenChips, [] {}, [this] { onChipsPlaced(); });
}

void MGCardsPuzzle::placeStake(sGameData& side, float wait, Sequel onLeaving, Sequel onLanding) {
    Node* top = side.chipPlace(side.chipsCount - 1);
    if (!side.stake || !top) return;
    // The count drops at once, though the chip on the pile stays visible until the wait is over.
    --side.chipsCount;
    // The stake's resting place is the pot. It is remembered, the stake is moved onto the pile,
    // and the flight brings it back.
    const Vec2 pot = side.stake->getPosition();
    side.stake->setPosition(top->getPosition());
    top->runAction(sequence(delay(wait), engine::hide()));
    side.stake->runAction(sequence(delay(wait), call(std::move(onLeaving)), engine::show(), moveTo(flightTime_, pot), call(std::move(onLanding))));
}

void MGCardsPuzzle::onChipsPlaced() {
    chipsMoving_ = false;
    stakesInPot_ = true;
    // Takes up a skip that was requested while the chips were in the air.
    if (isMGSkipping()) return skipMG();
    enter(GS_DEALING);
    distributeCards();
}

// --- The result

void MGCardsPuzzle::countsFlash() {
    const Outcome outcome = outcomeOf(player_.points, dealer_.points);
    const std::string players = verdictOn(player_.points, outcome, Outcome::PlayerWins);
    // Only a lost round shows the dealer as bust; if both sides are over 21 it is a draw.
    const std::string dealers = outcome == Outcome::PlayerWins && dealer_.points > best ? "bust" : verdictOn(dealer_.points, outcome, Outcome::DealerWins);
    if (outcome == Outcome::PlayerWins) reportMetric(eMetricType::MG_BLACKJACK_WIN, {{"blackjack_id", players == "ace" ? 1 : 2}});
    else reportMetric(outcome == Outcome::Draw ? eMetricType::MG_BLACKJACK_DRAW : eMetricType::MG_BLACKJACK_LOSE);

    // Going over was shown and heard when it happened.
    const bool isBust = player_.points > best;
    if (!isBust) playSound(firstOf({{players == "draw", "RESULT_DRAW"}, {players == "ace", "RESULT_21"}, {players == "win", "RESULT_WIN"}, {true, "RESULT_LOOSE"}}));
    pendingTracks_ = 2;
    const auto onFlashed = [this] {
        // Both sides' tracks must end, in either order, before the round is settled.
        if (--pendingTracks_ > 0) return;
        hide("admiral_count_flash", "radoz_count_flash");
        roundCompletion();
    };
    flash(dealer_, dealers).then(onFlashed);
    // After a bust that lost, the player's label keeps the text and colour it already has.
    flash(player_, players, !isBust || players != "loss").then(onFlashed);
}

Playing MGCardsPuzzle::flash(const sGameData& side, Name track, bool anew) {
    auto* label = side.pointsLabel ? nodeOf<Label>(side.nodes + "count_flash") : nullptr;
    if (label && anew) {
        label->setString(side.pointsLabel->getString());
        label->setOpacity(0);
        label->setVisible(true);
        label->setColor(colourOf(track));
    }
    return act(label, track);
}

// --- Out of the pot

void MGCardsPuzzle::roundCompletion() {
    // A skip that came during the flash has already handed out the stakes, and doing it again
    // would add chips.
    if (isMGSkipping()) return;
    const Outcome outcome = outcomeOf(player_.points, dealer_.points);
    // The winner gets both stakes. In a draw the first argument is the player and the second the
    // dealer, so each side gets its own back.
    handOutStakes(outcome == Outcome::DealerWins ? dealer_ : player_, outcome == Outcome::PlayerWins ? player_ : dealer_);
    // The counts already include the stakes on their way. A player who bet the last chip is at 0
    // after a loss and at 1 after a draw.
    if (dealer_.chipsCount == 0 || player_.chipsCount == 0) setMGCompleteProperties();
    bustStreak_ = player_.points > best ? bustStreak_ + 1 : 0;
    for (sGameData* side : {&dealer_, &player_}) setPointsLabelVal(*side, 0);
    ++currentRound_;
}

void MGCardsPuzzle::handOutStakes(sGameData& getsPlayers, sGameData& getsDealers) {
    const float wait = isMGSkipping() ? 0 : delayBeforeTakeChips_;
    // Cleared before the flight starts, so that a skip can't hand out the same stakes twice.
    stakesInPot_ = false;
    chipsMoving_ = true;
    takeChips(player_.stake, getsPlayers, wait, [] {});
    takeChips(dealer_.stake, getsDealers, wait + betweenChips, [this] { onChipsTaken(); });
}

void MGCardsPuzzle::takeChips(Node* stake, sGameData& side, float wait, Sequel onLanding) {
    // The count is also the index of the next free place. If a side with 5 chips gets both stakes,
    // they go to places 5 and 6, because the count rises before the second call.
    Node* pile = side.chipPlace(side.chipsCount);
    if (!stake || !pile) return;
    ++side.chipsCount;
    // The position given to place is read now, while the stake still lies in the pot. After the
    // flight the hidden stake returns there, where placeStake expects it in the next round.
    stake->runAction(sequence(delay(wait), call([this] { playAlone("TWO_CHIPS_SLIDE"); }), moveTo(flightTime_, pile->getPosition()), engine::hide(),
                              call([pile] { pile->setVisible(true); }), place(stake->getPosition()), call(std::move(onLanding))));
}

void MGCardsPuzzle::onChipsTaken() {
    chipsMoving_ = false;
    if (isMGSkipping()) {
        runAfter(betweenChips, [this] { playAlone("TWO_CHIPS_SLIDE"); });
        return skipMG();
    }
    enter(GS_CLEARING);
    clearCardBox();
}

void MGCardsPuzzle::setMGCompleteProperties() {
    // The end of a game comes here from roundCompletion and again from onCardBoxCleared, so the
    // achievement depends on the game not being complete yet.
    if (!isMGComplete() && !isMGSkipping()) achieve("ACH_HIGH_STAKES");
    MGCompleteFinishCondition();
}

// --- Clearing the table

void MGCardsPuzzle::clearCardBox() {
    playCardSlidingSound();
    if (Node* hand = player_.cardsContainer) hand->runAction(sequence(moveBy(0.25, {0, -offTheTable}), moveBy(0.05, {0, offTheTable})));
    // The dealer's hand sets the pace: the cards are removed at 0.25, when it is off the table,
    // and the next step comes at 0.5, when its empty container is back.
    if (Node* hand = dealer_.cardsContainer)
        hand->runAction(sequence(moveBy(0.25, {0, offTheTable}), call([this] { resetRound(); }), moveBy(0.25, {0, -offTheTable}), call([this] { onCardBoxCleared(); })));
}

void MGCardsPuzzle::resetRound() {
    for (sGameData* side : {&dealer_, &player_}) {
        // The list is emptied before the nodes go, so it holds no pointers to removed cards.
        for (Node* card : std::exchange(side->cardNodes, {})) card->removeFromParent();
        side->cards.clear();
        side->landed = 0;
    }
    enter(GS_ROUND_START);
}

void MGCardsPuzzle::onCardBoxCleared() {
    // skipMG arranges the exit itself.
    if (isMGSkipping()) return;
    if (dealer_.chipsCount > 0 && player_.chipsCount > 0) return placeChips();
    setMGCompleteProperties();
    leaveMG();
}

// --- Skipping: all chips go to the player

void MGCardsPuzzle::runMGSkipBehavior() {
    lockTouches();
    // Otherwise onChipsPlaced or onChipsTaken calls skipMG when the chips have landed.
    if (!chipsMoving_) skipMG();
}

void MGCardsPuzzle::skipMG() {
    // Handing out the stakes below leads back here through onChipsTaken, and that second call must
    // do nothing.
    if (std::exchange(skipStarted_, true)) return;
    float wait = stakesInPot_ ? 0.5f : 0;
    if (stakesInPot_) handOutStakes(player_, player_);
    while (dealer_.chipsCount > 0) {
        // The dealer's count falls before the check, so the loop ends even if a node is missing.
        Node *from = dealer_.chipPlace(--dealer_.chipsCount), *chip = player_.chipPlace(player_.chipsCount);
        if (!from || !chip) continue;
        ++player_.chipsCount;
        const auto toLayer = [](int z) { return callWithNode([z](Node& node) { node.setLocalZ(z); }); };
        // The target and the final layer are read here, before the chip is put in the dealer's
        // place below. Without stakes in the pot, three chips leave at 0.2, 0.4 and 0.6, and the
        // exit follows at 1.1.
        chip->runAction(sequence(delay(wait += betweenChips), toLayer(from->getLocalZ() + 50), moveTo(flightTime_, chip->getPosition()), toLayer(chip->getLocalZ())));
        from->setVisible(false);
        chip->setPosition(from->getPosition());
        chip->setLocalZ(from->getLocalZ());
        chip->setVisible(true);
    }
    runAfter(wait + 0.5f, leaving());
}
