#pragma once

#include "Classes/Nodes/QVCatcherNodeListener.h"
#include "corvel/nodes/BDrawNode.h"
#include "engine/input/Events.h"

#include <functional>
#include <map>
#include <vector>

struct sQVGestureInfo {
    bool completeOnRelease = false;
    std::string name;
    std::vector<sQVCatcherGesturePoint> points;
};

// A shape that catches the player's finger, seen or not, and tells one listener.
// Its polygons named "GE_..." and "GER_..." are gestures: their corners must be passed in order, and on the last corner
// of the second kind the finger must be lifted.
class QVCatcherNode : public BDrawNode {
public:
    using PointInitializer = std::function<void(const std::string& gesture, sQVCatcherGesturePoint& point, const engine::Size& size)>;

    static engine::RefPtr<QVCatcherNode> create() { return engine::make<QVCatcherNode>(); }
    bool init() override;

    static eQVCatcherType getQVCatcherTypeFromString(std::string_view name);
    static std::string getStringFromQVCatcherType(eQVCatcherType type);
    static std::vector<std::string> getStringListFromQVCatcherTypeEnum();

    virtual void setCatcherNodeListener(QVCatcherNodeListener* listener) { listener_ = listener; }
    QVCatcherNodeListener* getCatcherNodeListener() const { return listener_; }

    void setQVCatcherType(eQVCatcherType type) { catcherType_ = type; }
    eQVCatcherType getQVCatcherType() const { return catcherType_; }
    bool checkQVCatcherType(eQVCatcherType type) const { return catcherType_ == type; }
    bool checkCatcherName(const std::string& name) const { return getName() == name; }
    bool checkCatcherID(const std::string& id) const { return getCustomID() == id; }

    // --- Touches
    void setIsTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return touchEnabled_; }
    void setIsSwallowTouches(bool swallow);
    bool isSwallowTouches() const { return touches_ && touches_->isSwallowing(); }
    // Somebody else deals with taps: every release is told as a cancel.
    void setIsTouchDelegated(bool delegated) { touchDelegated_ = delegated; }
    bool isTouchDelegated() const { return touchDelegated_; }

    // --- The shape's corners; none for another kind of shape
    std::vector<engine::Vec2> getRectDrawPoints() const;
    std::vector<engine::Vec2> getPolyDrawPoints() const;
    std::vector<engine::Vec2> getCatcherShapeWorldPoints() const;

    // --- Gestures. They come and go with the next frame, but for disableAllGestures.
    void enableGesture(const std::string& name) { gesturesToEnable_.push_back(name); }
    void disableGesture(const std::string& name) { gesturesToDisable_.push_back(name); }
    void enableAllGestures();
    void disableAllGestures();
    // Back to their first points.
    void resetGestures();
    const std::map<std::string, sQVGestureInfo>& getGestures() const { return gestures_; }
    // Since a finger came down on the first point of one.
    bool isTrackingGesture() const { return trackingGesture_; }
    bool isGestureActive(const std::string& name) const { return activeGestures_.contains(name); }

    void setIsSkipGestures(bool skip);
    bool isSkipGestures() const { return skipGestures_; }
    void setIsCountGesturesAsTaps(bool count) { gesturesAsTaps_ = count; }
    bool isCountGesturesAsTaps() const { return gesturesAsTaps_; }
    void setIsEnableAllGestures(bool enable) { enableAllGestures_ = enable; }
    bool isEnableAllGestures() const { return enableAllGestures_; }

    // The size of their points, as factors of the catcher's own.
    void setIsGesturesPointsRect(bool rect) { pointsRect_ = rect; }
    bool isGesturesPointsRect() const { return pointsRect_; }
    void setGesturesPointsRadius(float factor) { pointsRadius_ = factor; }
    float getGesturesPointsRadius() const { return pointsRadius_; }
    void setGesturesPointsWidth(float factor) { pointsWidth_ = factor; }
    float getGesturesPointsWidth() const { return pointsWidth_; }
    void setGesturesPointsHeight(float factor) { pointsHeight_ = factor; }
    float getGesturesPointsHeight() const { return pointsHeight_; }

    // An empty size stands for the content size.
    void initAllGesturesFromPolies(const PointInitializer& initializer, const engine::Size& size = {});
    // From a polygon of any name; a gesture that exists stays as it is.
    void initGestureFromPoly(const std::string& name, const PointInitializer& initializer, const engine::Size& size = {});
    void setupGesturesPointsInfo();
    void gestureDotsInitializer(const std::string& gesture, sQVCatcherGesturePoint& point, const engine::Size& size) const;
    static bool checkTouchInGesturePoint(const engine::Vec2& place, const sQVCatcherGesturePoint& point);

    void onNodeSetup() override;
    void setContentSize(const engine::Size& size) override;
    void resume() override;
    void update(float seconds) override;
    void redrawRenderer() override;

protected:
    // For subclasses; each runs before the listener hears.
    virtual bool onTouchBegan(engine::Touch* touch, engine::Event* event) { return true; }
    virtual void onTouchMoved(engine::Touch* touch, engine::Event* event) {}
    virtual void onTouchEnded(engine::Touch* touch, engine::Event* event) {}
    virtual void onTouchCancelled(engine::Touch* touch, engine::Event* event) {}

private:
    struct sActiveGesturePoint {
        bool completed = false;
        sQVCatcherGesturePoint point; // the one to reach next
    };
    using Heard = void (QVCatcherNodeListener::*)(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*);

    void tell(Heard heard, engine::Touch& touch, engine::Event& event);
    bool began(engine::Touch& touch, engine::Event& event);
    void moved(engine::Touch& touch, engine::Event& event);
    void ended(engine::Touch& touch, engine::Event& event);
    void cancelled(engine::Touch& touch, engine::Event& event);

    bool hasLiveGestures() const { return !activeGestures_.empty() && !skipGestures_; }
    void buildGesture(const std::string& name, const std::vector<engine::Vec2>& corners, bool onRelease, const PointInitializer& initializer,
                      const engine::Size& size);
    // The finger has been at that place, and is elsewhere now where it is quick.
    void followGestures(const engine::Vec2& place, const engine::Vec2& now, bool released, engine::Touch& touch, engine::Event& event);
    void setGestureCompleted(const std::string& name, engine::Touch& touch, engine::Event& event);
    void drawGesturePoint(const sQVCatcherGesturePoint& point, int current);

    QVCatcherNodeListener* listener_ = nullptr;
    engine::RefPtr<engine::TouchListener> touches_;
    eQVCatcherType catcherType_ = eQVCatcherType::CLICK;
    bool touchEnabled_ = false, touchDelegated_ = false;
    engine::Vec2 lastPlace_;

    bool skipGestures_ = false, gesturesAsTaps_ = false, enableAllGestures_ = false;
    bool pointsRect_ = true;
    float pointsRadius_ = 1, pointsWidth_ = 1, pointsHeight_ = 1;
    bool trackingGesture_ = false, gestureCompleted_ = false; // in the present touch
    std::map<std::string, sQVGestureInfo> gestures_;
    std::map<std::string, sActiveGesturePoint> activeGestures_;
    std::vector<std::string> gesturesToDisable_, gesturesToEnable_;
};
