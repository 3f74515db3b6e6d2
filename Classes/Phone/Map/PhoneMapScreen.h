#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Data/PhoneInfo.h"
#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/Phone/Map/MapLegend.h"
#include "Classes/SceneTools/ZoomEventListenerNode.h"
#include "Classes/Story/StoryLineListener.h"
#include "corvel/view/BGDView.h"
#include "engine/input/Events.h"

#include <optional>

class QVMapLocationNode;

// The island's map: four levels, one above the other, seen whole or from close by. It shows where the player is and where there is
// something to do; it leads nowhere. Places are in the space of "map_screen", unless they are called world.
class PhoneMapScreen : public BGDView, public IPhoneScreen, private engine::NodeListener, private ZoomEventListenerNodeListener,
                       private QVCatcherNodeListener, private AudioProvider, private StoryLineListener {
public:
    enum eLevel { HAVEN, ZERO, FIRST, SECOND };
    enum eMapViewState { OVERVIEW, ZOOMED };

    PhoneMapScreen();
    void onNodeSetup() override;

    void closeScreen() override { setScreenVisible(false); }
    void setScreenVisible(bool visible) override;
    void notifyPhoneGuiBtnPressed(ePhoneGuiButtonID) override { legend_.close(); }
    engine::Node* getMapLocationNode(const std::string& locationID) override;
    void scrollMapByOffset(const engine::Vec2& offset, float seconds) override;
    float getCommonMapScale() const override { return container_ ? container_->getScale() : 1; }
    void switchMapState(int state, bool immediately) override { switchMapViewStateTo(state, immediately ? std::optional(0.0f) : std::nullopt); }
    void customSwitchMapState(int state, float seconds) override { switchMapViewStateTo(state, seconds); }
    void setMapSwitchingLock(bool locked) override { switchingLocked_ = locked; }
    void setFastMapOpening(bool fast) override { fastOpening_ = fast; }

    eLevel getCurrentLevel() const { return level_; }
    eMapViewState getMapViewState() const { return viewState_; }
    bool isAtRest() const { return touches_->isEnabled() && !momentum_.active; }
    bool isLocationVisibleOnMapScreen(const QVMapLocationNode* location) const;

protected:
    ~PhoneMapScreen() override;

private:
    enum eActionTag { NONE = 100, VIEW_SWITCHING, ALIGN, LEVEL_SELECT, STAIRS_TRANSITION, LOCATION_TWEAKING };
    enum eMapNavigationLevelControlID { SCROLL = 1, MAP_TAP, LEVEL_BUTTON };
    struct sMapLevelData {
        engine::Node* drawing = nullptr;
        std::map<std::string, QVMapLocationNode*> locations; // by scene
        std::vector<QVCatcherNode*> arrows;
        engine::Widget* button = nullptr;
        engine::Vec2 buttonRest;
    };
    struct sScrollMomentumData {
        bool active = false;
        float ticks = 0;
        engine::Vec2 velocity;
    };
    struct Nearest {
        QVMapLocationNode* location = nullptr;
        eLevel level = FIRST;
        float distance = INFINITY;
    };

    // --- The drawing
    void onStoryPointReached(const std::string& point) override;
    void updateStoryDependentNodes();
    void setupMapLevels();
    void updateSecretLocationsVisibility();
    QVMapLocationNode* findLocation(const std::string& sceneID) const;
    void selectLevel(eLevel level);
    static void reportNavigation(eMapNavigationLevelControlID control);

    // --- Places
    float getMinScale() const;
    engine::Vec2 placeOf(const engine::Node& node) const;
    // That of its name.
    engine::Vec2 placeOf(const QVMapLocationNode& location) const;
    bool isWorldPointInMapScreen(const engine::Vec2& world) const;
    engine::Vec2 getMapLevelDefaultScalePos() const;
    engine::Vec2 getDeltaFromLevelCenterToScreenCenter(eLevel level) const;
    // Where the container must stand at that scale, for what is at the place now to lie in the middle.
    engine::Vec2 getPositionCentering(const engine::Vec2& place, float scale) const;
    engine::Vec2 getOverviewPosition(eLevel level) const;
    engine::Vec2 withinBoundaries(const engine::Vec2& position, float scale) const;
    engine::Vec2 clampMoveDeltaForLevelsContainerByBoundaries(const engine::Vec2& move) const;
    eLevel getNearestLevelFromScreenCenter() const;
    // Of one level, or of all.
    Nearest getNearestLocation(const engine::Vec2& world, std::optional<eLevel> level) const;
    bool isAnyLocationVisibleOnMapScreenInLevel(eLevel level) const;

    // --- Moves of its own, during which it takes no touches
    void onMapScreenOpened();
    void resetMapScreen();
    void runMapLevelUIDrivingOutAnimation();
    void switchMapViewStateTo(int state, std::optional<float> seconds = {});
    void runMapLevelSelectAction(eLevel level);
    void runMove(eActionTag tag, const engine::Vec2& wanted, float timeFactor, float leastTime);
    void runContainerAction(eActionTag tag, engine::RefPtr<engine::FiniteTimeAction> action);
    void onMapContainerActionEnd(eActionTag tag);
    void onNodePositionChanged(engine::Node*, const engine::Vec2&) override;

    // --- Touches
    void setupTouchListeners();
    void setMapScreenTouchesEnable(bool enabled);
    bool onMapContainerTouchBegan(const engine::Touch& touch);
    void onMapContainerTouchMoved(const engine::Touch& touch);
    void onMapScreenScrollEnded();
    void onMapScreenTouchEnded(const engine::Vec2& world);
    void updateScrollMomentum(float seconds);
    void handleNeedingOfLocationTweaking();
    void onLevelButtonClicked(eLevel level);
    void onZoomEventCatched(const engine::Vec2& focus, float amount) override;
    QVMapLocationNode* getStairsDestination(const QVCatcherNode& arrow, const engine::Touch& touch) const;
    void onQVCatcherNodeTouchBegan(QVCatcherNode* arrow, eQVCatcherType, engine::Touch* touch, engine::Event*) override;
    void onQVCatcherNodeTouchEnded(QVCatcherNode* arrow, eQVCatcherType, engine::Touch* touch, engine::Event*) override;

    sPhoneMapParams params_;
    engine::Node *area_ = nullptr, *overlay_ = nullptr;
    engine::RefPtr<engine::Node> container_, buttons_;
    engine::Size areaSize_;
    engine::Vec2 center_;
    MapLegend legend_{*this};
    engine::RefPtr<engine::TouchListener> touches_;
    engine::RefPtr<ZoomEventListenerNode> zoomNode_;

    std::map<eLevel, sMapLevelData> levels_;
    bool drawingOutdated_ = true;
    eLevel level_ = FIRST;
    eMapViewState viewState_ = ZOOMED;
    eActionTag action_ = NONE;
    engine::WeakPtr<QVMapLocationNode> playersLocation_, locationToZoom_;
    sScrollMomentumData momentum_;
    bool followingLevel_ = false; // the current level is the one that the map is moved to
    bool isTouchSpent_ = false; // it has moved the map already, and its end is no tap
    bool scrolling_ = false, switchingLocked_ = false, fastOpening_ = false, opening_ = false;
};
