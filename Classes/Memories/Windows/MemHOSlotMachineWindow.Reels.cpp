/*
 * Rolls the bars and lands them on results that storeResult has already decided and saved, so it
 * must run before a roll starts. startRollAnimation hands each bar to runScrollAction; the first
 * node to finish scrolling calls centralizeItemsInSlot, and the one that comes to rest in the
 * middle calls finalizeSlotAnimation. The actions hold references into bars_, so the nodes have to
 * be stopped before that map is cleared.
 */
#include "Classes/Memories/Windows/MemHOSlotMachineWindow.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/SceneTools/NodeMovingAnimator.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Easing.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"

#include <cmath>

using namespace memoryWindows;
using engine::call;
using engine::Node;

namespace {

const std::string copyMark = "_cp";

const struct {
    const char *roll, *reroll;
} sounds[] = {{}, {"SLOTS_ZONE", "SLOT_REROLL_2"}, {"SLOTS_MODE", "SLOT_REROLL_1"}, {"SLOTS_MODIFIER", "SLOT_REROLL_3"}}; // by eSlotBarId

float heightOf(const Node& node) { return node.getContentSize().height; }

Node* findNamed(const std::vector<Node*>& nodes, const std::string& name) {
    const auto found = std::ranges::find(nodes, name, &Node::getName);
    return found != nodes.end() ? *found : nullptr;
}

} // namespace

// --- The nodes of a bar

std::string MemHOSlotMachineWindow::getCorrectNodeName(const Node& node) { return node.getName().substr(0, node.getName().find(copyMark)); }

// Three nodes are the least. A single node 90 high with a spacing of 10 in a reel of 450 gives 450
// / 100, rounded up to 5. A column under one unit skips the division, so a height of zero is never
// divided by.
size_t MemHOSlotMachineWindow::getMinAmountOfNodesToRoll(const Bar& bar) const {
    float column = 0;
    for (const Node* node : bar.nodes) column += heightOf(*node) + bar.spacing;
    return static_cast<size_t>(std::max(column >= 1 ? std::ceil((reelTop_ - reelBottom_) / column) : 0, 3.0f));
}

// In whole rounds.
void MemHOSlotMachineWindow::addDuplicateNodes(Bar& bar, Node& reel, size_t minimum) {
    // Copied because bar.nodes grows inside the loop. With 2 originals and a minimum of 3, one
    // round adds two copies, marked _cp1 and _cp2. The bar must hold at least one node, or the
    // loop would not end.
    const std::vector<Node*> originals = bar.nodes;
    while (bar.nodes.size() < minimum)
        for (const Node* original : originals) {
            const auto copy = NodeHelper::copyNode(original, copyMark + std::to_string(bar.nodes.size() - originals.size() + 1), true);
            reel.addChild(copy);
            bar.nodes.push_back(copy.get());
        }
}

void MemHOSlotMachineWindow::removeDuplicateNodes() {
    for (const auto& [id, bar] : bars_)
        for (Node* node : bar.nodes) {
            // Originals are stopped too, since their actions refer to the bar.
            node->stopAllActions();
            if (getCorrectNodeName(*node) != node->getName()) node->removeFromParent();
        }
}

void MemHOSlotMachineWindow::enableBlurOnSlot(const Bar& bar, bool blurred) {
    for (Node* node : bar.nodes) {
        show(node, getCorrectNodeName(*node), !blurred);
        show(node, getCorrectNodeName(*node) + "_blur", blurred);
    }
}

std::string MemHOSlotMachineWindow::drawResult(const Bar& bar) {
    const std::string drawn = (bar.id == SBI_ZONE ? "zone_" : "") + simulator_.getRandomSlotID(bar.id);
    // A draw without a node on this bar falls back to the earlier result, then to the first node,
    // which is an original because copies are appended. The answer thus names a node of the bar,
    // as randomizeNodesPosition needs.
    return findNamed(bar.nodes, drawn) ? drawn : findNamed(bar.nodes, bar.result) ? bar.result : bar.nodes.front()->getName();
}

Node* MemHOSlotMachineWindow::randomizeNodesPosition(const Bar& bar) {
    Node* chosen = findNamed(bar.nodes, bar.shown);
    std::vector<Node*> column = bar.nodes;
    std::ranges::shuffle(column, engine::randomEngine());
    // The chosen node trades places with the one the shuffle put first. From a centre of 150, with
    // nodes 90 high and a spacing of 10, the column then stands at 150, 250, 350 and so on.
    std::iter_swap(column.begin(), std::ranges::find(column, chosen));
    float y = centre();
    for (Node* node : column) {
        node->setVisible(node == chosen || isRolling_);
        node->setPositionY(y);
        y += heightOf(*node) + bar.spacing;
    }
    return chosen;
}

float MemHOSlotMachineWindow::getLastNodePosition(const Bar& bar) {
    const Node* top = std::ranges::max(bar.nodes, {}, &Node::getPositionY);
    return top->getPositionY() + heightOf(*top) + bar.spacing;
}

// --- Rolling

void MemHOSlotMachineWindow::startRollAnimation(eSlotBarId only) {
    isRolling_ = !bars_.empty();
    for (auto& [id, bar] : bars_) {
        if (only != SBI_NONE && only != id) continue;
        playSpecSound(SSG_GUI, only == SBI_NONE ? sounds[id].roll : sounds[id].reroll);
        runScrollAction(bar);
    }
}

// Until the last bar of the opening roll has landed, isResultReady_ is false and each bar keeps
// its own timing, landing included.
sSlotBarParams MemHOSlotMachineWindow::timingOf(const Bar& bar) const { return DataManager::getInstance().getSingleSlotParams(isResultReady_ ? SBI_REROLL : bar.id); }

void MemHOSlotMachineWindow::runScrollAction(Bar& bar) {
    const sSlotBarParams timing = timingOf(bar);
    const auto scroll = [&](float seconds, bool accelerating) {
        const auto animator = NodeMovingAnimator::create(bar.id, seconds, reelBottom_, bar.spacing, timing.moveSpeedFast, timing.moveSmoothing, accelerating);
        animator->setGetLastElementPosFunc([&bar](int, float& y) { y = getLastNodePosition(bar); });
        return animator;
    };
    bar.isRolling = true;
    randomizeNodesPosition(bar);
    for (Node* node : bar.nodes) {
        node->stopAllActions();
        node->runAction(engine::sequence(scroll(timing.slowDuration, true), call([&bar] { enableBlurOnSlot(bar, true); }), scroll(timing.actionDuration, false),
                                         call([this, &bar] { centralizeItemsInSlot(bar); })));
    }
}

// --- Landing

// By the first of its nodes to arrive.
void MemHOSlotMachineWindow::centralizeItemsInSlot(Bar& bar) {
    if (std::exchange(bar.landingStarted, true)) return;
    bar.shown = bar.drawn;
    const Node* target = randomizeNodesPosition(bar);
    if (bar.result != bar.drawn) target = putReplacementAbove(bar, target);
    bar.shown = bar.result;
    // The whole column moves by this distance. With the centre at 150 and a replacement at 450 it
    // is -300; without a replacement the target is already in the middle, the way is 0 and just
    // the bounce is seen.
    const float way = centre() - target->getPositionY();
    const sSlotBarParams timing = timingOf(bar);
    enableBlurOnSlot(bar, false);
    for (Node* node : bar.nodes) {
        const engine::Vec2 rest = node->getPosition() + engine::Vec2(0, way);
        const auto overshoot = engine::moveTo(timing.bounceStartDuration, rest + engine::Vec2(0, timing.bounceDistance));
        node->stopAllActions();
        node->runAction(engine::sequence(engine::eased({engine::Ease::PowerOut, timing.easeRate > 0 ? timing.easeRate : 1}, overshoot),
                                         engine::delay(timing.bounceDelayDuration), engine::moveTo(timing.bounceEndDuration, rest),
                                         call([this, &bar, node, target] { if (node == target) finalizeSlotAnimation(bar, target); })));
    }
}

// What has just been unlocked is shown off; and every second reroll gives something other than what was drawn.
const Node* MemHOSlotMachineWindow::findReplacement(const Bar& bar, Name drawn) const {
    const std::string reward = loadShared("REWARDS_NEW")[getSlotBarNameFromId(bar.id)].getString();
    if (const Node* unlocked = reward.empty() ? nullptr : findNamed(bar.nodes, DataManager::getNodeNameFromRewardString(reward))) return unlocked;
    if (!bar.isRerollable || bar.resultStreak != 2) return nullptr;
    // Names are compared without the copy mark, so a copy of the drawn node does not pass for
    // something else.
    return *std::ranges::find_if(bar.nodes, [&](const Node* node) { return getCorrectNodeName(*node) != drawn; });
}

// The reel glides on to it, past what was drawn.
Node* MemHOSlotMachineWindow::putReplacementAbove(const Bar& bar, const Node* drawn) {
    Node* replacement = findNamed(bar.nodes, bar.result);
    float y = getLastNodePosition(bar);
    // The replacement trades heights with the lowest of the nodes listed ahead of the drawn one.
    // If the drawn one is first in the list, it goes on top of the column instead.
    if (const std::ranges::subrange before(bar.nodes.begin(), std::ranges::find(bar.nodes, drawn)); !before.empty()) {
        Node* next = std::ranges::min(before, {}, &Node::getPositionY);
        y = next->getPositionY();
        next->setPositionY(replacement->getPositionY());
    }
    replacement->setPositionY(y);
    return replacement;
}

void MemHOSlotMachineWindow::storeResult(Bar& bar) {
    const std::string drawn = bar.drawn = drawResult(bar);
    const Node* other = findReplacement(bar, drawn);
    const std::string result = other ? getCorrectNodeName(*other) : drawn;
    // findReplacement has to read the streak before this changes it. With nothing newly unlocked,
    // the first reroll keeps its draw and raises the streak from 1 to 2, the second is replaced
    // and sets it back to 1, and the third keeps its draw again.
    if (isResultReady_ && bar.isRerollable) bar.resultStreak = drawn == result ? bar.resultStreak + 1 : 1;
    if (bar.rerollAttempts > 0) sendRerollMetric(bar, result);
    bar.result = result;
    applyResult(bar);

    BValue::Map results = loadShared("SM_RESULT");
    // The saved map also holds the other bars' results, so it is loaded and written back with one
    // entry changed.
    results[getSlotBarNameFromId(bar.id)] = result;
    profile().setValueToTag("MEMORIES", "SM_RESULT", results);
    profile().setBoolToTag("MEMORIES", "SM_RESET", false);
    MemoriesManager::saveNewUnlockedContent(getSlotBarNameFromId(bar.id), "");
}

void MemHOSlotMachineWindow::finalizeSlotAnimation(Bar& bar, const Node* landed) {
    for (Node* node : bar.nodes) node->setVisible(node == landed);
    bar.isRolling = bar.landingStarted = false;
    isRolling_ = std::ranges::any_of(bars_, [](const auto& entry) { return entry.second.isRolling; });
    // The last landing marks the results as ready and frees the buttons together. While another
    // bar still rolls, a rerolled bar gets back its own button alone, and in the opening roll
    // nothing is enabled yet.
    if (!isRolling_) setButtonsEnabled(isResultReady_ = true);
    else if (isResultReady_ && bar.rerollButton) bar.rerollButton->setEnabled(true);
    if (bar.id == SBI_ZONE) giveTutorialTime();
}
