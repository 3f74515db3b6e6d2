/*
 * Plays a round of twenty-one as a chain of phases: gameState_ names the current one, enter() sets
 * and saves it, and resume() picks it up again after loading. Cards drive the round forward.
 * takeCard() sends one flying, addCardToCardBox() settles it, flipCard() turns it, and when the
 * points label has finished counting, onCardFlipped() chooses the next step. The hand, its nodes
 * and the landed count of a side must stay in step, since a card is found by the same index in
 * both lists.
 */
#include "Classes/MiniGames/Arcade/MGCardsPuzzle.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "corvel/game/BCommonHelper.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/text/Label.h"

#include <algorithm>

using namespace cards;
using namespace engine;

namespace {

// The chips start out split evenly, four a side. The redraw limit keeps the search in
// nextGroupFor() from running on when no draw can satisfy it.
constexpr int chipsInAll = 8, mostRedraws = 100;
constexpr float buttonFade = 0.25f;

} // namespace

Node* MGCardsPuzzle::sGameData::chipPlace(int index) const { return index >= 0 && index < std::ssize(chips) ? chips[static_cast<size_t>(index)] : nullptr; }

// Each hand size has its own layout in the view: the second card of a hand of three sits at
// "c_2_1". A growing hand therefore moves its earlier cards as well.
Node* MGCardsPuzzle::sGameData::cardPlace(size_t handSize, size_t index) const {
    return cardsContainer ? cardsContainer->getChildByName("c_" + std::to_string(handSize - 1) + "_" + std::to_string(index)) : nullptr;
}

// --- Opening

MGCardsPuzzle::MGCardsPuzzle() {
    // A turned card ends in a count of its points, and this hands the end of that count to the
    // rules. The callback keeps the address of the side, a member of this object.
    for (sGameData* side : {&dealer_, &player_}) side->onPointsShown = [this, side] { onCardFlipped(*side); };
}

void MGCardsPuzzle::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    // The catchers stay locked through loading; resume() opens them only for a player's turn that
    // has no card left to settle.
    setTouchLock(true);
    resizeButtons();
    // The order matters from here on: loadGameState() checks the saved set number against the sets
    // read here, and fills the containers and chip lists that initSide() finds.
    initMGParams();
    initSide(dealer_, "chips_1");
    initSide(player_, "chips_2");
    loadGameState();
    resume();
}

void MGCardsPuzzle::initMGParams() {
    // The lists alternate between player and dealer. Five lists make three sets, the last with no
    // dealer cards, in which case nextGroupFor() draws the dealer's cards at random.
    const std::vector<Setting> lists = setting("win").entries();
    for (size_t i = 0; i < lists.size(); i += 2) {
        sCardSet& set = cardSets_.emplace_back();
        lists[i].into(set.playerCards);
        if (i + 1 < lists.size()) lists[i + 1].into(set.dealerCards);
    }
    setting("delay_first_round_start").into(delayFirstRoundStart_);
    setting("delay_after_distribution").into(delayAfterDistribution_);
    setting("delay_after_player_stand").into(delayAfterPlayerStand_);
    setting("delay_before_place_chips").into(delayBeforePlaceChips_);
    setting("delay_after_place_chips").into(delayAfterPlaceChips_);
    setting("delay_before_take_chips").into(delayBeforeTakeChips_);
    setting("delay_distrib_next_card").into(delayDistribNextCard_);
    setting("delay_takes_next_card").into(delayTakesNextCard_);
    setting("time_between_flips").into(timeBetweenFlips_);
    setting("time_move_cards").into(timeMoveCards_);
    setting("time_flip_card").into(timeFlipCard_);
    setting("flight_time").into(flightTime_);
    setting("pre_last_chip_chance").into(preLastChipChance_);
    setting("additional_win_chance").into(additionalWinChance_);
    setting("last_chip_chance").into(lastChipChance_);
    setting("deal_count_limit").into(dealCountLimit_);
    setting("additional_deal_count_limit").into(additionalDealCountLimit_);
    setting("cards_on_hand_max_amount").into(cardsOnHandMaxAmount_);
    setting("flash_points").into(flashPoints_);
}

// Both grow outwards until the longer word of the language fits.
void MGCardsPuzzle::resizeButtons() {
    const Node *hitLabel = nodeOf("hit/label"), *standLabel = nodeOf("stand/label");
    if (!hitLabel || !standLabel) return;
    // The height of the label serves as padding. Labels 120 and 150 wide and 40 high want 150 + 60
    // = 210; a button of 180 then gains 30.
    const float wanted = std::max(hitLabel->getContentSize().width, standLabel->getContentSize().width) + 1.5f * hitLabel->getContentSize().height;
    // A button that is already wide enough keeps its size, as extra can't fall below zero.
    const float extra = std::max(wanted - nodeOf("hit")->getContentSize().width, 0.0f);
    const auto widened = [extra](const Node* node) { return node ? Size(node->getContentSize().width + extra, node->getContentSize().height) : Size(); };
    // Both sizes are taken before the loop changes any node, so the two buttons end up equally
    // wide, and so do the two catchers.
    const Size buttonSize = widened(nodeOf("hit")), catcherSize = widened(nodeOf("cr_hit"));

    for (const auto& [name, way] : {std::pair<std::string, float>{"hit", -1}, {"stand", 1}}) {
        Node* button = nodeOf(name);
        button->setContentSize(buttonSize);
        // Moving by half the gain, hit to the left and stand to the right, keeps the inner edges
        // where they were if the anchors are centred.
        button->setPositionX(button->getPositionX() + way * extra / 2);
        button->getChildByName("label")->setPositionX(buttonSize.width / 2);
        if (!nodeOf("cr_hit") || !nodeOf("cr_stand")) continue;
        auto* catcher = nodeOf<QVCatcherNode>("cr_" + name);
        catcher->setContentSize(catcherSize);
        catcher->setDrawType(DNT_NONE);
        catcher->setDrawType(DNT_RECT);
        catcher->setPositionX(button->getPositionX());
    }
}

void MGCardsPuzzle::initSide(sGameData& side, Name stake) {
    side.pointsLabel = dynamic_cast<Label*>(shown(side.nodes + "count"));
    side.cardsContainer = shown(side.nodes + "cards");
    side.stake = nodeOf(stake);
    // A chip that the view lacks is stored as null, so that index 0 still means chips_1.
    for (int number = 1; number <= chipsInAll; ++number) side.chips.push_back(nodeOf(side.nodes + "chips_" + std::to_string(number)));
}

void MGCardsPuzzle::resume() {
    // The steps called here can be entered halfway: distributeCards() deals just the missing
    // cards, and openCards() turns just those still hidden.
    switch (gameState_) {
    case GS_ROUND_START: return onCardBoxCleared();
    case GS_DEALING: return distributeCards();
    case GS_OPENING: return openCards();
    case GS_PLAYER_TURN:
        show("hit", "stand");
        // A card that was taken but not yet counted keeps the catchers locked;
        // onAnimateSceneAppearanceEnded() settles it once the scene is in view.
        return setTouchLock(unhandledCardTake);
    case GS_DEALER_TURN: return onCardFlipped(dealer_);
    // A dealer's card that is still face down means the closing turn was cut short, so the end of
    // the player's turn is run again.
    case GS_ROUND_RESULT: return getNumCardsBack(dealer_.cards) > 0 ? endPlayersTurn(GS_ROUND_RESULT) : roundCompletion();
    case GS_CLEARING: return clearCardBox();
    }
}

void MGCardsPuzzle::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    // Judges the restored hand as if its last card had just been counted: below 21 the catchers
    // open, otherwise the turn ends.
    if (isMGSetUp() && gameState_ == GS_PLAYER_TURN && unhandledCardTake) onCardFlipped(player_);
}

// --- Saving

void MGCardsPuzzle::loadGameState() {
    cardSetNum_ = static_cast<size_t>(savedCardSetNum.get());
    // A prepared deal goes on only if its saved number still fits the sets in the settings;
    // otherwise a new number is drawn.
    cardSetInUse_ = savedCardSetUse && cardSetNum_ < cardSets_.size();
    if (!cardSetInUse_) drawCardSetNum();
    currentRound_ = savedRound;
    gameState_ = savedState;
    // Outside these two phases each side has a stake on the table, and the points below follow the
    // same rule: without stakes the label shows 0.
    stakesInPot_ = gameState_ != GS_ROUND_START && gameState_ != GS_CLEARING;
    for (sGameData* side : {&dealer_, &player_}) {
        setShown(side->stake, stakesInPot_);
        // The key is a temporary string that lives to the end of this statement, so the value is
        // read out at once.
        side->chipsCount = Saved<int>{(side->keys + "CHIPS_COUNT").c_str(), chipsInAll / 2};
        // The limit guards against a saved count higher than the number of chips in the view.
        for (int chip = 0; chip < std::min(side->chipsCount, chipsInAll); ++chip) show(side->chipPlace(chip));
        putCards(*side);
        // Not the saved points: a card that was turning isn't in them yet.
        setPointsLabelVal(*side, stakesInPot_ ? getCardsOnHandPointsSum(side->cards) : 0);
    }
}

void MGCardsPuzzle::putCards(sGameData& side) {
    // Rebuilds the hand without animation. A name that yields no node is left out of the cards,
    // the nodes and the landed count alike, which keeps their indexes matched.
    const BValue saved = loadValue(side.keys + "CARDS");
    for (const std::string& name : Setting(saved).valueOr(std::vector<std::string>())) {
        Node* node = createCard(side.cardsContainer, Card::named(name));
        if (!node) continue;
        side.cards.push_back(Card::named(name));
        side.cardNodes.push_back(node);
        node->setLocalZ(static_cast<int>(++side.landed));
        node->setVisible(true);
    }
    // Places are set in a second pass because the layout depends on the final size of the hand.
    for (size_t i = 0; i < side.landed; ++i)
        if (const Node* place = side.cardPlace(side.landed, i)) side.cardNodes[i]->setPosition(place->getPosition());
}

void MGCardsPuzzle::saveGameState() const {
    savedCardSetNum.set(static_cast<int>(cardSetNum_));
    savedCardSetUse.set(cardSetInUse_);
    savedRound.set(currentRound_);
    savedState.set(gameState_);
    for (const sGameData* side : {&dealer_, &player_}) {
        BValue::Vector names;
        // Cards in the air are left out. During the deal they are dealt again after loading; in
        // the player's turn the player simply gets to choose again.
        for (size_t i = 0; i < side->landed; ++i) names.emplace_back(side->cards[i].name());
        Saved<int>{(side->keys + "CHIPS_COUNT").c_str()}.set(side->chipsCount);
        saveValue(side->keys + "CARDS", names);
        Saved<int>{(side->keys + "POINTS").c_str()}.set(side->points);
    }
}

void MGCardsPuzzle::enter(eCardsGameState state) {
    // The state is set before saving, so that a reload returns to the phase just entered.
    gameState_ = state;
    saveGameState();
}

// --- Dealing

void MGCardsPuzzle::distributeCards() {
    // A deal resumed with a player's card on the table keeps the choice of set it was saved with.
    if (player_.cards.empty()) chooseCardSet();
    int dealt = 0;
    // Deals player, dealer, player, dealer, skipping cards already held. With one card each after
    // loading and the default delays, the missing two leave after 0.5 and 0.75 seconds.
    for (size_t card = 0; card < 2; ++card)
        for (sGameData* side : {&player_, &dealer_})
            if (side->cards.size() <= card) runAfter(delayAfterPlaceChips_ + delayDistribNextCard_ * static_cast<float>(dealt++), [this, side] { takeCard(*side); });
    // With nothing left to deal no card will land to report the end, so the next phase is started
    // directly.
    if (dealt == 0) onCardsDealt();
    else playAlone("CARDS_DEAL");
}

void MGCardsPuzzle::takeCard(sGameData& side) {
    // Set before the card moves and cleared in onCardFlipped(), so a game closed in between knows
    // on loading that a card is unsettled.
    if (&side == &player_) unhandledCardTake.set();
    // In the dealer's turn a face-down card is turned before another is drawn. That serves both a
    // card that has just landed and a turn resumed with the first hidden card still down.
    if (gameState_ == GS_DEALER_TURN && getNumCardsBack(side.cards) == 1) return flipCard(side);

    const Card card{nextGroupFor(side)};
    const size_t held = side.cards.size();
    // The place is looked up in the layout of the larger hand: with two cards held, it is index 2
    // of a hand of three.
    Node *deck = nodeOf("cr_deck"), *place = side.cardPlace(held + 1, held);
    Node* node = deck && place && !card.rank.empty() ? createCard(deck->getParent(), card) : nullptr;
    // Leaving before the hand is touched keeps the cards and their nodes equal in number.
    if (!node) return;
    side.cards.push_back(card);
    side.cardNodes.push_back(node);
    // Only landed cards slide over to the new layout. One still in flight finds its place when it
    // lands.
    for (size_t i = 0; i < side.landed; ++i)
        if (const Node* moved = side.cardPlace(held + 1, i)) side.cardNodes[i]->runAction(moveTo(timeMoveCards_, moved->getPosition()));

    node->setPosition(deck->getPosition());
    // Above the cards on the table while flying; landing gives it its order within the hand.
    node->setLocalZ(100);
    node->setVisible(true);
    // The phase is noted now, as the sound may start after a delay. The deal itself has one sound
    // for all its cards.
    const auto slideSound = [this, isDrawn = gameState_ != GS_DEALING] {
        if (isDrawn) playCardSlidingSound();
    };
    // The card flies as a child of the deck's parent, so the target is converted into that space;
    // it joins the hand's container on landing.
    node->runAction(sequence(delay(gameState_ == GS_DEALER_TURN ? delayTakesNextCard_ : 0), call(slideSound),
                             moveTo(flightTime_, convertPoint(place->getPosition(), *side.cardsContainer, *deck->getParent())),
                             call([this, &side] { addCardToCardBox(side); })));
}

void MGCardsPuzzle::addCardToCardBox(sGameData& side) {
    // The landed count doubles as the index of the arriving card. This holds because the cards of
    // a side land in the order they were taken.
    Node* node = side.cardNodes[side.landed];
    show(node->getChildByName("shadow"));
    BCommonHelper::changeParentNode(node, side.cardsContainer);
    // The hand's next card may be in the air already.
    if (const Node* place = side.cardPlace(side.cards.size(), side.landed)) node->setPosition(place->getPosition());
    node->setLocalZ(static_cast<int>(++side.landed));

    // The dealer receives the last card of the deal, so his second landing means that all four are
    // down. In either turn the new card is turned next; a landing in the middle of the deal is
    // just saved.
    if (gameState_ == GS_DEALING && dealer_.landed == 2) onCardsDealt();
    else if (gameState_ == GS_DEALER_TURN) takeCard(dealer_);
    else if (gameState_ == GS_PLAYER_TURN) flipCard(player_);
    else saveGameState();
}

void MGCardsPuzzle::onCardsDealt() {
    enter(GS_OPENING);
    if (!isMGSkipping()) openCards();
}

// --- What is drawn

Hand MGCardsPuzzle::table() const {
    // Hidden cards are included, so a new draw and the choice of a face both take the whole table
    // into account.
    Hand all = dealer_.cards;
    all.insert(all.end(), player_.cards.begin(), player_.cards.end());
    return all;
}

std::string MGCardsPuzzle::nextGroupFor(const sGameData& side) const {
    const size_t held = side.cards.size();
    if (cardSetInUse_) {
        // The number of cards held is the index of the next one. Once the prepared list runs out,
        // the hand goes on with random draws.
        const std::vector<std::string>& prepared = &side == &dealer_ ? cardSets_[cardSetNum_].dealerCards : cardSets_[cardSetNum_].playerCards;
        if (held < prepared.size()) return prepared[held];
    }
    // The card that fills the hand must bring it to flashPoints_. With a maximum of 5, 4 cards
    // held and flashPoints_ at 21, a draw making 18 is thrown back and one making 21 stays.
    const int least = static_cast<int>(held) + 1 == cardsOnHandMaxAmount_ ? flashPoints_ : 0;
    std::string group = generateCardGroup(table());
    // After the last permitted redraw the group is kept, whatever its sum.
    for (int redraws = 0; redraws < mostRedraws && getFutureCardsOnHandPointsSum(side.cards, group) < least; ++redraws) group = generateCardGroup(table());
    return group;
}

void MGCardsPuzzle::chooseCardSet() {
    // The first condition that holds decides. With the default settings, round 13 with one chip
    // left gives 90 and not 70, round 10 gives 70, and no chips left gives 100.
    const int chance = player_.chipsCount == 0                                        ? lastChipChance_
                     : currentRound_ >= additionalDealCountLimit_                     ? additionalWinChance_
                     : currentRound_ >= dealCountLimit_ || player_.chipsCount == 1    ? preLastChipChance_
                                                                                      : 0;
    // A chance of 0 can't succeed and one of 100 can't fail. The size check also covers an empty
    // list.
    if (cardSetNum_ < cardSets_.size() && randomInt(1, 100) <= chance) cardSetInUse_ = true;
}

void MGCardsPuzzle::consumeCardSet() {
    // Clearing the mark while reading it makes a second call in the same round do nothing.
    if (!std::exchange(cardSetInUse_, false)) return;
    cardSets_.erase(cardSets_.begin() + static_cast<std::ptrdiff_t>(cardSetNum_));
    // Erasing has shifted the later sets, and the old number may now lie past the end.
    drawCardSetNum();
}

void MGCardsPuzzle::drawCardSetNum() {
    // With no sets left the number stays as it is; the size checks where it is used then turn it
    // down.
    if (!cardSets_.empty()) cardSetNum_ = static_cast<size_t>(randomInt(0, static_cast<int>(cardSets_.size()) - 1));
}

// --- Turning cards

// All but one of the dealer's.
void MGCardsPuzzle::openCards() {
    // After a full deal this makes two of the player's and one of the dealer's, three turns in
    // all, the player's first. The lower limit stops a dealer with nothing hidden from taking one
    // off the player's count.
    const int players = getNumCardsBack(player_.cards), all = players + std::max(getNumCardsBack(dealer_.cards) - 1, 0);
    // Happens when the game was closed after the last turn was saved: no count is coming that
    // would lead on.
    if (all == 0) return onCardsOpened();
    // The spacing covers a whole turn plus a pause. By default the turns start after 0.5, 1.25 and
    // 2 seconds.
    for (int turn = 0; turn < all; ++turn)
        runAfter(delayAfterDistribution_ + (timeBetweenFlips_ + timeFlipCard_) * static_cast<float>(turn),
                 [this, side = turn < players ? &player_ : &dealer_] { flipCard(*side); });
}

void MGCardsPuzzle::flipCard(sGameData& side) {
    // Takes the first hidden card, so repeated calls work through the hand in order.
    const auto hidden = std::ranges::find(side.cards, false, &Card::isFaceUp);
    if (hidden == side.cards.end()) return;
    // Until now the card had only its rank group; its face is settled as it turns.
    const Card face = generateCardData(hidden->rank, table());
    Node* front = createCard(side.cardsContainer, face);
    if (!front) return;
    *hidden = face;
    // The front takes over the index of the back, which from here on is held just by its own
    // closing animation.
    Node* back = std::exchange(side.cardNodes[static_cast<size_t>(hidden - side.cards.begin())], front);
    // Saved before the animation, so a reload shows the card face up and adds it to the points.
    saveGameState();

    front->setLocalZ(back->getLocalZ());
    front->setPosition(back->getPosition());
    front->setScaleX(0);
    // The points change only when the turn has been seen. Going from 10 to 17 passes 10 and the
    // difference 7 to the label, and the end of that count calls onCardFlipped().
    const auto count = [&side] {
        if (!side.pointsLabel) return;
        const int shown = std::exchange(side.points, getCardsOnHandPointsSum(side.cards));
        side.countPointsFromTo(side.pointsLabel, shown, side.points - shown);
    };
    back->runAction(sequence(scaleTo(timeFlipCard_ / 2, 0, 1), removeSelf()));
    // The front stays hidden and has no width while the back narrows for the first half, then
    // opens during the second.
    front->runAction(sequence(delay(timeFlipCard_ / 2), engine::show(), scaleTo(timeFlipCard_ / 2, 1, 1), call(count)));
    stopAllMGSounds();
    playAnySound("CARD_FLIP", 1, 4);
}

void MGCardsPuzzle::setPointsLabelVal(sGameData& side, int points) {
    // Sets the number without counting up, so onPointsShown isn't triggered and the round doesn't
    // move.
    side.points = points;
    if (side.pointsLabel) side.pointsLabel->setString(std::to_string(points));
}

// Its points have been counted: the round goes on from here.
void MGCardsPuzzle::onCardFlipped(sGameData& side) {
    unhandledCardTake.set(false);
    if (isMGSkipping()) return;
    const int hidden = getNumCardsBack(dealer_.cards);
    // The player's cards turn first and need no answer here; the dealer's, leaving one hidden,
    // completes the opening.
    if (gameState_ == GS_OPENING) {
        if (&side == &dealer_ && hidden == 1) onCardsOpened();
    } else if (gameState_ == GS_PLAYER_TURN) {
        // Below 21 the player may choose again; at 21 or above the turn ends by itself.
        if (player_.points < best) setTouchLock(false);
        else endPlayersTurn(hidden == 2 ? GS_DEALER_TURN : GS_ROUND_RESULT);
    } else if (gameState_ == GS_DEALER_TURN && player_.points < best && dealer_.points < dealerStandsOn) {
        takeCard(dealer_);
    } else if (gameState_ == GS_DEALER_TURN || gameState_ == GS_ROUND_RESULT) {
        // The set is used up before enter() saves, so a reload doesn't find it still in use.
        consumeCardSet();
        enter(GS_ROUND_RESULT);
        if (hidden == 2) flipCard(dealer_);
        else countsFlash();
    }
}

// --- The player's turn

void MGCardsPuzzle::onCardsOpened() {
    enter(GS_PLAYER_TURN);
    if (isMGSkipping()) return;
    if (bustStreak_ == 3) {
        // Reset before speaking, because this method is called again afterwards and would
        // otherwise repeat the line without end.
        bustStreak_ = 0;
        return say("BB_3_MG_01", [this] { onCardsOpened(); });
    }
    for (const char* button : {"hit", "stand"}) showNode(button, fadeIn(buttonFade));
    // No card has turned here, but the same check applies: two cards that already make 21 end the
    // turn, and anything less opens the catchers.
    onCardFlipped(player_);
}

void MGCardsPuzzle::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    const std::string& name = catcher->getName();
    // The deck works as a second hit button, so pressing it animates that button too.
    act(name == "cr_stand" ? "stand" : "hit", "onclick");
    if (name != "cr_deck") playAlone("CARDS_BUTTON");
}

void MGCardsPuzzle::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    // Locked at once, so that a second click can't draw while a card is in the air;
    // onCardFlipped() unlocks again below 21.
    setTouchLock(true);
    const bool hits = catcher->getName() == "cr_deck" || catcher->getName() == "cr_hit";
    if (hits) takeCard(player_);
    else endPlayersTurn(GS_DEALER_TURN);
    reportMetric(hits ? eMetricType::MG_BLACKJACK_ONE_MORE_CARD : eMetricType::MG_BLACKJACK_ENOUGH_CARDS);
}

void MGCardsPuzzle::endPlayersTurn(eCardsGameState next) {
    if (player_.points > best) {
        flash(player_, "bust");
        playSound("RESULT_LOOSE");
    }
    for (const char* button : {"hit", "stand"}) hideNode(button, fadeOut(buttonFade));
    enter(next);
    // Whichever phase comes next, it starts with the dealer's hidden card. The count that follows
    // the turn decides whether he draws or the round is settled.
    runAfter(delayAfterPlayerStand_, [this] { flipCard(dealer_); });
}

void MGCardsPuzzle::setTouchLock(bool locked) {
    // The three are switched together, since isAwaitingPlayer() looks at cr_stand alone.
    for (const char* catcher : {"cr_hit", "cr_deck", "cr_stand"}) setEnabled(catcher, !locked);
}

// --- Sounds

void MGCardsPuzzle::playAlone(Name sound) {
    stopAllMGSounds();
    playSound(sound);
}

void MGCardsPuzzle::playCardSlidingSound() {
    stopAllMGSounds();
    playAnySound("CARD_SLIDE", 1, 2);
}

const SceneLogic<MGCardsPuzzle> cardsPuzzle{"MG_CARDS_PUZZLE", {"DEFAULT"}};
