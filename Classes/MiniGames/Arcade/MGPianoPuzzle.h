#pragma once

#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/MiniGames/MGSessionLogic.h"

#include <bitset>

// The piano plays the beginning of a melody and the player repeats it; each round adds to it, until it is whole. Keys count from 1.
class MGPianoPuzzle : public MGSessionLogic, private GuiManagerListener {
public:
    MGPianoPuzzle();

    // Of a note, counted from 1; 0 outside the melody.
    int getCorrectKey(size_t note) const { return note >= 1 && note <= sequence_.size() ? sequence_[note - 1].key_num : 0; }
    bool isKeyPressed(int key) const { return isKey(key) && keyStates_[static_cast<size_t>(key - 1)]; }
    // 0 unless it is the player's turn.
    int getAwaitedKey() const { return inputLocked_ ? 0 : getCorrectKey(keyIndex_ + 1); }

private:
    static constexpr int keyCount = 10;
    enum ePianoState { PS_IDLE, PS_BLACK_BAR, PS_DEMO, PS_PLAYER_TURN };
    struct sKeyData {
        int key_num;
        float start_time;
    };

    static constexpr Saved<int> savedRound{"CURRENT_ROUND"};
    static constexpr Flag incorrectKey{"INCORRECT_KEY"}, lossExplained{"BB_2_MG_01"};

    static bool isKey(int key) { return key >= 1 && key <= keyCount; }
    size_t roundLength() const;

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void initMGParams();
    void startMG();
    void onTextOver(float delay);

    // --- The demo
    void startDemo();
    void updateDemoTimeline(float elapsed);
    void onDemoFinished();

    // --- The player's turn
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override { onCatcherClickUp(catcher, touch, event); }
    void checkMGStatus(int key);
    void startBBTTimer();
    void lossMG();

    // --- Keys and lights
    bool pressKey(int key);
    void releaseKey(int key);
    void setKeyState(int key, bool down);
    void resetKey(int key);
    void switchShadow(int key);
    void showLight(Name light, Name track);
    void hideLight(Name light);
    void stopLight(Name light);
    void switchGlowsOff();
    void hideAllGlow();

    // --- Windows, skipping and winning
    void onWindowStartOpen(const std::string& windowID) override;
    void onWindowClosed(const std::string& windowID) override;
    void runMGSkipBehavior() override;
    void skipMG();
    void winMG();
    bool isNeedToPlayTransitionSoundOnMGLeave() override { return false; }

    std::vector<sKeyData> sequence_;
    int numKeysInFirstRound_ = 2, addNumKeysByRound_ = 1;
    float beforeDemoDelay_ = 2, afterDemoDelay_ = 2, afterLossDelay_ = 0, pressedKeyHoldTime_ = 0, bbtFrequency_ = 0;

    ePianoState state_ = PS_IDLE;
    int currentRound_ = 0;
    size_t keyIndex_ = 0; // the notes played so far in this demo or turn
    std::bitset<keyCount> keyStates_;
    const QVCatcherNode* pressedCatcher_ = nullptr;
    float bbtElapsed_ = 0;
    bool windowOpen_ = false, inputLocked_ = true, skipStarted_ = false;
};
