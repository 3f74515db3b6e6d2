#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Sessions/TutorialGameSessionProxy.h"
#include "Classes/Tutorials/TutorialClasses.h"
#include "Classes/Tutorials/TutorialDialogElementsProxy.h"
#include "Classes/Tutorials/TutorialGuiManagerProxy.h"
#include "Classes/Tutorials/TutorialMainGuiProxy.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/input/Events.h"
#include "engine/scene/Node.h"

class ITutorialsSystemNotifier;

// Numbered steps, each of which shows some elements of the tutorial's view over a darkened screen, for a time or until the
// tutorial moves on. It begins with scene and HUD locked, and sees the game only through its four proxies.
// However it ends, all that it has locked through them is given back.
class TutorialBase : public TutorialMainGuiPorxyListener, public TutorialGameSessionProxyListener, public TutorialDialogElementsProxyListener,
                     public TutorialGuiManagerProxyListener, public AudioProvider, public engine::NodeExtListener, public KeyboardHandler {
public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;

    TutorialBase();
    ~TutorialBase() override;

    // --- For the tutorials system
    virtual void init(const std::string& id, const BValue& info, ITutorialsSystemNotifier* notifier);
    void run();
    // Leaves the game at once, without a word. Nothing that it does afterwards has any effect.
    void cleanup();
    virtual void notifyTutorial(TutorialsSystem::eTutorialNotification notification, const BValue::Map& params) {}
    // Whether the point waits until the tutorial is completed.
    virtual bool isStopStoryPointPropagate(const std::string& point) { return false; }
    virtual void onPlayerAction() {}

    const std::string& getID() const { return id_; }
    unsigned getPriority() const { return priority_; }
    int getCurrentStep() const { return currentStep_; }
    float getFadeActionTime() const { return 0.3f; }
    bool isEnding() const { return ending_; }
    // Both null where there is none.
    Node* getTutorialLayer() const { return layer_.get(); }
    Node* getTutorialElement(const std::string& name) const { return layer_ ? layer_->getChildByName(name) : nullptr; }

protected:
    // ===== Hooks

    virtual void onInit() {}
    virtual int getStartStepNum() { return 1; }
    virtual void onTutorialStart() {}
    virtual void onBeforeTutorialStepStart(int step) {}
    virtual void onHideTutorialPreviousStep() {}
    // Once the step has faded in.
    virtual void onTutorialStepStart(int step) {}
    // It has faded out, completed or not.
    virtual void onTutorialFinish() {}
    // Also when it is cut short: the place to undo what it did beside the proxies' locks.
    virtual void onCleanup() {}
    virtual std::string getTutorialIDForMetrics() const { return id_; }
    // The layer hears of every touch, and keeps none from the game.
    virtual bool onTutorialLayerTouchBegan(engine::Touch* touch, engine::Event* event) { return true; }
    virtual void onTutorialLayerTouchEnded(engine::Touch* touch, engine::Event* event) {}

    void onSessionParallaxerAlignFinish() override { showNextStep(); }
    void onNodeExtCallStrAction(engine::NodeExt* node, const std::string& text) override;
    int getKeyboardHandlerPriority() const override { return KP_TOPMOST; }
    bool handleBackButtonReleaseEvent() override { return true; }

    // ===== Operations

    TutorialGameSessionProxy& getGameSession() { return session_; }
    TutorialMainGuiProxy& getMainGui() { return mainGui_; }
    TutorialGuiManagerProxy& getGuiManager() { return guiManager_; }
    TutorialDialogElementsProxy& getDialogElementsContainer() { return dialogs_; }
    ITutorialsSystemNotifier* getNotifier() const { return notifier_; }
    void setupSession(GameSession* session);
    void setupDialogElementsContainer(DialogElementsContainer* container);

    // --- Steps. A number without a record completes the tutorial.
    // With the next frame, or after that step's delay.
    void showNextStep();
    void showStep(int step);
    void showPrevStep() { showStep(currentStep_ - 1); }
    void skipDelayedStep();
    void finishTutorial();
    // It may start again.
    void interruptTutorial();
    void sendMetric(int step) const;
    static void sendMetric(const std::string& tutorialID, int step);

    // --- Locks
    void lockAllInteractions();
    void unlockAllInteractions();
    // Less than those: the scene still takes touches, for a catcher that is unlocked by itself.
    void lockAllInteraction();
    void unlockAllInteraction();
    void setCatcherLocked(const std::string& name, bool locked) { session_.setCatcherLocked(name, locked); }
    void setBackgroundTouchEnable(bool enabled);
    // Away while a window lies over the scene: it would darken that, and take its touches and the back key.
    void setLayerShown(bool shown);
    // The node takes the touches for which the test holds, or all, wherever they are, as long as the layer shows; their ends are told.
    void swallowTouches(Node* node, std::function<void(const engine::Touch&)> onEnded = {}, std::function<bool(const Vec2&)> test = {});
    static void releaseTouches(Node* node);

    // --- Elements; all accept null
    // The tutorial hears of the track's texts and its end.
    engine::Action* playTrack(Node* node, const std::string& track);
    static void stopTrack(Node* node, const std::string& track);
    static void setShown(Node* node, bool shown);
    static void fadeIn(Node* node, float seconds, std::function<void()> then = {});
    static void fadeOut(Node* node, float seconds, std::function<void()> then = {});
    // To a place in the world; the followers move as far as it does.
    void moveElement(const std::string& name, const Vec2& place, std::initializer_list<const char*> followers = {});
    // A hand's track "tutorial_action", from its beginning, and its rest.
    void playTouchAnim(Node* hand);
    void stopTouchAnim(Node* hand);
    void showTouchAnim(const std::string& hand, float delay);
    void hideTouchAnim(const std::string& hand);
    // Scrolls until these points of the world are in view; then, or at once, onSessionParallaxerAlignFinish follows.
    void alignSceneTo(const std::vector<Vec2>& points);

    // --- Later; never once the tutorial has gone. With a tag, in place of what waits under it.
    void runAfter(float seconds, std::function<void()> function, int tag = engine::Action::noTag);
    void cancel(int tag);

    // --- Its parameters, and what it saves. A value of another kind counts as missing.
    BValue getTutorialParam(const std::string& name) const { return params_.at(name); }
    float getFloatParam(const std::string& name, float otherwise = 0) const;
    BValue getProfileValue(const std::string& name, const BValue& otherwise) const;
    void setProfileValue(const std::string& name, const BValue& value);
    bool getBool(const std::string& name, bool otherwise) const { return getSaved(name, otherwise).getBool(); }
    int getInt(const std::string& name, int otherwise) const { return getSaved(name, otherwise).getInt(); }
    float getFloat(const std::string& name, float otherwise) const { return getSaved(name, otherwise).getFloat(); }
    std::string getString(const std::string& name, const std::string& otherwise) const { return getSaved(name, otherwise).getString(); }
    void setBool(const std::string& name, bool value) { setProfileValue(name, value); }
    void setInt(const std::string& name, int value) { setProfileValue(name, value); }
    void setFloat(const std::string& name, float value) { setProfileValue(name, value); }
    void setString(const std::string& name, const std::string& value) { setProfileValue(name, value); }

private:
    struct sStepInfo {
        int substrateOpacity = 150;
        bool substrateUnderGui = false;
        float durationTime = 0, delayBeforeStart = 0;
        std::vector<std::string> shownNodes;
    };

    static constexpr int overHud = 5000;

    void readStep(const BValue::Map& record);
    void createLayer();
    void processView();
    void adoptElement(Node& node);
    std::vector<Node*> elementsOf(int step) const;
    void changeElements(const std::vector<Node*>& before, const std::vector<Node*>& now);
    void hideElement(Node& element);
    void fadeLayer(int opacity, std::function<void()> then);
    void onStepShowAnimFinish();
    void onStepTimerTick(float seconds);
    void end();
    float calcSceneAlignmentShift(const std::vector<Vec2>& points) const;
    BValue getSaved(const std::string& name, const BValue& otherwise) const;

    std::string id_, viewID_;
    unsigned priority_ = 0;
    BValue params_;
    std::map<int, sStepInfo> steps_;
    int currentStep_ = 0;
    float stepTime_ = 0;
    bool ending_ = false, completed_ = false;
    ITutorialsSystemNotifier* notifier_ = nullptr;

    TutorialGameSessionProxy session_{*this};
    TutorialMainGuiProxy mainGui_{*this};
    TutorialDialogElementsProxy dialogs_{*this};
    TutorialGuiManagerProxy guiManager_{*this};
    engine::RefPtr<Node> layer_;
    engine::RefPtr<engine::TouchListener> layerTouches_;
    std::vector<engine::WeakPtr<Node>> listenedNodes_;
};
