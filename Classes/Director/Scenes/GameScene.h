#pragma once

#include "Classes/Audio/AmbientsSwitchController.h"
#include "Classes/Cutscenes/Transitions/TransitionLogicListener.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Director/Scenes/BaseScene.h"
#include "Classes/Gui/Locks/TrackedLocker.h"
#include "Classes/Server/ServerErrorViewer.h"

#include <memory>
#include <optional>

class CSPlayer;
class DialogElementsContainer;
class GameSession;
class GameSessionFactory;
class SessionSubstrate;
class TransitionLogicBase;

// Where the game is played. It holds one session at a time, under the dialogs and the HUD, and goes from one to the next
// through the dark: the old one is destroyed, the transition logics have their turn, the new one is built and fades in.
class GameScene : public BaseScene, public ServerErrorViewer, public AmbientsSwitchController, public TransitionLogicListener {
public:
    enum class OpeningState { Idle, FadingToBlack, Destroying, AwaitingLogics, Settling, FadingIn };

    GameScene();
    static engine::RefPtr<GameScene> create(const BValue& params) { return engine::make<GameScene>(params); }

    // Answers how long the screen takes to go dark. Refused while another session is on its way; once that is built,
    // the request waits until it has faded in.
    float openSessionScene(const std::string& sceneID, const std::string& modeID, bool animated);
    // At once, and without a word to the session's script.
    void closeCurrentSession();
    // The script hears of it.
    void closeCurrentSession(bool forbidNewSessions);
    bool isSceneReadyToOpenNewScene() const { return state_ == OpeningState::Idle; }
    OpeningState getOpeningState() const { return state_; }

    // Each may be null.
    DialogElementsContainer* getDialogElementsContainer() const;
    // The one between two scenes.
    CSPlayer* getCSPlayer() const;

    // In the layer that its name calls for.
    void placeElementOnScene(engine::RefPtr<engine::Node> node);
    void showSceneBlackout(float seconds);
    void hideSceneBlackout(float seconds);
    void lockTouches() { touchLock_->setEnabled(true); }
    void unlockTouches() { touchLock_->setEnabled(false); }
    void runPerformanceStabilizerDelay();
    void notifySceneOpen();
    void removeTransitionLogics();

    void onBeforeLostFocus();
    void onLostFocus();
    void onGainFocus();
    void onAfterGainFocus();

    // The story's, or that of the memory which the player is in.
    static void runActiveMusicTrigger();
    static std::string getErrorViewSkin(eServerSessionError error);

    void update(float seconds) override;
    void onSceneInit(const BValue& params) override;
    void onSceneOpen(const BValue& params) override;
    void onTransitionLogicFinished() override;

private:
    struct Request {
        std::string sceneID, modeID;
        bool animated = false;
    };
    // How much longer the new session waits in the dark, in frames that are smooth and in those that aren't.
    struct Stabilizer {
        float smoothSeconds, slowSeconds;
    };

    ~GameScene() override;

    static int getElementZOrder(const std::string& name);
    void createMainGui();
    void fadeBlackout(uint8_t from, uint8_t to, float seconds);
    void runOpeningStep(engine::RefPtr<engine::FiniteTimeAction> step);

    void createTransitionLogics(const std::string& sceneID, const std::string& modeID);
    void tellTransitionLogics(void (TransitionLogicBase::*event)());
    bool runTransitionLogics();
    bool mayAmbientSwitchNow(const std::string& sceneID) const;
    float closePrevSession();
    void destroyPrevSession();
    void notifySceneClosed();
    void removeSession();
    void createSessionFactory();
    void removeSessionFacotry();
    void openNewSession();
    engine::RefPtr<GameSession> createGameSceneSession(const std::string& sceneID, const std::string& modeID);
    void performanceStabilizerDelayFinish();
    void onOpeningNewSessionFinish();

    void onShowError(eServerSessionError error, const std::string& message, unsigned code) override;
    void onChangeError(eServerSessionError error, const std::string& message, unsigned code) override { onShowError(error, message, code); }
    void onHideError() override;
    void showErrorPopup();
    void removeErrorPopup();

    std::unique_ptr<GameSessionFactory> sessionFactory_; // while there is a session
    engine::RefPtr<SessionSubstrate> substrate_;
    engine::RefPtr<GameSession> session_;
    engine::RefPtr<DialogElementsContainer> dialogs_;
    engine::RefPtr<engine::Node> blackout_;
    engine::RefPtr<engine::TouchListener> touchLock_;
    std::vector<engine::RefPtr<TransitionLogicBase>> transitionLogics_; // the highest priority first

    OpeningState state_ = OpeningState::Idle;
    Request opening_; // the latest that was taken up
    std::optional<Request> waiting_;
    eSceneType sceneType_ = ST_CUSTOM;
    std::optional<Stabilizer> stabilizer_;
    std::optional<std::pair<eServerSessionError, unsigned>> error_; // with its code
    TrackedLocker keysLocker_; // the back key's
};
