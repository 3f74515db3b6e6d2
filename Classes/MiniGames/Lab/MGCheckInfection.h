#pragma once

#include "Classes/MiniGames/Lab/MGCheckInfectionSlider.h"
#include "Classes/MiniGames/MGSessionLogic.h"
#include "Classes/SceneTools/ZoomEventListenerNode.h"

#include <deque>
#include <optional>

// A specimen in several layers lies under the microscope. The player focuses, pans, and taps every germ that the list beside it shows.
class MGCheckInfection : public MGSessionLogic, private ZoomEventListenerNodeListener, private MGCheckInfectionSliderListener {
public:
    struct sTargetPoint {
        Node* point;
        int level;
        std::string id;
        Node* row = nullptr; // in the list
        bool found = false;
    };

    MGCheckInfection();
    ~MGCheckInfection() override;

    // In the order of the layers.
    const std::vector<sTargetPoint>& getTargets() const { return targets_; }
    int getCurrentLevel() const { return currentLevel_; }
    // Where the layer switch shows that layer.
    float getSwitchValue(int level) const;
    bool isInFocus() const { return zoomSlider_->getValue() >= focusBegin_ && zoomSlider_->getValue() <= focusEnd_; }
    float getSharpestZoom() const { return (focusBegin_ + focusEnd_) / 2; }

private:
    struct sLevel {
        Node* node;
        engine::RefPtr<engine::ProgramState> blurState;
        float switchBlur = 0;
    };
    // Where the switch stands: so far from a layer on the way to the next.
    struct Blend {
        int level;
        float share;
    };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onLeaveCurrentScene(const std::string& nextSceneID) override;
    void runMGSkipBehavior() override { removeNextTarget(); }
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickCanceled(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onSliderValueChanged(const std::string& name) override;
    void onSliderTouchBegan(const std::string& name) override { zoomSliderHeld_ = name == "zoom"; }
    void onSliderTouchEnded(const std::string& name) override;
    void onSliderAnimFinished(const std::string& name) override;
    void onZoomEventCatched(const Vec2& focus, float amount) override;

    void loadSettings();
    void initLevels();
    void initZoomListener();
    void loadMGState();
    void saveMGState() const;
    void setAllCatchersEnabled(bool enabled);
    void updateLevelButtons();

    // --- The microscope
    void updateZoom();
    void updateBlur();
    Blend getBlend() const;
    void updateLevels();
    void switchLevelIfNeeded();
    Vec2 normalizeTouchDelta(Vec2 delta);
    void moveFrame(const Vec2& delta);
    void setFrameAnchor(const Vec2& anchor);

    // --- Finding
    // Of that layer, or of any; null where all are found.
    sTargetPoint* findUnfound(std::optional<int> level = {});
    bool isHit(const sTargetPoint& target, const Vec2& world) const;
    void onTargetFound(sTargetPoint& target);
    void removeNextTarget();
    void runFinalAnim();

    // --- The list
    void initItemsScreen();
    Node* createRow(const sTargetPoint& target) const;
    void updateItemsOnScreenHighlight();
    float getListHeight() const;
    // The container's y runs from the list's height, where the top shows, to its own.
    bool canScroll() const { return list_ && list_->getContentSize().height > getListHeight(); }
    void scrollList(float y, float seconds, Sequel sequel);
    void scrollItemsScreenToCurLevelItems(bool animated);
    void moveItemsScreen(float delta);
    void runInertialScroll();
    void stopInertialScroll();
    // Scrolls it into view first. The sequel follows when it has faded.
    void removeItemFromItemsScreen(const sTargetPoint& target, Sequel sequel);
    void closeGap(Node& row, float delay);

    Node *frame_ = nullptr, *frameBack_ = nullptr, *list_ = nullptr;
    ZoomEventListenerNode* zoomListener_ = nullptr;
    std::optional<MGCheckInfectionSlider> zoomSlider_, switchSlider_;
    std::vector<sLevel> levels_;
    std::vector<sTargetPoint> targets_;
    int currentLevel_ = 0;

    sTargetPoint* candidate_ = nullptr;
    Vec2 lastPanDelta_;
    std::deque<float> listDeltas_;
    bool zoomSliderHeld_ = false, firstMovePending_ = true;

    float minZoom_ = 1, maxZoom_ = 1, minBlur_ = 0, maxBlur_ = 0, focusBegin_ = 0, focusEnd_ = 1, zoomSensitivity_ = 1, listSensitivity_ = 1;
    int minFrameOpacity_ = 255, disabledOpacity_ = 0;
    engine::Color3 greenColor_{0, 0, 0};
};
