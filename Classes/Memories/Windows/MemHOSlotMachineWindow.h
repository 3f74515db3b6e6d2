#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Memories/SlotMachineSimulator.h"

#include <map>

// Draws the zone, the mode and the modifier of a round, each on a bar that can be rolled again for energy, and starts the round.
// A draw stays, over a restart too, until it has been played.
class MemHOSlotMachineWindow : public BaseWindow, public MainSessionGuiListener {
public:
    explicit MemHOSlotMachineWindow(const sWindowInfo& info);

    void runTransitionToHO();

private:
    using Name = const std::string&;
    using Modifiers = std::vector<eHOGameplayModifier>;

    // A column of nodes, each named as what it stands for. That in the middle is shown, and when the bar has landed it is the result.
    struct Bar {
        eSlotBarId id = SBI_NONE;
        std::vector<Node*> nodes; // what the player has, and then the copies
        float spacing = 0;
        engine::Widget* rerollButton = nullptr;
        std::string shown, drawn, result, resultBeforeReroll; // something else may replace what was drawn
        int rerollAttempts = 0, resultStreak = 1;
        bool isRerollable = false, isRolling = false, landingStarted = false;
    };

    ~MemHOSlotMachineWindow() override;

    // ===== MemHOSlotMachineWindow.cpp
    static std::string getSlotBarNameFromId(eSlotBarId id);
    Bar* findBar(Name name);
    static std::vector<std::string> parseModifierName(Name name);
    // Empty where the player hasn't got exactly these.
    static Modifiers getModifiers(Name name);
    static bool isAvailable(eSlotBarId id, Name name);
    static BValue::Map loadShared(Name key);

    void onStartOpening(const BValue& params) override;
    void buildBar(eSlotBarId id, bool needsRoll);
    void onStartClosing(const BValue& params) override;
    void onFinishClosing() override;
    // Tells the memories of a zone or a modifier; the mode goes with the scene.
    static void applyResult(const Bar& bar);
    void setButtonsEnabled(bool enabled);
    void giveTutorialTime();

    void onWidgetClickDown(engine::Widget* widget) override;
    void onWidgetClickUp(engine::Widget* widget) override;
    void onBlackoutTouched() override {}
    bool handleBackButtonReleaseEvent() override { return true; }
    void rerollSlot(Bar& bar);
    static void sendRerollMetric(const Bar& bar, Name result);
    void openSlotInfoWindow(eSlotBarId id);
    void openHOScene();

    void onSceneCurtainFadeOutBegin(Name curtainID) override;
    void onWindowOpened(Name windowID) override;
    void onWindowClosed(Name windowID) override;

    // ===== MemHOSlotMachineWindow.Reels.cpp
    static std::string getCorrectNodeName(const Node& node);
    float centre() const { return (reelTop_ - reelBottom_) / 2; }
    size_t getMinAmountOfNodesToRoll(const Bar& bar) const;
    static void addDuplicateNodes(Bar& bar, Node& reel, size_t minimum);
    void removeDuplicateNodes();
    static void enableBlurOnSlot(const Bar& bar, bool blurred);
    std::string drawResult(const Bar& bar);
    // What is shown in the middle, which it answers, and the others above it.
    Node* randomizeNodesPosition(const Bar& bar);
    static float getLastNodePosition(const Bar& bar);

    // SBI_NONE for all.
    void startRollAnimation(eSlotBarId id);
    sSlotBarParams timingOf(const Bar& bar) const;
    void runScrollAction(Bar& bar);
    void centralizeItemsInSlot(Bar& bar);
    const Node* findReplacement(const Bar& bar, Name drawn) const;
    static Node* putReplacementAbove(const Bar& bar, const Node* drawn);
    // As soon as the roll is paid for, so that it counts even if the game stops before the bar has landed.
    void storeResult(Bar& bar);
    void finalizeSlotAnimation(Bar& bar, const Node* landed);

    SlotMachineSimulator simulator_;
    std::map<eSlotBarId, Bar> bars_;
    engine::Widget* startButton_ = nullptr;
    bool isResultReady_ = false, isRolling_ = false, isStarting_ = false;
    float reelBottom_ = 0, reelTop_ = 0;
};
