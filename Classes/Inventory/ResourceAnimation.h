#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Gui/MainGuiTypes.h"
#include "Classes/Inventory/GivenResourceType.h"
#include "engine/scene/Node.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

class IResourceAnimationController;
class ResourceAnimationListener;

// One gain on its way to its counter. It ends exactly once, and its controller then lets go of it.
class ResourceAnimation : public MSGTouchesLockProvider, public std::enable_shared_from_this<ResourceAnimation> {
public:
    // Points are in the world.
    struct Params {
        ResourceAnimationListener* listener = nullptr;
        bool fly = true; // else only the counter lights up
        eGivenResourceType type = eGivenResourceType::NONE;
        bool single = false;
        engine::Vec2 start = {}, end = {};
        engine::Vec2 control = {}; // the origin: each icon bends its way by chance
        engine::WeakPtr<engine::Node> startNode = {}, parent = {};
    };

    ResourceAnimation(IResourceAnimationController& controller, Params params) : controller_(controller), params_(std::move(params)) {}

    void run();
    void forceStop() { onResAnimFinished(); }
    // The counter; MGE_NONE where it isn't in the HUD.
    eMainGuiElementID getTargetGuiElementID() const;

private:
    using Step = engine::RefPtr<engine::FiniteTimeAction>;

    // Each answers whether something now runs that will end the flight.
    bool runResFlyAnim();
    bool runFlyAnimation(eGivenResourceType type, bool endsFlight);
    bool runTokenFlyAnim();
    bool runEnergyBurstAnim();
    bool runCollectibleFlyAnim();
    bool runUIAnim();

    engine::Node* placeAtStart(eGivenResourceType type);
    bool recalcPositionConsideringStartPointNode(const std::string& graph);
    void aimAtCounter(eGivenResourceType type);
    // The first icon lights the counter of a kind, the last one may end the flight.
    bool sendIcons(std::vector<engine::Node*> icons, eGivenResourceType type, bool endsFlight);
    engine::RefPtr<engine::IntervalAction> createIconMove(const engine::Node& icon) const;
    void onBurstAnimFinished();

    void setResourceCountUpdateEnabled(bool enabled) const;
    void lightCounter(eGivenResourceType type) const;
    // Does nothing once the flight has ended.
    Step step(std::function<void()> function);
    Step endStep() { return step([this] { onResAnimFinished(); }); }
    void onResAnimFinished();
    void setupResAnimFinishState() const;

    IResourceAnimationController& controller_;
    Params params_;
    std::map<eGivenResourceType, engine::WeakPtr<engine::Node>> nodes_;
    bool finished_ = false;
};
