#pragma once

#include "Classes/Data/SceneInfo.h"
#include "Classes/Dialogs/DialogElementsContainerListener.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/SceneTools/SessionAttentionPointerListener.h"
#include "Classes/Story/Goal.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/scene/Node.h"

#include <optional>

class DialogElementsContainer;
class GameSession;
class IMainSessionGui;

// Leads the player's eye, once, to a place in a room that the story has made important: scrolls there, zooms in,
// lets a text, dialog or photo happen, and zooms out again.
class SessionAttentionPointer : public engine::Node, public StoryLineListener, public MainSessionGuiListener, public MSGTouchesLockProvider,
                                public DialogElementsContainerListener {
public:
    static engine::RefPtr<SessionAttentionPointer> create(GameSession* session);
    void setGameSession(GameSession* session) { session_ = session; }
    void setSessionAttentionPointerListener(SessionAttentionPointerListener* listener) { listener_ = listener; }

    // Keeps those that haven't been shown.
    void setupAttentionPoints(const std::vector<sSceneAttentionPoint>& points);
    // Starts the first that is due, unless one is being shown.
    void checkAttentionPointsCondition();
    bool isShowingPoint() const { return current_.has_value(); }
    void onParallaxerFinishedMove();

    bool isAttentionPointShowed(const std::string& name) const;
    void setAttentionPointShowed(const std::string& name) const;
    static bool isStoryActionEnded(const sStoryAction& action);

    void onStoryPointReached(const std::string& point) override;
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;
    void onBlackBarFinish(const std::string& textID) override { onStoryActionEnded(textID); }
    void onCameraTemplateFinish(const std::string& templateID) override { onStoryActionEnded(templateID); }
    void onDialogCompleted(DialogNode*, const std::string& dialogID) override { onStoryActionEnded(dialogID); }

protected:
    ~SessionAttentionPointer() override;

private:
    struct sAttentionPointData {
        std::string name, nodeToScroll;
        std::deque<sStoryAction> actions;
        Goal condition;
        engine::Vec2 zoomPoint; // in the session's space
        float delay = 0, zoomScale = 1;
    };
    enum class Stage { Scrolling, ZoomingIn, Acting, ZoomingOut };

    IMainSessionGui* hud() const;
    // The room's own, also while a close-up saves under another.
    std::string getShowedKey(const std::string& name) const;
    void startPayAttentionToPoint();
    void runScrollToNode(engine::Node& node);
    void runZoomIn(bool withDelay);
    void runZoom(float delay, const engine::Vec2& move, const engine::Vec2& amount, void (SessionAttentionPointer::*then)());
    void onAttentionZoomInEnded();
    void runNextStoryAction();
    void onStoryActionEnded(const std::string& id);
    void runZoomOut();
    void onAttentionZoomOutEnded();

    GameSession* session_ = nullptr;
    SessionAttentionPointerListener* listener_ = nullptr;
    engine::WeakPtr<engine::Node> hud_;
    engine::WeakPtr<DialogElementsContainer> dialogs_;
    bool hudReady_ = false;
    std::vector<sAttentionPointData> pending_;
    std::optional<sAttentionPointData> current_;
    Stage stage_ = Stage::Scrolling;
    engine::Vec2 zoomMove_, zoomAmount_;
};
