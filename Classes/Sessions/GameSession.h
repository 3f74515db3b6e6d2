#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/SceneTools/SessionAttentionPointerListener.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/SceneTools/SessionFreezerListener.h"
#include "Classes/SceneTools/SessionParallaxerNodeListener.h"
#include "Classes/SceneTools/SessionZoomerNodeListener.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/IGameSession.h"
#include "Classes/Sessions/TeleportsControllerListener.h"

class CharactersCreator;
class QVCharSceneAvatar;
class SessionAttentionPointer;
class SessionElementDraggerNode;
class SessionFreezer;
class SessionParallaxerNode;
class SessionRandomGeneratorBase;
class SessionSubstrate;
class SessionVisualModifier;
class SessionZoomerNode;
class TeleportsController;

// An open scene: the root of its view, the first of its containers, and the owner of its script and its tools.
// The game scene has it built by the factory, then calls setup, setSubstrate, onSceneOpen and at last onSceneClosed.
class GameSession : public UIAdaptiveView, public GameContainer, public IGameSession, public AudioProvider, public SessionParallaxerNodeListener,
                    public SessionZoomerNodeListener, public SessionElementDraggerNodeListener, public SessionFreezerListener,
                    public TeleportsControllerListener, public SessionAttentionPointerListener {
public:
    GameSession();
    bool init() override;

    // The latest one, from its making until it goes; null between scenes.
    static GameSession* getCurrent();
    static bool isSessionID(std::string_view customID);

    using UIAdaptiveView::release;
    void setup(const sSceneInfo* scene, const sSceneModeInfo* mode);
    void setSubstrate(SessionSubstrate* substrate);
    SessionSubstrate* getSubstrate() const;
    void onSceneOpen();
    void onSceneClosed(const std::string& nextSceneID);

    GameSession* asSession() override { return this; }
    SessionLogic* getSessionLogic() const;

    // The last tag is the prefix under which the profile keeps session values.
    void pushSaveTag(const std::string& tag);
    // Need not be the last: a close-up may open while the one before is still going.
    void popSaveTag(const std::string& tag);

    void pauseSession();
    void resumeSession();
    bool isSessionPaused() const { return paused_; }
    void onBeforeLostFocus();
    void onLostFocus();
    void onGainFocus();
    void onAfterGainFocus();

    void onReciveUniformEventFromTutorialProxy(const std::string& name, const BValue& value);
    void handleStoryAction(const sStoryAction& action);
    bool isGameSceneIsReadyToOpenNewScene() override;

    // --- Places
    engine::Vec2 convertWorldSpacePosToSessionSpace(const engine::Vec2& position) override { return convertToNodeSpace(position); }
    void clampWorldPositionToSessionBounds(engine::Vec2& position) const;
    // How far a panned room's middle lies from that of the screen, turned round.
    engine::Vec2 getOffsetForCU() const;
    void applySceneStoryPointAlignment(const std::vector<sSceneStoryPointAlignment>& alignments);
    void applyCurrentSceneModeSPAlignment();

    // --- Items
    bool openInvItemCloseup(const std::string& item, const std::string& closeup, const engine::Vec2& from);
    void setIsInvCloseupOpened(bool opened) { invCloseupOpened_ = opened; }

    // --- Tools; null where the scene has none. Making one that is there already does nothing.
    SessionParallaxerNode* getSessionParallaxer() const;
    SessionZoomerNode* getSessionZoomerNode() const;
    SessionFreezer* getSessionFreezer() const;
    SessionVisualModifier* getSessionVisualModifier() const;
    SessionAttentionPointer* getSessionAttentionPointer() const;
    TeleportsController* getTeleportsController() const;
    CharactersCreator* getCharactersCreator() const { return charactersCreator_.get(); }
    void setupSessionParallaxerNode(engine::RefPtr<SessionParallaxerNode> parallaxer);
    void setupSessionParallaxerNode();
    void createAndSetupSessionZoomerNode();
    void createAndSetupSessionFreezer();
    void createAndSetupSessionAttentionPointer(const std::vector<sSceneAttentionPoint>& points);
    void cleanupSessionExtensions();
    // A named lock on panning, held once; nothing in a scene that doesn't pan.
    void setParallaxerLocked(const std::string& name, bool locked);

    // --- Teleports
    QVSceneTeleport* getTeleportToPrevScene() const;
    QVSceneTeleport* getTeleportByName(const std::string& name) const;
    void showEnabledTeleportCatchersName();
    void showTeleportCatchersName();
    void hideTeleportCatchersName();

    // --- Dragging
    void startDragNodeByDragger(const engine::Vec2& start, engine::Node* node, QVCatcherNode* catcher, const std::string& destination,
                                eDragTrackingType tracking);
    void startMultipleDestDragger(const engine::Vec2& start, engine::Node* node, QVCatcherNode* catcher, const std::vector<std::string>& destinations,
                                  const std::vector<std::string>& fakes, eDragTrackingType tracking);
    void stopDragNodeByDragger();
    // Until the dragged node has arrived or is back.
    void setDraggerLocalZOrder(int z);
    bool isDraggerEmpty() const;

    // --- Characters. Cached avatars are made with the scene, and only hidden when they are removed.
    QVCharSceneAvatar* getCachedCharSceneAvatar(const std::string& charID, const std::string& state) const;
    void removeCharSceneAvatar(QVCharSceneAvatar* avatar);

    // --- From the factory, while the scene's view or one of its close-ups is built
    engine::RefPtr<engine::Node> onBGDFactoryCreateNodeHook(const std::vector<std::string>& path, sBGDNodeInfo& info, const std::string& skin);
    void onFactoryCreateCU(GameCloseup& closeup);
    void onBGDFactoryNodeConstructed(engine::Node& node);
    // False where the session has dealt with it.
    bool onBGDFactoryNodeSkipped(const std::vector<std::string>& path, sBGDNodeInfo& info);
    static bool isSkipSceneBackground(std::string_view customID);
    void onNodeSetup() override;

    // ===== What it hears
    void onEnter() override;
    void onNodeAddChild(engine::Node* child, const std::string& name, int tag) override;
    void onNodeRemoveChild(engine::Node* child, const std::string& name) override;
    void onQVCatcherNodeTouchCancelled(QVCatcherNode* catcher, eQVCatcherType type, engine::Touch* touch, engine::Event* event) override;

    void onOpenInvItemCloseup(const std::string& item, const std::string& closeup, const engine::Vec2& from) override;
    void onDropInvItem(const std::string& item, int dropKind, const std::vector<engine::Vec2>& points) override;
    void onConsumeInvItem(const std::string& item, const engine::Vec2& point) override { consumeInvItem(item, point); }
    void onStartDraggItem() override;
    void onFinishDraggItem(const std::string& item) override;
    void onPhoneStartOpen() override;
    void onPhoneFinishClose() override;
    void onCUOpening(const std::vector<std::string>& open) override;
    void onCUClosed(const std::vector<std::string>& open) override;
    void onTransitionEffectStart(const std::string& effectID) override;
    void onTransitionEffectFinish(const std::string& effectID) override;
    void onItemReceivedWndOpening() override;
    void onItemReceivedWndClosed() override;

    void onWindowStartOpen(const std::string& windowID) override;
    void onWindowOpened(const std::string& windowID) override;
    void onWindowStartClose(const std::string& windowID) override;

    void onSessionZoomerStartZoomUp() override;
    void onSessionZoomerEndsZoomUp() override;
    void onSessionZoomerStartZoomDown() override;
    void onSessionZoomerEndsZoomDown() override;
    void onDraggerSuccessDragNodeToDest(engine::Node* node) override;
    void onMultipleDraggerSuccessDragNodeToDestPoly(engine::Node* node, const std::string& polygon) override;
    void onMultipleDraggerFakedDrag(engine::Node* node, const std::string& polygon) override;
    void onDraggerFailDragNodeToDest(engine::Node* node) override;
    void onDraggerReturnDragNodeToOrigin(engine::Node* node) override;
    void onDragNodePositionChanged(engine::Node* node, const engine::Vec2& position) override;
    void onSessionFreeze() override;
    void onSessionUnfreeze() override;
    void onSessionAttentionPointerStarted() override;
    void onSessionAttentionPointerEnded() override;
    void onSessionParallaxerFinishMove(const engine::Vec2& position) override;

    void onOpenSceneTeleportClick(QVSceneTeleport* teleport) override;
    void onFakeSceneOpenWithItme(QVSceneTeleport* teleport) override;
    void onCloseSceneTeleportClick(QVSceneTeleport* teleport) override;

protected:
    ~GameSession() override;

    void onCloseupBeforeOpenedInternal(GameCloseup& closeup) override;
    void onCloseupConstructedInternal(GameCloseup& closeup) override;
    void onCloseupClosedInternal(GameCloseup& closeup) override;
    void onContainerZoomInOnCloseupOpenFinished() override { refreshZoomer(); }
    void onContainerZoomOutOnCloseupCloseFinished() override { refreshZoomer(); }
    engine::Vec2 onSetupCUStartPosition(const engine::Vec2& position) override;
    engine::Vec2 onSetupMiniCUStartPosition(const engine::Vec2& position) override;

private:
    // A node of a close-up that is built once, with the scene, and lent to the close-up whenever it opens.
    struct CachedCUNode {
        engine::WeakPtr<engine::Node> node;
        bool visible, paused, positioned;
        int layer; // in its close-up; among the scene's own nodes it would move as these part
    };

    void applySaveTag() const;
    void addBlackPatches();
    void layOutForNarrowScreen();
    void reportArrival(const sSceneInfo& scene) const;

    bool isBuilding() const { return creating_ || !closeupsInConstruction_.empty(); }
    std::string closeupInConstruction() const;
    // False where the script is to hear of it.
    bool registerGameNode(engine::Node& node);
    void runLightMapActions(engine::Node& node);
    void cacheCUNodes(const sSceneInfo& scene, const sSceneModeInfo& mode);
    void cacheCharactersAvatars(const sSceneModeInfo& mode);
    engine::Node* findLanguageDependentNode(const Children& others) const;
    void updateNodePositionForCU(engine::Node& node, const GameCloseup& closeup) const;

    void createAndSetupTeleportsController();
    void createAndSetupSessionVisualModifier();
    void createAndSetupSessionElementDraggerNode();
    void createAndRunSessionRandomGenerators(const sSceneInfo& scene, const sSceneModeInfo& mode);
    CharactersCreator& createCharactersCreator();
    // Null where there is nothing to drag with.
    SessionElementDraggerNode* setupDraggerBeforeStartDrag();
    void finishDrag();
    void removeCloseupDragger();
    void turnZoomerOn();
    void refreshZoomer();

    bool creating_ = true, lightSoundPlayed_ = false;
    std::vector<engine::WeakPtr<GameCloseup>> closeupsInConstruction_;
    ById<std::vector<CachedCUNode>> cachedCUNodes_;
    ById<ById<engine::WeakPtr<engine::Node>>> cachedAvatars_; // by character and state

    std::vector<std::string> saveTags_;
    bool paused_ = false, invCloseupOpened_ = false;
    std::vector<engine::WeakPtr<engine::Node>> pausedNodes_; // not those that slept anyway

    engine::WeakPtr<SessionSubstrate> substrate_;
    engine::WeakPtr<SessionParallaxerNode> parallaxer_;
    engine::WeakPtr<SessionZoomerNode> zoomer_;
    engine::WeakPtr<SessionElementDraggerNode> dragger_;
    engine::WeakPtr<SessionFreezer> freezer_;
    engine::WeakPtr<SessionVisualModifier> visualModifier_;
    engine::WeakPtr<SessionAttentionPointer> attentionPointer_;
    engine::WeakPtr<TeleportsController> teleports_;
    std::unique_ptr<CharactersCreator> charactersCreator_;
    ById<std::unique_ptr<SessionRandomGeneratorBase>> randomGenerators_;
    bool draggerInCloseup_ = false;
    int draggerZOrder_ = 0;
};
