#pragma once

#include "Classes/Achievements/Collectibles/CollectibleObjectListener.h"
#include "Classes/Cutscenes/CSPlayerListener.h"
#include "Classes/Cutscenes/CSResourcesPreloader.h"
#include "Classes/Cutscenes/TranstionCSManagerListener.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Metrics/ExternalProviderTypes.h"
#include "Classes/Nodes/Story/QVCharSAListener.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "Classes/Sessions/CharactersManagerListener.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Story/StoryLineListener.h"

#include <memory>

class BSpineAnimation;
class CSPlayer;
class CollectibleObject;
class QVCharSceneAvatar;
class QVRandomActionsController;
class SessionParallaxerNode;
class TutorialGameSessionProxy;
struct sCollectibleInfo;
namespace engine {
class Sprite;
}

// The base of every room's script. A room sets itself up in onLCLogicOpened, tells its next story step in
// updateSceneDynamicState, and calls continueStory whenever that step may have changed.
// Whoever overrides a hook that has a body here calls it too.
class LCSessionLogic : public SessionLogic, public InventorySystemListener, public CSPlayerListener, public CharactersManagerListener,
                       public QVCharSAListener, public StoryLineListener, public CSResourcesPreloader, public TranstionCSManagerListener,
                       public SessionParallaxerNodeListener, public CollectibleObjectListener {
public:
    LCSessionLogic();
    ~LCSessionLogic() override;

    // ===== The room's own hooks
    virtual void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session);
    // Also called while the room is being left under a text, to find the texts that count as read; see once().
    virtual void updateSceneDynamicState() {}
    virtual bool needToPayForCloseupFirstEnter(const std::string& closeup) { return true; }
    virtual bool checkCollectibleCUCloseCondition(const std::string& closeup, const sCollectibleInfo& info) { return true; }
    virtual void onSceneCustomScrollFinished(const std::string& point) {}
    virtual bool isNeedToPlayAmbientOnStart() { return true; }

    // ===== Operations

    // --- The story
    // Takes the next story step, unless something is unfinished. Under a story lock the step waits for the lock's end. What it can't
    // show because a text shows follows that text.
    void continueStory();
    // Unlocking doesn't continue by itself.
    void lockContinueStory(const std::string& name) { storyLocker_.addUniqueLock(name); }
    void unlockContinueStory(const std::string& name) { storyLocker_.delUniqueLock(name); }
    // Covers the room while an interrupted action waits: a tap anywhere takes that action up again.
    void createAnyTouchLayer();
    bool isAnyTouchLayerExists() const;
    void checkReceivedItems();
    // For a room that is locked until the memory's popup opens. The HUD opens it when the quests unfold, which they don't behind the phone.
    void insistOnPopupOf(const std::string& memory);

    // --- Dialogs. A story dialog reports its "@START" and "@END", and is taken up again after an interruption. None begins while the room is being left.
    void runStoryDialog(const std::string& dialogID, float delay = 0);
    void runIdleDialog(const std::string& dialogID, float delay = 0);
    // False where it doesn't play, as while another one does.
    bool runDialog(const std::string& dialogID, bool generateStoryPoints);
    static eExternalProviderEventType getExternalEventTypeByDialogID(std::string_view dialogID);

    // --- Characters. Null, false or 0 for one that has no avatar here, or one of another kind.
    bool isCharOnCurrentScene(const std::string& charID) const;
    void removeCharFromCurrentScene(const std::string& charID);
    void moveCharToVoidBeforeChangeScene(const std::string& charID);
    std::vector<std::string> getCharactersSANames() const;
    QVCharSceneAvatar* getCharAvatar(const std::string& charID) const;
    Node* getCharAvatarNode(const std::string& charID) const;
    BSpineAnimation* getCharAvatarAnim(const std::string& charID) const;
    engine::Sprite* getCharAvatarSprite(const std::string& charID) const;
    bool isCharacterSAEnable(const std::string& charID) const;
    void setCharacterSAEnable(const std::string& charID, bool enabled);
    // With mix the track follows the running one and fades over.
    float runCharAvatarAnimation(const std::string& charID, const std::string& track, bool loop = false, bool mix = false);
    float runCharAvatarActionTrack(const std::string& charID, const std::string& track);
    void resumeCharAvatarIdleAnim(const std::string& charID);
    void setCharAvatarSlotVisible(const std::string& charID, const std::string& slot, bool visible);
    // How far the scene must move to show the whole character.
    float getDeltaParallaxMoveForFocusedOnCharacter(const std::string& charID) const;
    void prepareCharAvatars();
    void createCharSceneAvatar(const std::string& charID, const std::string& state);
    bool removeCharSceneAvatar(const std::string& charID);

    // --- Cutscenes
    // Pays for it first. Reports its "@START", "@END" and "@END_TRANSITION".
    void runCSPlayer(const std::string& cutsceneID, bool easeIn = true, bool easeOut = true);
    CSPlayer* getCSPlayer() const;
    void runCurtainAfterCS();
    void unloadWindowsBeforeCS();
    void createUnloadedBeforeCSWindowsAndRemoveCurtain();

    // --- Collectibles
    void updateSceneCollectibles(bool reinit);
    void initCollectiblesCloseups();
    void determineCollectibleCUCatcherState(const std::string& packID, const std::string& collectibleID, const std::string& catcher);
    void updateCollectibleAdditionalVisualNodesVisibility(const std::string& packID, const std::string& collectibleID, bool inScene, bool inCloseup);
    virtual void setCollectibleGatherable(const std::string& packID, const std::string& collectibleID, bool gatherable);
    void lockAllCollectibles();
    void unlockAllCollectibles();
    void runCollectiblesReinitCurtain();
    bool openPackCollectedWindow(const std::string& packID);

    // --- Texts. On the way out, one that follows another counts as read.
    void showIdleBBT(const std::string& textID, float delay = 0) override;
    void showStoryBBT(const std::string& textID, float delay = 0) override;

    // --- Small things
    // From -1, the left end, to 1. Scene and HUD are locked until onSceneCustomScrollFinished.
    void runSceneCustomScroll(float percent, const std::string& point);
    void playDoorAnimation(const std::string& node);
    void playPhoneMessageSound();
    void openExplorationWelcomeWindow();
    void openEnergyBankIntroWindow();
    void openEnergyBankResetWindow();

    // ===== What the room hears

    // --- Opening and leaving
    void onSessionLogicInited(const std::string& sceneID, const BValue::Map& params) override;
    void onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onSessionLogicClosed(const std::string& sceneID, GameSession* session, const std::string& nextSceneID) override;
    void onSessionLogicSetupFinished() override { setDialogCameraEnabled(true); }
    void onAttentionPointerStarted() override { setDialogCameraEnabled(false); }
    void onAttentionPointerEnded() override { setDialogCameraEnabled(true); }
    void onBGDFactoryNodeConstructed(Node* node, const std::string& closeup) override;
    void onBeforeTeleportToScene(std::string& sceneID, std::string& modeID) override;
    void onSceneTeleportFakeOpenWithItem(QVSceneTeleport* teleport, const std::string& item) override;
    void onSessionParallaxerCustomScrollFinished(const std::string& point) override;

    // --- The story, and what holds it up
    void handleStoryAction(const sStoryAction& action) override;
    bool isStoryPointDelayed(const std::string& point) override;
    bool checkNotFinishedStoryActions() override { return isAnyTouchLayerExists(); }
    void processNotFinishedStoryActions() override;
    void onCutSceneNotPaid(const std::string& cutsceneID) override { createAnyTouchLayer(); }
    void onEnergyCheckFailed() override { createAnyTouchLayer(); }
    void onMGNotPaid(const std::string& minigameID) override;
    void onTransitionCSNotPaied(const std::string& sceneID, const std::string& modeID, const std::string& cutsceneID) override;
    void onCameraTemplateNotPayed() override { createAnyTouchLayer(); }
    void onCameraTemplateStartRun() override { removeAnyTouchLayer(); }

    // --- The HUD
    void onPauseTurnOn() override;
    void onPauseTurnOff() override;
    void onBlackBarsOver() override;
    void onPopupWindowStartOpening(const std::string& windowID) override;
    void onPopupWindowClosed(const std::string& windowID) override;
    void onPhoneStartOpen() override;
    void onPhoneFinishClose() override { distributeAllStorypoints(); }
    void onIBItemAdded(const std::string& item) override { distributeAllStorypoints(); }
    void onInventorySystemRemoveItem(const std::string& item) override;
    void onTransitionEffectHideBegin(const std::string& transitionID) override;
    void onSceneCurtainFadeInFinish(const std::string& curtainID) override;
    void onSceneCurtainFadeOutFinish(const std::string& curtainID) override;

    // --- Close-ups and items
    bool checkCloseupOpenConditions(const std::string& name, const sBGDNodeInfo& info) override;
    void onCloseupBeforeOpened(const std::string& name, GameCloseup* closeup) override;
    void processInternalActionsAfterCUClosed(const std::string& name) override;
    void onWrongInvItemDrop(QVCatcherNode* catcher, const std::string& expected, const std::string& item, const Vec2& point) override;
    void onCloseupWrongInvItemDrop(const std::string& name, QVCatcherNode* catcher, const std::string& expected, const std::string& item,
                                   const Vec2& point) override;

    // --- Dialogs and characters
    void onDialogStarts(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogChoiceSelected(DialogNode* dialog, const std::string& dialogID, const std::string& choiceID, const std::string& storyID) override;
    void onDialogCharacterChanged(DialogNode* dialog, const std::string& charID) override;
    void onDialogCompleted(DialogNode* dialog, const std::string& dialogID) override;
    void onCloseupClosingBeforeDialogElementsContainerOpen(const std::string& name) override;
    void onDialogElementsContainerClosed() override;
    bool onQVCharSAPlayStoryDialog(const std::string& dialogID) override;
    void onQVCharSAPlayIdleDialog(const std::string& dialogID) override { runIdleDialog(dialogID, 0.1f); }
    void onQVCharSAPlayIdleBBT(const std::string& textID) override { showIdleBBT(textID); }
    void onQVCharSATouched(const std::string& charID, const std::string& state) override {}
    void onCharactersManagerCharChangeScene(const std::string& charID, const std::string& sceneID, const std::string& modeID) override;
    void onCharactersManagerCharChangeState(const std::string& charID, const std::string& sceneID, const std::string& modeID,
                                            const std::string& state) override;

    // --- Cutscenes
    void onCSStarted(const std::string& cutsceneID) override;
    void onCSStartShowFirstPageForMonitoring(const std::string& cutsceneID) override;
    void onCSFinishShowLastPage(const std::string& cutsceneID) override;
    void onCSEnded(const std::string& cutsceneID) override;
    void onCSDestroyed(const std::string& cutsceneID) override;

    // --- Collectibles
    void onCollectibleObjectTaken(CollectibleObject* object) override;
    void onCollectibleFlyAnimationCompleted(CollectibleObject* object) override;
    void onCurrentlyShownBadgeFinishHide() override;
    void onExplorationWelcomeWindowStartOpening() override { requestCollectiblesReinit(); }
    void onPackCollectedWindowStartOpening() override { requestCollectiblesReinit(); }
    void onPackCollectedWindowClosed() override;

protected:
    // As for any script, but false and without effect where the room only sees which texts count as read.
    static bool once(const Flag& flag);
    SessionParallaxerNode* getParallaxer() const;

private:
    enum class Moment { Any, Step, ReadingStep, ReadingStepOver, EndOfReadText };

    void askForStep(Moment purpose);
    void readOn();
    static bool isTextEnding();
    void countAsRead(const std::string& textID, bool reportPoints);
    void followTextIfRepeated(const std::string& textID);
    TutorialGameSessionProxy* getTutorialProxy() const;
    void setPanningLocked(const std::string& name, bool locked);
    bool isThisRoom(const std::string& sceneID, const std::string& modeID) const;
    // True where a step had been asked for.
    bool continueStoryIfRequested();
    bool hasInterruptedAction() const;
    void removeAnyTouchLayer();
    void addMemoriesFilter(GameSession& session);
    DialogNode* getRunningDialog() const;
    bool isChatOrHistoryShown() const;
    void setDialogCameraEnabled(bool enabled);
    void runAfterLocked(float delay, std::function<void()> function);
    void showWrongDropText(const QVCatcherNode* catcher);
    void restoreAmbient();
    void releaseCSPlayer();
    void addCollectible(Node& node, const std::string& closeup);
    void eachCollectible(const std::function<void(CollectibleObject&)>& visit);
    void requestCollectiblesReinit();

    bool openedInMemory_ = false, awaitsMemoryPopup_ = false;
    TrackedLocker storyLocker_;
    bool continueStoryRequested_ = false, continueStoryAfterText_ = false;
    static inline Moment moment_ = Moment::Any; // a step may end the room that takes it
    engine::WeakPtr<Node> anyTouchLayer_;

    ById<std::string> wrongDropBlackBars_; // by catcher
    std::string closeupToReopen_;          // closed to make room for a dialog
    bool dialogCameraEnabled_ = false;
    ById<engine::WeakPtr<Node>> charAvatars_;
    std::vector<std::string> charsToVoidOnLeave_;

    engine::WeakPtr<CSPlayer> csPlayer_;
    std::vector<engine::WeakPtr<QVRandomActionsController>> csStoppedControllers_;

    ById<std::vector<std::shared_ptr<CollectibleObject>>> collectibles_; // by close-up
    const sCollectibleInfo* pendingBadge_ = nullptr;                     // shown once its close-up has closed
    bool collectiblesReinitPending_ = false;
};
