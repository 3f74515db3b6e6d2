#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "engine/actions/Action.h"
#include "engine/core/Geometry.h"

#include <deque>

class BSpineAnimation;
namespace engine {
class Label;
class Sprite;
} // namespace engine

// The list of names: each panel of the HUD's bar asks for one object or set. What is found flies to its panel, which turns to the next.
// A panel has two contents: what it shows, and what is saved for it. That changes at the find, the other only as the panel turns.
class HOSessionModeWords : public HOSessionModeBase, public MSGTouchesLockProvider {
public:
    enum ePanelAnimationType {
        NONE, REMOVE_ITEM_LABEL, CLASSIC_ITEM_RECEIVED, SEQUENCE_ITEM_RECEIVED, LUCKY_START, LUCKY_RECEIVE, SEQUENCE_ALL_SWITCH,
        BLITZ_START_FADE, BLITZ_SWITCH, UPDATE_INFO, CLASSIC_FADEOUT,
    };
    struct sUIPanel {
        std::string objectName; // of an object or a set; empty for nothing
        engine::RefPtr<engine::Node> panelNode, activeBackground, inactiveBackground;
        std::deque<ePanelAnimationType> animationQueue;
        engine::Label* labelNode = nullptr; // it has one of these two at least
        engine::Sprite* iconNode = nullptr;
        ePanelAnimationType currentAnimation = NONE;
        int panelIndex = -1; // and again once it is out of the game
        unsigned stops = 0;  // an animation that was begun before the latest has no end

        bool isIdle() const { return currentAnimation == NONE && animationQueue.empty(); }
        bool isPlayingOrAwaiting(std::initializer_list<ePanelAnimationType> types) const;
        BSpineAnimation* skeleton(const std::string& name) const;
        // Its label and its icon.
        std::vector<engine::Node*> faces() const;
    };
    struct sHOTakeAnimData {
        engine::RefPtr<engine::Node> visualNode, particle;
    };

    HOSessionModeWords();
    ~HOSessionModeWords() override;

    // --- Panels
    std::vector<sUIPanel>& getUIPanels() { return panels_; }
    // The first that shows the object, or its set.
    virtual sUIPanel* getPanelByObjName(const std::string& name);
    sUIPanel* getPanelByIndex(int index);
    // What is saved for it: an object, of a set any member; "#" for nothing more; empty before the first time.
    std::string getGHObjNameForUIPanel(const sUIPanel& panel) const;
    void setGHObjNameForUIPanel(const sUIPanel& panel, const std::string& name);
    // Whether a panel shows something of its kind.
    bool isObjectPlacedOnPanel(const std::string& name) const;
    void updatePanelWithNewDebugObject(sUIPanel& panel, const std::string& name);
    static std::string getStringFromAnimationType(ePanelAnimationType type);
    void setLuckyPanel(sUIPanel& panel);

    // --- Objects in flight
    const ById<sHOTakeAnimData>& getHOAnimMap() const { return takeAnimations_; }
    int getHOsInAnimCount() const { return static_cast<int>(takeAnimations_.size()); }
    bool isHOInTakeAnim(const std::string& name) const { return takeAnimations_.contains(name); }

    // --- HOSessionModeBase
    void takeHiddenObject(HiddenObject* object) override;
    bool canReplaceMultiObjectPanels() const override { return false; }
    int getMaxPanelsCount() const override { return static_cast<int>(panels_.size()); }
    bool isAnyHOSelected() const override { return selectedObject_ != nullptr; }
    void hideActiveAnimTakenHiddenObject() override;
    void onSessionStateChanged(bool paused) override;
    void cleanupSessionMode() override;

protected:
    using Step = engine::RefPtr<engine::FiniteTimeAction>;

    // The beginning of a name, up to its first "_".
    static std::string kindOf(const std::string& name) { return name.substr(0, name.find('_')); }
    static bool showsKindOf(const sUIPanel& panel, const std::string& name) { return panel.objectName.find(kindOf(name)) != std::string::npos; }

    virtual void updatePanelAndObjWithInfo(sUIPanel& panel, const sGHObjInfo& object);
    virtual void onPanelReplaced(sUIPanel& panel) {}
    // With a classic end the panel turns to its next object; else it waits for the page to turn.
    virtual void onHOTakenAnimEnded(const std::string& name, bool classicEnd);

    void onSetupModeUI(engine::Node* bar) override;
    void onHOSessionOpened(HOSessionLogic* logic) override;
    void onHiddenObjectTouchBegan(HiddenObject* object, engine::Touch*, engine::Event*) override;
    void onHiddenObjectTouchEnded(HiddenObject* object, engine::Touch*, engine::Event*) override;
    void onHiddenObjectTouchCancelled(HiddenObject*, engine::Touch*, engine::Event*) override { selectedObject_ = nullptr; }

private:
    static inline const std::string emptyPanelName = "#";

    // --- HOSessionModeWords.cpp: what the panels show
    void onCurContainerChanged(const std::string& container) override;
    void onHiddenObjectSetCanBeTaken(const std::string& name, bool) override { updatePanelOf(name); }
    void onHiddenObjectCreateInstance(const std::string& name, HiddenObject*) override { updatePanelOf(name); }
    void onHOGatherAbilityChanged(const std::string& name) override { updatePanelOf(name); }
    // Null where nothing is saved.
    const sGHObjInfo* getSavedObject(const sUIPanel& panel) const { return getGHObjInfo(getGHObjNameForUIPanel(panel)); }
    void showAtOnce(sUIPanel& panel, const sGHObjInfo& object);
    void updatePanelOf(const std::string& name);
    void updateLabelText(engine::Label& label, const sGHObjInfo& object) const;
    void updatePanelBackground(sUIPanel& panel, const sGHObjInfo& object) const;
    static void showBackground(sUIPanel& panel, bool active);
    static void updateObject(const sGHObjInfo& object);
    void setGHORecordedByInfo(const sGHObjInfo& object);
    // Of a set or a single object; the first counts those in flight too.
    int getNonRegisteredItemsCountForSet(const std::string& name) const;
    int getNonTakenItemsCountForSet(const std::string& name) const;
    bool isAnyInFlight(const std::string& name) const { return getNonRegisteredItemsCountForSet(name) > getNonTakenItemsCountForSet(name); }
    void updateGatherablePanels();
    void updateGatherablePanel(const sUIPanel& panel);
    void updateSequencePanelIndex(const sUIPanel& panel);
    bool canShowNextPanels() const;
    void dropPanelsAndFlights();

    // --- Taking.cpp
    void onHiddenObjectTaken(HiddenObject* object, const std::string& name) override;
    void lockMemoriesHintForLastOfPage(const std::string& name);
    sUIPanel* borrowPanelForDebug(const std::string& name);
    void takeUnlisted(engine::Node& node, const std::string& name);
    std::string followingGHObjName(const std::string& name) const;
    void runReplacePanelAnimation(sUIPanel& panel, sHOTakeAnimData& flight, const std::string& name);
    void playHOTakenAnimation(sHOTakeAnimData& flight, const std::string& name, const engine::Vec2& target, bool classicEnd);
    static void createAndSetupHOTakenAnimPtc(sHOTakeAnimData& flight);
    void runHOTakenAnimActions(sHOTakeAnimData& flight, const std::string& name, const engine::Vec2& target, bool classicEnd);
    void onHOStartFly();
    void clearHOTakeAnimData(const sHOTakeAnimData& flight);
    void turnToNextObject(sUIPanel& panel, const std::string& taken);
    void waitForNextPage(sUIPanel& panel);
    void reportAllTaken();
    bool completeIfAtRest();

    // --- Animations.cpp
    void runAnimationOnPanel(sUIPanel& panel, std::initializer_list<ePanelAnimationType> types);
    void proceedPanelsAnimations();
    void onPanelAnimationEnded(sUIPanel& panel);
    void stopPanelAnimations(sUIPanel& panel, bool resetSkeletons);
    void play(sUIPanel& panel, ePanelAnimationType type);
    // The steps run on the node, and then the panel's animation has ended.
    void runToEnd(sUIPanel& panel, engine::Node& node, Step steps);
    void flip(sUIPanel& panel, float seconds, std::function<void()> edgeOn);
    void playLabelRemoveAnimation(sUIPanel& panel);
    void playClassicReceiveAnimation(sUIPanel& panel);
    void playLuckyStartAnimation(sUIPanel& panel);
    void playBlitzStartAnimation(sUIPanel& panel);
    void playBlitzSwitchAnimation(sUIPanel& panel);
    void playChangeContentAnimation(sUIPanel& panel);
    void playClassicFadeoutAnimation(sUIPanel& panel);
    static void playSkeletons(const sUIPanel& panel, const Names& skeletons, const std::string& track, float timeScale = 1);
    static void pauseSkeletons(const sUIPanel& panel, const Names& skeletons, bool paused);
    static inline const Names blitzSkeletons{"anim_blitz"}, luckySkeletons{"anim_lucky", "anim_lucky_line"};

    // --- Modifiers.cpp
    void onTimerTick(float seconds, SimpleTimer* timer) override;
    void onTimerCountdownFinish(SimpleTimer* timer) override;
    void chooseReplacingPanelsIndices();
    void runPanelTimerExpiringAnimation();
    void checkReplacingPanel(const sUIPanel& panel);
    void replaceChosenPanels();
    void randomLuckyPanel();
    bool checkCanShowLuckyAnim() const;
    void checkAllLuckyPanels();
    bool isLucky(const sUIPanel& panel) const { return luckyPanelIndex_ >= 0 && panel.panelIndex == luckyPanelIndex_; }
    void onLuckyObjectTaken(const sUIPanel& panel);
    static void playLuckyReceiveAnimation(const sUIPanel& panel);
    void onLuckyTimerFinished();
    void replaceAllPanels();
    void centralizePanels();

    std::vector<sUIPanel> panels_;
    std::string templateID_;
    ById<sHOTakeAnimData> takeAnimations_;
    std::string lastTakeAnimation_;
    std::vector<int> replacingPanelIndices_;
    bool replacementArmed_ = false, luckyShown_ = false;
    int luckyPanelIndex_ = -1, sequencePanelIndex_ = 0;
    TrackedLocker locker_; // of the hint button
    HiddenObject* selectedObject_ = nullptr;
};
