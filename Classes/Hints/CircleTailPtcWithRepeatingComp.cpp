#include "Classes/Hints/CircleTailPtcWithRepeatingComp.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Hints/HintBoards.h"
#include "Classes/Hints/HintTail.h"
#include "Classes/Hints/ZoomOutComp.h"
#include "Classes/SceneTools/SessionZoomerNode.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModulePolygons.h"

#include <numeric>

using namespace engine;

CircleTailPtcWithRepeatingComp::CircleTailPtcWithRepeatingComp()
    : HintVisualComponentBase(HINT_COMP_CIRCLE_TAIL), AudioProvider(AudioManager::getInstance()) {}

RefPtr<CircleTailPtcWithRepeatingComp> CircleTailPtcWithRepeatingComp::create() {
    return RefPtr<CircleTailPtcWithRepeatingComp>::adopt(new CircleTailPtcWithRepeatingComp);
}

Vec2 CircleTailPtcWithRepeatingComp::getHintPosForNode(Node* node) {
    if (!node) return {};
    NModulePolygons* polygons = BGDHelper::getModulePolygons(node, false);
    for (const char* name : {"HINT", "POLY"}) {
        if (!polygons || !polygons->isPolyExists(name) || polygons->getPoly(name).empty()) continue;
        const BGDPoly& points = polygons->getPoly(name);
        return node->convertToWorldSpace(std::accumulate(points.begin(), points.end(), Vec2()) / static_cast<float>(points.size()));
    }
    return node->convertToWorldSpace(node->getContentSize().toVec() / 2);
}

HintVisualComponentBase::Ptr CircleTailPtcWithRepeatingComp::doVisualPreparation() {
    if (Node* object = getAssociatedNode()) hintBoards::provide(*getAssociatNodeContainer(), *object);
    const SessionZoomerNode* zoomer = getGameSession() ? getGameSession()->getSessionZoomerNode() : nullptr;
    return zoomer && zoomer->isSessionZoomed() ? ZoomOutComp::create() : nullptr;
}

void CircleTailPtcWithRepeatingComp::onStartExecuting() {
    Node* parent = getComponentParentOverSession();
    Node* object = getAssociatedNode();
    if (!parent || !object) return;
    const Vec2 target = getHintPosForNode(object);
    const float flight = HintTail::launch(*parent, target, nullptr, !soundsEnabled_);
    parent->runAction(sequence(delay(flight + 4.5), removeSelf()));

    if (const auto circle = HintTail::createCircle(*parent, target, 0.4f)) {
        const auto light = [this, circle = circle.get()] {
            circle->resumeAnimation();
            if (soundsEnabled_) playSpecSound(SSG_GUI, "HINT_ROUND");
        };
        circle->setEmitterPositionMode(EPM_PARTICLES_AND_EMITTER);
        circle->runAction(sequence(delay(flight * 1.25), call(light), delay(flight + 2.5), scaleBy(0.001, 0.7f, 0.7f), call(light)));
    }
    Node* board = getAssociatNodeContainer()->getCreatedChessBoardNode(object->getName());
    if (board && (board->getCustomID().empty() || board->getCustomID() == "true")) hintBoards::show(board);
}
