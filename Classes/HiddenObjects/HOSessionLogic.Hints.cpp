#include "Classes/HiddenObjects/HOSessionLogic.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Hints/CircleTailPtcWithRepeatingComp.h"
#include "Classes/Metrics/MetricType.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"

using namespace sessions;
using engine::Node;

std::string HOSessionLogic::getHintIDForNode(const Node* node) { return node ? "hint_to_" + node->getCustomID() + "_" + node->getName() : ""; }

HOSessionLogic::sHintData HOSessionLogic::createHintData(eHintVisualType type, Node* node) {
    return node ? sHintData{getHintIDForNode(node), type, node} : sHintData();
}

void HOSessionLogic::interruptHintToNode(const Node* node) {
    if (node) interruptHintComponent(getHintIDForNode(node));
}

void HOSessionLogic::generateInteractiveHintMetric(const std::string& action) const {
    reportMetric(eMetricType::HO_INTERACTIVE_ACTION_HINT, {{"interactive_action", action}});
}

bool HOSessionLogic::generateHint() {
    if (HintsServiceBase::generateHint()) return true;
    if (!getCU()) return false;
    runAfter(closeCUInternal() + 0.1f, [this] { generateHint(); });
    return true;
}

// --- What to point at

void HOSessionLogic::generateHintsDataToVisualization(Hints& hints) {
    if (!mode_) return;
    const GameCloseup* closeup = getCU();
    if (closeup) generateHintsDataForCUInteractiveObjBeforeAutoGenerateHint(closeup->getName(), hints);
    else generateHintsDataForInteractiveObjBeforeAutoGenerateHint(hints);

    const bool isInScene = mode_->getCurContainerName().empty();
    if (hints.empty()) addObjectHints(hints);
    if (hints.empty() && isInScene) addCloseupHint(hints, CloseupWith::SomethingListed);
    if (!hints.empty()) return;

    if (closeup) generateHintsDataForCUInteractiveObjAfterAutoGenerateHintFailed(closeup->getName(), hints);
    else generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(hints);
    // What is asked for may come out of something that is worked there.
    if (hints.empty() && isInScene) addCloseupHint(hints, CloseupWith::Anything);
}

void HOSessionLogic::addObjectHint(const std::string& object, Node* node, Hints& hints) {
    hints.push_back(createHintData(HVT_CIRCLE, node));
    reportMetric(eMetricType::HO_ITEM_HINT, {{"ho_item_id", getSessionSceneID() + "|" + object}});
}

void HOSessionLogic::addObjectHints(Hints& hints) {
    for (const sGHObjInfo* object : mode_->getHintGHObjInfoVec())
        if (!object->instances.empty()) addObjectHint(object->info.id, object->instances.front()->getVisualNode(), hints);
}

// The touches alone may be off, for the lesson that has the player ask for this very hint.
bool HOSessionLogic::isCloseupOnOffer(const std::string& closeup) const {
    const auto* catcher = nodeOf<QVCatcherNode>(catcherOf(closeup));
    return catcher && catcher->isVisible();
}

void HOSessionLogic::addCloseupHint(Hints& hints, CloseupWith content) {
    const auto closeup = std::ranges::find_if(closeupContainerNames_, [&](const std::string& name) {
        return isCloseupOnOffer(name) && (content == CloseupWith::Anything || mode_->isThereRecordedNonTakenItemsInContainer(name));
    });
    if (closeup == closeupContainerNames_.end()) return;
    const std::string id = dataHelper::upperCase(*closeup);
    if (isGenerateHitToOpenCU(id)) reportMetric(eMetricType::HO_OPEN_CU_HINT, {{"cu_name", getSessionSceneID() + "|" + id}});
    else onGenerateHitOverCONotForOpenCU(id);
    if (Node* catcher = nodeOf(catcherOf(*closeup))) hints.push_back(createHintData(HVT_CIRCLE, catcher));
}

Node* HOSessionLogic::getNodeToHint(const std::string& name) const {
    if (!mode_) return nullptr;
    const sGHObjInfo* object = mode_->getHintGHObjInfo(name);
    if (!object || object->instances.size() != 1) object = mode_->getGHObjInfo(name);
    if (!object) return nullptr;
    if (object->containerName == mode_->getCurContainerName()) return object->instances.size() == 1 ? object->instances.front()->getVisualNode() : nullptr;
    return mode_->getCurContainerName().empty() && isCloseupOnOffer(object->containerName) ? nodeOf(catcherOf(object->containerName)) : nullptr;
}

// --- Showing it

HOSessionLogic::Strings HOSessionLogic::getParentsNamesRegardingToContainerNode(const Node* node, const Node* container) {
    Strings path;
    for (; node && container && node != container; node = node->getParent()) {
        // A clipping node keeps its children in a nameless one.
        if (node->getName().empty()) {
            node = node->getParent();
            if (!node || node->getTypeID() != NT_CLIPPING_NODE) return {};
        }
        path.insert(path.begin(), node->getName());
    }
    return node ? path : Strings();
}

void HOSessionLogic::generateHintIDAndVisualComponents(std::string&, HintComponents& components) {
    if (!getSession()) return;
    if (!profile().getSessionBool("HINT_USED", false)) profile().setSessionBool("HINT_USED", true);
    Hints hints;
    generateHintsDataToVisualization(hints);

    // Of several circles only the one nearest to the button is heard.
    CircleTailPtcWithRepeatingComp* heard = nullptr;
    float nearest = 0;
    for (const sHintData& hint : hints)
        for (const GameContainer* container = getSession()->getLastContainer(); container; container = container->getPrevContainer()) {
            const Strings path = getParentsNamesRegardingToContainerNode(hint.node, container->getContainerNode());
            if (path.empty()) continue;
            const auto circle = CircleTailPtcWithRepeatingComp::create();
            circle->setContainerNodeName(container->getContainerNode()->getName());
            circle->setAssociatedNodeParents(path);
            circle->setName(hint.id);
            circle->setSoundsEnabled(false);
            components.push_back(circle);

            const float distance = hud() ? hint.node->getParent()->convertToWorldSpace(hint.node->getPosition()).distance(hud()->getHintBtnWorldPos()) : 0;
            if (!heard || distance < nearest) std::tie(heard, nearest) = std::pair(circle.get(), distance);
            break;
        }
    if (heard) heard->setSoundsEnabled(true);
}
