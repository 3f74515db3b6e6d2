#pragma once

#include "Classes/Inventory/PointsLblAnimator.h"
#include "Classes/MiniGames/Arcade/CardRules.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// Twenty-one against the Admiral, for a chip a round, until one side has none. The story goes on whoever wins.
class MGCardsPuzzle : public MGSessionLogic {
public:
    MGCardsPuzzle();

    bool isAwaitingPlayer() const { return isEnabled("cr_stand"); }
    int getPlayerPoints() const { return player_.points; }

private:
    // Saved as these numbers.
    enum eCardsGameState { GS_ROUND_START = 101, GS_DEALING, GS_OPENING, GS_PLAYER_TURN, GS_DEALER_TURN, GS_ROUND_RESULT, GS_CLEARING };

    // One side of the table.
    struct sGameData : PointsLblAnimator {
        sGameData(const char* nodePrefix, const char* keyPrefix) : nodes(nodePrefix), keys(keyPrefix) { setTimeScale(0.5f); }
        void onLabelFinishedUpdating() override { onPointsShown(); }
        // Null where the view has none.
        Node* chipPlace(int index) const;
        Node* cardPlace(size_t handSize, size_t index) const;

        const std::string nodes, keys; // how the names of its nodes and of its saved values begin
        Sequel onPointsShown;
        cards::Hand cards;
        std::vector<Node*> cardNodes;
        size_t landed = 0; // the other cards are in the air
        int chipsCount = 0, points = 0;
        engine::Label* pointsLabel = nullptr;
        Node *cardsContainer = nullptr, *stake = nullptr;
        std::vector<Node*> chips;
    };

    // A deal that is prepared for a player who is losing, or has played for long.
    struct sCardSet {
        std::vector<std::string> playerCards, dealerCards;
    };

    static constexpr Flag unhandledCardTake{"UNHANDLED_CARD_TAKE"}, savedCardSetUse{"CARD_SET_USE"};
    static constexpr Saved<int> savedCardSetNum{"CARD_SET_NUM"}, savedRound{"CURRENT_ROUND", 1};
    static constexpr Saved<eCardsGameState> savedState{"GAME_STATE", GS_ROUND_START};

    // --- Opening and saving
    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void initMGParams();
    void resizeButtons();
    void initSide(sGameData& side, Name stake);
    void loadGameState();
    void putCards(sGameData& side);
    void resume();
    void saveGameState() const;
    void enter(eCardsGameState state);

    // --- A round
    void distributeCards();
    void takeCard(sGameData& side);
    void addCardToCardBox(sGameData& side);
    void onCardsDealt();
    void openCards();
    void flipCard(sGameData& side);
    void onCardFlipped(sGameData& side);
    void onCardsOpened();
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void endPlayersTurn(eCardsGameState next);
    void setTouchLock(bool locked);
    static void setPointsLabelVal(sGameData& side, int points);

    // --- What is drawn
    cards::Hand table() const;
    std::string nextGroupFor(const sGameData& side) const;
    void chooseCardSet();
    void consumeCardSet();
    void drawCardSetNum();

    // --- The look of a card; made hidden
    Node* createCard(Node* parent, const cards::Card& card) const;
    static void initCard(Node& node, const cards::Card& card);

    // --- Stakes and results
    void placeChips();
    void placeStake(sGameData& side, float wait, Sequel onLeaving, Sequel onLanding);
    void onChipsPlaced();
    void countsFlash();
    Playing flash(const sGameData& side, Name track, bool anew = true);
    void roundCompletion();
    void handOutStakes(sGameData& getsPlayers, sGameData& getsDealers);
    void takeChips(Node* stake, sGameData& side, float wait, Sequel onLanding);
    void onChipsTaken();
    void setMGCompleteProperties();
    void clearCardBox();
    void resetRound();
    void onCardBoxCleared();
    void runMGSkipBehavior() override;
    void skipMG();

    // --- Sounds; each of these silences the others
    void stopAllMGSounds() { stopCasualGroupSounds("CARDS_MG"); }
    void playAlone(Name sound);
    void playCardSlidingSound();

    float delayFirstRoundStart_ = 0.5f, delayAfterDistribution_ = 0.5f, delayAfterPlayerStand_ = 2, delayBeforePlaceChips_ = 2;
    float delayAfterPlaceChips_ = 0.5f, delayBeforeTakeChips_ = 2, delayDistribNextCard_ = 0.25f, delayTakesNextCard_ = 0.25f;
    float timeBetweenFlips_ = 0.25f, timeMoveCards_ = 0.35f, timeFlipCard_ = 0.5f, flightTime_ = 0.5f;
    int preLastChipChance_ = 70, additionalWinChance_ = 90, lastChipChance_ = 100, dealCountLimit_ = 10, additionalDealCountLimit_ = 13;
    int cardsOnHandMaxAmount_ = 0, flashPoints_ = 0;
    std::vector<sCardSet> cardSets_;

    sGameData dealer_{"admiral_", "DEALER_"}, player_{"radoz_", "PLAYER_"};
    eCardsGameState gameState_ = GS_ROUND_START;
    int currentRound_ = 1, bustStreak_ = 0, pendingTracks_ = 0;
    size_t cardSetNum_ = 0;
    bool cardSetInUse_ = false, stakesInPot_ = false, chipsMoving_ = false, skipStarted_ = false;
};
