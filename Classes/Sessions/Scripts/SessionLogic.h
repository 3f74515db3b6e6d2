#pragma once

#include "Classes/Audio/SoundActionListener.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/SceneTools/SessionElementDraggerNodeListener.h"
#include "Classes/Sessions/Scripts/ScriptWords.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "corvel/game/BConfiguration.h"

// The script of a whole scene: a room, a hidden-object scene or a mini-game.
// It is made and initialised before the scene's view is built, opened once the scene is there, and goes with it.
class SessionLogic : public ScriptWords, public BConfigurationDelegate, public MainSessionGuiListener, public KeyboardHandler,
                     public SoundActionListener, public StoryPointDistributeHandler {
public:
    ~SessionLogic() override;

    void init(const sSceneInfo* scene, const sSceneModeInfo* mode);
    void setGameSession(GameSession* session);
    void open();
    void close(const std::string& nextSceneID);

    // ===== Hooks
    virtual void onSessionLogicInited(const std::string& sceneID, const BValue::Map& params) {}
    virtual void onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {}
    virtual void onSessionLogicSetupFinished() {}
    // Calls onLeaveCurrentScene, and forgets the session.
    virtual void onSessionLogicClosed(const std::string& sceneID, GameSession* session, const std::string& nextSceneID);
    virtual void onBackTeleportTriggered() {}
    virtual bool switchAbientThrowScenesTransitions(const std::string& sceneID, const std::string& nextSceneID) { return true; }

    // Whether a tap on a text only ends it. In puzzles and searches it lies on the board, where play goes on.
    virtual bool doTextsKeepTaps() const { return sceneType_ == ST_LOCATION; }

    virtual void onAttentionPointerStarted() {}
    virtual void onAttentionPointerEnded() {}
    virtual void handleStoryAction(const sStoryAction& action) {}

    // --- While the view is built. The close-up's name is empty for the scene's own nodes.
    // A node to use in place of the one that the factory would make.
    virtual engine::RefPtr<Node> onBGDFactoryCreateNodeHook(const std::vector<std::string>& path, sBGDNodeInfo& info, const std::string& skin,
                                                            const std::string& closeup);
    virtual void onBGDFactoryNodeConstructed(Node* node, const std::string& closeup) {}
    virtual void onBGDFactoryCUNodeSkipped(const sBGDNodeInfo& info) {}
    virtual void onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) {}
    virtual void onLightMapNodeCreated(Node* node) {}

    // --- Whoever overrides one of these calls it too.
    void onAnimateSceneAppearanceEnded() override;
    void onPauseTurnOn() override;
    void onPauseTurnOff() override;
    void onCloseupClosed(const std::string& name, GameCloseup* closeup) override;
    void onDialogCreate(const std::string& dialogID) override;
    void onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) override;
    void onDialogStartCompleting(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogCompleted(DialogNode* dialog, const std::string& dialogID) override;
    void onDialogHistoryStartToClose() override;
    virtual void onDialogSpeechVOFinish(const std::string& dialogID, const std::string& voiceID);

    void runSoundAction(eSoundType type, eSoundActionType action, const std::string& group, const std::string& sound) override;
    int getKeyboardHandlerPriority() const override { return KP_SCENE_LOGIC; }
    int getPriority() override { return SceneLogicPriority; }

    // ===== Operations
    GameSession* getSession() const override { return session_; }
    eSceneType getSceneType() const { return sceneType_; }
    const std::string& getSessionSceneID() const { return sceneID_; }
    const std::string& getSessionKey() const { return sceneID_; }
    const std::string& getSessionSceneModeID() const { return modeID_; }
    const std::string& getSessionSaveKey() const { return saveKey_; }
    const std::string& getSessionSkinID() const { return skinID_; }
    void setSessionSkinID(const std::string& id) { skinID_ = id; }
    // Null where the game's data doesn't know them.
    const sSceneInfo* getSceneInfo() const;
    const sSceneModeInfo* getSceneModeInfo() const;
    // The mode's, else the scene's, else the empty value.
    const BValue& getSessionParam(std::string_view key) const;
    bool isAnimatedSceneAppearanceEnded() const { return appearanceEnded_; }

    void teleportBack();
    void setIsNeedToOpenNewScene(bool needed);

    // --- Sounds and voices
    // From whichever of the scene's groups holds it.
    void playSound(const std::string& sound) { playCasualSound(getCasualSoundGroup(sound), sound); }
    void stopSound(const std::string& sound) { stopCasualSound(getCasualSoundGroup(sound), sound); }
    // The first of the scene's groups that holds the sound; empty where none does.
    std::string getCasualSoundGroup(const std::string& sound) const;
    void playBBTVoiceSound(const std::string& voiceID);
    void stopBBTVoiceSound(const std::string& voiceID);
    void autoPlayContinueDialog();
    bool isSpeaking() const;
    // From the length of the voice to the time that the speech stays.
    static void setDialogAutoPlayDelay(const sDialogSpeechInfo& speech, float& delay);

    // --- Dragging a node to one of the catcher's polygons
    void startDragNodeByDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::string& destination, eDragTrackingType tracking);
    void startMultipleDestDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::vector<std::string>& destinations,
                                  const std::vector<std::string>& fakes, eDragTrackingType tracking);
    void stopDragNodeByDragger();
    void setDraggerLocalZOrder(int z);
    bool isDraggerEmpty() const;

private:
    void fillSessionParams(const sSceneInfo& scene, const sSceneModeInfo& mode);
    void finishSpeechVoice(const std::string& dialogID, const std::string& soundGroup);

    GameSession* session_ = nullptr;
    eSceneType sceneType_ = ST_LOCATION;
    std::string sceneID_, modeID_, saveKey_, skinID_;
    BValue::Map params_;
    std::vector<std::string> casualSoundGroups_;
    std::string speechVoice_, blackBarVoice_;
    bool appearanceEnded_ = false, voiceCutShort_ = false;
};
