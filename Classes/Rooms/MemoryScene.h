#pragma once

// All that a room of a memory includes, beside its location's header. Not for headers.

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/Scripts/ActSaved.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/skeleton/Skeleton.h"

// A location as someone remembers it. One script serves all acts of the memory, and all of its modes.
// Whoever overrides a hook that has a body here calls it too.
template <class Location> class MemoryScene : public Location {
protected:
    using Name = ScriptWords::Name;

    // The room's opening, after which its story goes on. Under an act's title card both wait: this until the card begins to hide.
    virtual void setUpScene() {}

    static MemoriesManager& memories() { return MemoriesManager::getInstance(); }

    bool isAct(int number) const {
        return this->getSessionSceneModeID().starts_with(memories().getCurrentMemID()) && memories().getCurrentActID() == "ACT_" + std::to_string(number);
    }

    // Reports the act's end point, and leaves as soon as that has arrived: a quest may hold it back.
    void finishAct() {
        if (actLeft_) return;
        Location::report(endPoint());
        leaveIfEnded();
    }

    // On the last page of the act's last comic, in place of the base: the next title card takes over from there.
    void finishActWith(Name cutscene) {
        Location::report(cutscene + "@END");
        LCSessionLogic::onCSEnded(cutscene);
        finishAct();
    }

    static bool isTitleCardRunning() { return hud() && !hud()->getCurrentlyRunningTransitionID().empty(); }

    // For a node that is to follow a part of a skeleton.
    const engine::SkeletonBone* boneOfSlot(const ScriptWords::Thing& thing, Name slot) const {
        const auto* animation = dynamic_cast<const BSpineAnimation*>(this->nodeOf(thing));
        const engine::SkeletonSlot* found = animation ? animation->getSkeleton()->findSlot(slot) : nullptr;
        return found ? &found->getBone() : nullptr;
    }

    void onLCLogicOpened() override {
        if (memories().isMemTransitionRunning()) return;
        setUpOnce();
        this->continueStory();
        // The game was closed while a quest held the act's end back.
        if (Location::after(endPoint())) this->runAfter(0, [this] { leaveIfEnded(); });
    }

    void onTransitionEffectHideBegin(Name effect) override {
        if (effect == "TT_MEM_START") setUpOnce();
        Location::onTransitionEffectHideBegin(effect);
    }

    void onTransitionEffectFinish(Name effect) override {
        if (effect != "TT_MEM_START" || actLeft_) return;
        setUpOnce();
        this->continueStory();
    }

    void onStoryPointReached(Name point) override {
        Location::onStoryPointReached(point);
        if (!actLeft_ && point == endPoint()) this->runAfter(0, [this] { leaveIfEnded(); });
    }

private:
    static std::string endPoint() { return MemoriesManager::actStateKey(memories().getCurrentMemID(), memories().getCurrentActID(), "END"); }

    void setUpOnce() {
        if (!std::exchange(isSetUp_, true)) setUpScene();
    }

    // On the way out it is for the next room to leave.
    void leaveIfEnded() {
        if (actLeft_ || this->isBeingLeft() || Location::before(endPoint())) return;
        actLeft_ = true;
        this->lockContinueStory("ACT_LEFT"); // the room lingers for a moment, while the next act or the story is already on
        memories().finishMemoriesAct();
    }

    bool isSetUp_ = false, actLeft_ = false;
};
