#include "Classes/Sessions/Scripts/Playing.h"

#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/skeleton/AnimationState.h"

using engine::Node;
using engine::RefPtr;
using engine::TrackEventKind;

// Looks after the track every frame, from the script's container: so it pauses and goes with that.
class Playing::Watch : public engine::RefCounted {
public:
    static RefPtr<Watch> start(GameContainer& container, Node& node, const std::string& track) {
        static unsigned count = 0;
        const auto watch = RefPtr<Watch>::adopt(new Watch);
        watch->node_ = &node;
        watch->lockName = node.getName() + "_" + track + "_PLAYS";
        Node* owner = container.getContainerNode();
        const std::string key = "track_" + std::to_string(++count);
        owner->schedule(key, [watch, owner, key](float) { watch->look(*owner, key); });
        return watch;
    }

    static void hear(engine::AnimationState&, TrackEventKind kind, engine::TrackEntry& entry, const engine::SkeletonEvent*) {
        auto* watch = static_cast<Watch*>(entry.userObject.get());
        if (!watch) return;
        watch->completed_ |= kind == TrackEventKind::Complete;
        watch->cutShort_ |= kind == TrackEventKind::End;
    }

    std::string lockName;
    RefPtr<engine::Action> action;
    std::vector<std::function<void()>> unlocks, sequels;

private:
    void look(Node& owner, std::string key) {
        const bool isOver = completed_ || (action && action->isDone()) || !node_ || !node_->isRunning();
        if (!isOver && !cutShort_ && !(action && !action->getTarget())) return;
        const RefPtr<Watch> self(this);
        const RefPtr<Node> alive(&owner);
        owner.unschedule(key);
        for (const auto& unlock : unlocks) unlock();
        if (!isOver) return;
        for (const auto& sequel : sequels) sequel();
    }

    engine::WeakPtr<Node> node_;
    bool completed_ = false, cutShort_ = false;
};

Playing::Playing(GameContainerDelegate& script, Node* node, engine::TrackEntry* entry) : script_(script), node_(node) {
    if (!entry) return;
    seconds_ = entry->getAnimationEnd() - entry->getAnimationStart();
    watch_ = Watch::start(*script.getContainer(), *node, entry->getAnimation().name);
    entry->userObject = watch_.get();
    entry->callback = Watch::hear;
}

Playing::Playing(GameContainerDelegate& script, Node* node, const std::string& track, engine::Action* action) : script_(script), node_(node) {
    if (!action) return;
    seconds_ = sessions::durationOf(action);
    watch_ = Watch::start(*script.getContainer(), *node, track);
    watch_->action = RefPtr<engine::Action>(action);
}

Playing::~Playing() = default;

Playing& Playing::locked() {
    if (!watch_) return *this;
    if (sessions::hud()) sessions::hud()->cancelInventoryItemDragging();
    for (GameContainer* container = script_.getContainer(); container; container = container->getNextContainer()) {
        container->addTouchLock(watch_->lockName);
        watch_->unlocks.push_back([container, node = engine::WeakPtr<Node>(container->getContainerNode()), name = watch_->lockName] {
            if (node) container->delTouchLock(name);
        });
    }
    return *this;
}

Playing& Playing::hudLocked() {
    if (!watch_) return *this;
    script_.lockMainGui();
    watch_->unlocks.push_back([&script = script_] { script.unlockMainGui(); });
    return *this;
}

Playing& Playing::thenLoop(const std::string& track) {
    return then([&script = script_, node = node_, track] { script.runSpineAnimation(node.get(), track, true); });
}

Playing& Playing::then(std::function<void()> sequel) {
    if (watch_) watch_->sequels.push_back(std::move(sequel));
    else sequel();
    return *this;
}
