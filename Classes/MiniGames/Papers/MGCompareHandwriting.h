#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/MiniGames/Papers/PaperGestures.h"

#include <bitset>

// A letter is moved and turned over a note, against the light, until enough of its samples have lain on their twins.
class MGCompareHandwriting : public MGSessionLogic, private PaperGestures {
public:
    // All of one number. A letter sample's rotation is the one that the letter must have for it.
    struct Fragment {
        std::vector<Node*> onLetter, onNote;
    };

    // The numbers, from 0, that are still to be found and can be.
    std::vector<size_t> getUnfound() const;
    const Fragment& getFragment(size_t index) const { return fragments_[index]; }
    bool isAtRest() const { return state_ == State::Idle; }

private:
    enum class State { Idle, Turning, Returning, Snapping };
    static constexpr size_t mostFragments = 12;

    struct sGameData {
        int fragmentsTotal = 7, fragmentsNeeded = 5, fragmentsLeftForText = 1;
        float checkDelay = 0.5f, rotationLimit = 10, angleMinDelta = 5;
        float quarterTurnTime = 1, returnTime = 1; // the latter for the play zone's height
        float skipDelayBefore = 0, skipDelayAfter = 0, skipTurnTime = 0, skipMoveTime = 0, skipDelayBeforePaint = 0, skipDelayAfterPaint = 0;
        engine::Rect playZone;
    };

    static constexpr Flag gameInited{"GAME_INITED"};
    static constexpr Saved<int> fragmentsState{"FRAGMENTS_STATE"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    void initFragments();
    void initFadingElements();
    void updateFadingElements() const;
    void loadLetterState();
    void saveLetterState() const;

    void onFingerDown(const Touch& finger) override;
    void onFingerMoved(const Touch& finger) override;
    void onTwoFingersMoved(const Touch& first, const Touch& second, float degrees) override;
    void onFingerUp() override;
    void animateLetter(TimedAction action, Sequel done);
    bool checkLetterInPlayZone();
    void startAutoRotation();

    bool liesOnTwin(const Node& sample, const Fragment& fragment) const;
    // Without commit, a match only becomes the candidate, which must stay there for a moment.
    void checkFragments(bool commit);
    void onFragmentFound(size_t index);
    // Answers how long that takes.
    float lightUp(const Fragment& fragment);
    int stillNeeded() const { return data_.fragmentsNeeded - static_cast<int>(found_.count()); }

    void finishGame();
    void runMGSkipBehavior() override;
    void connectNextUnpaintedPair(bool isFirst = false);
    void moveLetter(size_t index);
    void paintOverPair(size_t index);
    void unlockAndLeave();

    sGameData data_;
    Node *letter_ = nullptr, *note_ = nullptr;
    std::vector<Fragment> fragments_;
    std::bitset<mostFragments> found_;
    const Node* candidate_ = nullptr;
    State state_ = State::Idle;
    bool held_ = false, pickedUp_ = false;
};
