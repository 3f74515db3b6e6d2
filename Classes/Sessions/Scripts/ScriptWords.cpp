#include "Classes/Sessions/Scripts/ScriptWords.h"

#include "Classes/Hints/InterestPointsManager.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/AnimTrackedLockModule.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/nodes/BSpineAnimation.h"

using namespace sessions;
using engine::Node;

ScriptWords::Thing ScriptWords::cu(Name name) {
    Thing thing(name);
    thing.isInCloseup = true;
    return thing;
}

Node* ScriptWords::nodeOf(const Thing& thing) const {
    if (thing.name.empty()) return thing.node;
    return thing.isInCloseup ? getCUNode(thing.name) : getNode(thing.name);
}

std::string ScriptWords::firstOf(Cases cases) {
    for (const auto& [applies, name] : cases)
        if (applies) return name;
    return {};
}

// --- The story, and what is remembered

bool ScriptWords::after(std::string_view point) { return story().isPointReached(point); }

void ScriptWords::report(Name point) { story().notifyStoryPointReached(point); }

bool ScriptWords::reportOnce(Name point) {
    if (after(point)) return false;
    report(point);
    return true;
}

bool ScriptWords::once(const Flag& flag) {
    if (flag) return false;
    flag.set();
    return true;
}

void ScriptWords::finish(const Deed& deed) {
    for (const char* hint : deed.hints)
        if (hint) completeHint(deed.interestPoint, hint);
    deed.finished.set();
}

void ScriptWords::completeHint(Name interestPoint, Name hint) { InterestPointsManager::getInstance().setHintCompleted(interestPoint, hint); }

// --- Nodes and catchers

void ScriptWords::setShown(const Thing& thing, bool shown) {
    if (Node* node = nodeOf(thing)) node->setVisible(shown);
}

Node* ScriptWords::shown(const Thing& thing) {
    Node* node = nodeOf(thing);
    show(node);
    return node;
}

void ScriptWords::setEnabled(const Thing& catcher, bool enabled) {
    const std::string name = catcher.node ? catcher.node->getName() : catcher.name;
    if (catcher.isInCloseup || (catcher.node && getCUCatcher(name) == catcher.node)) setCUCatcherEnabled(name, enabled);
    else setCatcherEnabled(name, enabled);
}

void ScriptWords::enableGestures(const Thing& catcher) {
    if (auto* given = dynamic_cast<QVCatcherNode*>(catcher.node)) given->enableAllGestures();
    else if (catcher.isInCloseup) enableCUCatcherGestures(catcher.name);
    else enableCatcherGestures(catcher.name);
}

// --- Tracks

// At once, also on a skeleton that would let its running track end first.
engine::TrackEntry* ScriptWords::startTrack(Node* node, Name track, bool looped, int index) {
    const engine::RefPtr<BSpineAnimation> skeleton(dynamic_cast<BSpineAnimation*>(node));
    if (!skeleton || !getContainer() || track.empty()) return nullptr;
    if (index >= 0) {
        runMixedSpineAnimation(node, track, index, looped);
    } else {
        const bool mixes = skeleton->isGlobalMixEnabled();
        skeleton->setIsGlobalMixEnabled(false);
        runSpineAnimation(node, track, looped);
        skeleton->setIsGlobalMixEnabled(mixes);
    }
    engine::TrackEntry* entry = skeleton->getCurrent(std::max(index, 0));
    return entry && entry->getAnimation().name == track ? entry : nullptr;
}

Playing ScriptWords::play(const Thing& skeleton, Name track) { return play(skeleton, track, -1); }

Playing ScriptWords::play(const Thing& skeleton, Name track, int index) {
    Node* node = nodeOf(skeleton);
    return {*this, node, startTrack(node, track, false, index)};
}

Playing ScriptWords::act(const Thing& thing, Name track) {
    Node* node = getContainer() ? nodeOf(thing) : nullptr;
    return {*this, node, track, playActionTrack(node, track)};
}

void ScriptWords::stopTrack(Node* node, Name track) {
    views().stopActionTrack(node, track);
    if (auto* locks = AnimTrackedLockModule::of(node, GNM_ACTION_TRACK_LOCK)) locks->onTrackEnd(track);
}
