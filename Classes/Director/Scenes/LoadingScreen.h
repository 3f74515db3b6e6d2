#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Director/Scenes/LoadingScreenListener.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "Classes/Resources/Packs/DlcLoadViewer.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "engine/input/Events.h"

class ErrorPopupWindow;

// The view "LOADING_SCREEN": a picture, a spinner, the progress of content packs, trouble with the server, and at last
// the prompt to tap. Children that the view lacks are done without.
class LoadingScreen : public UIAdaptiveView,
                      public ServerErrorViewer,
                      public DlcLoadViewerListener,
                      public AudioProvider,
                      public engine::NodeExtListener,
                      public BSpineAnimationListener {
public:
    LoadingScreen();
    static engine::RefPtr<LoadingScreen> create() { return engine::make<LoadingScreen>(); }

    void setLoadingScreenListener(LoadingScreenListener* listener) { listener_ = listener; }
    DlcLoadViewer& getDLCLoadViewer() { return loadViewer_; }

    // Both give way to an error for as long as it shows.
    void setSpinerVisible(bool wanted);
    void setNarrativeFinishTextVisible(bool wanted);
    // So does the prompt.
    void runTapToContinueLogic();
    void stopTapToContinueLogic();
    bool isWaitingForTap() const { return tapState_ == TapState::Waiting; }

    // Fades out and leaves its parent: once the content packs are there, or now.
    void removeAfterFinishLoad() { removeAfterLoad_ = true; }
    void hideScreen();

    static std::string getErrorStrByError(eServerSessionError error, unsigned code);

    void onNodeSetup() override;

private:
    enum class TapState { Idle, Waiting, PausedByError };

    ~LoadingScreen() override;

    void setupFirstStoryLoading();
    void setupFirstExplorationLoading();
    engine::Node* createLoadingScreenNode(const std::string& name, bool adapt);
    void showChild(const std::string& name, bool visible);

    void setTapState(TapState state);
    void pauseTapToContinueLogic();
    void resumeTapToContinueLogic();
    void anyTapReceived();

    void onShowError(eServerSessionError error, const std::string& message, unsigned code) override;
    void onChangeError(eServerSessionError error, const std::string& message, unsigned code) override { onShowError(error, message, code); }
    void onHideError() override;
    void setErrorShown(bool shown);
    void showServerNotRespondErrorPopup();
    // Answers how long that takes.
    float closeErrorPopup();

    void onDLCLoadViewReseciveError() override { setSpinerVisible(false); }
    void onDLCLoadViewResolveError() override { setSpinerVisible(true); }
    void onDLCLoadViewDlcGroupsFinishloading() override;
    void onNodeExtCallStrAction(engine::NodeExt* node, const std::string& action) override;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry* entry) override;

    DlcLoadViewer loadViewer_;
    LoadingScreenListener* listener_ = nullptr;
    engine::WeakPtr<BSpineAnimation> explorationAnimation_;
    engine::WeakPtr<ErrorPopupWindow> errorPopup_;
    engine::RefPtr<engine::TouchListener> tapListener_;
    TapState tapState_ = TapState::Idle;
    bool spinnerWanted_ = true, narrativeTextWanted_ = false, errorShown_ = false, removeAfterLoad_ = false;
};
