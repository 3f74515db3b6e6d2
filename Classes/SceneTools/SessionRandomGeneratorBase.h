#pragma once

#include "Classes/Story/Goal.h"
#include "corvel/view/BGDInfo.h"
#include "engine/input/Events.h"
#include "engine/scene/Node.h"

class BSpineAnimation;
class GameSession;

// Brings a creature into a scene by chance: one of several nodes that the scene's view describes but leaves out.
class SessionRandomGeneratorBase {
public:
    struct sRandomNodeInfo {
        sBGDNodeInfo nodeInfo;
        BValue::Map params;
        engine::WeakPtr<engine::Node> node = {}; // once it has been picked
    };

    SessionRandomGeneratorBase() = default;
    SessionRandomGeneratorBase(const SessionRandomGeneratorBase&) = delete;
    virtual ~SessionRandomGeneratorBase();

    void init(GameSession* session, std::vector<sRandomNodeInfo> candidates, const BValue::Map& params);
    // Where the story allows it now; it isn't asked again.
    virtual void startLogic();
    bool checkStoryCondition() const;

protected:
    virtual void initInternal(const BValue::Map& params) {}
    virtual void startLogicInternal() = 0;
    virtual void onActiveNodeTouched(sRandomNodeInfo* candidate, engine::Touch* touch) {}

    bool randomStartProbability() const;
    // Picks a candidate and makes it the active one; null where that gives no node.
    engine::Node* showRandomNode();
    sRandomNodeInfo* getActiveNodeInfo() const { return active_; }
    BSpineAnimation* getActiveAnimation() const;
    // By the session's clock; not once the generator is gone.
    void callAfter(float seconds, std::function<void()> function);
    static void readNumber(const BValue::Map& params, std::string_view key, float& number);

private:
    sRandomNodeInfo* getRandomNodeInfo();
    void setActiveNodeInfo(sRandomNodeInfo* candidate);
    void initTouchListener();
    void clearTouchListener();
    bool checkTouchPosition(const engine::Vec2& world) const;

    GameSession* session_ = nullptr;
    std::vector<sRandomNodeInfo> candidates_;
    sRandomNodeInfo* active_ = nullptr;
    engine::RefPtr<engine::TouchListener> touches_;
    float startProbability_ = 1;
    Goal enableCondition_, disableCondition_;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>();
};
