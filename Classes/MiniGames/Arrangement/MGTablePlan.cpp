#include "Classes/MiniGames/Arrangement/MGTablePlan.h"

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"

using engine::Vec2;
using sessions::profile;

namespace {

constexpr int unplaced = -1, liftedZ = 100;
constexpr float secondsPerScreenHeight = 0.375f;

std::string nameOf(int seat) { return seat == MGTablePlan::centre ? "center" : std::to_string(seat); }
std::string seatKey(const engine::Node& card) { return card.getName() + "_POS"; }

} // namespace

// --- Opening

void MGTablePlan::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    for (int number = 1; number <= seatCount; ++number)
        if (Node* card = nodeOf("tokken_" + std::to_string(number)))
            tokens_.push_back({card, number, profile().getSessionInt(seatKey(*card), unplaced), card->getLocalZ()});
    if (tokens_.empty()) return engine::logError("[MGTablePlan] %s has no cards", sceneID.c_str());

    for (sDragNodeInfo& token : tokens_) {
        if (token.seat < centre || token.seat > seatCount) token.seat = drawFreeSeat();
        profile().setSessionInt(seatKey(*token.node), token.seat);
        token.node->setPosition(placeOf(token.seat));
        enable("cr_" + token.node->getName());
    }
    checkWinConditions(); // the last card may have been on its way when the game stopped
}

int MGTablePlan::drawFreeSeat() const {
    int seat = 0;
    do seat = engine::randomInt(1, seatCount);
    while (std::ranges::count(tokens_, seat, &sDragNodeInfo::seat) > 0);
    return seat;
}

MGTablePlan::sDragNodeInfo* MGTablePlan::tokenOn(int seat) {
    const auto token = std::ranges::find(tokens_, seat, &sDragNodeInfo::seat);
    return token == tokens_.end() ? nullptr : &*token;
}

Vec2 MGTablePlan::placeOf(int seat) const { return getNodePos("cr_pos_" + nameOf(seat)); }
Vec2 MGTablePlan::onTable(const Touch& touch) const { return getContainer()->getContainerNode()->convertToNodeSpace(touch.location); }

int MGTablePlan::seatAt(const Vec2& point, int otherwise) const {
    const Vec2 world = getContainer()->getContainerNode()->convertToWorldSpace(point);
    for (int seat = centre; seat <= seatCount; ++seat)
        if (const Node* zone = nodeOf("cr_dest_" + nameOf(seat)); zone && engine::Rect({}, zone->getContentSize()).contains(zone->convertToNodeSpace(world))) return seat;
    return otherwise;
}

// --- Dragging

void MGTablePlan::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    const auto token = std::ranges::find_if(tokens_, [&](const sDragNodeInfo& each) { return catcher->getName() == "cr_" + each.node->getName(); });
    if (token == tokens_.end() || dragged_) return;
    dragged_ = &*token;
    token->isAtRest = false;
    token->node->stopAllActions();
    token->node->setLocalZ(liftedZ);
    playAnySound("CARD_UP", 1, 3);
}

void MGTablePlan::onCatcherMoved(QVCatcherNode*, Touch* touch, Event*) {
    if (dragged_) dragged_->node->setPosition(onTable(*touch));
}

// The middle of the table holds any number of cards; elsewhere the one that sits there goes where this one came from.
void MGTablePlan::onCatcherClickUp(QVCatcherNode*, Touch* touch, Event*) {
    sDragNodeInfo* token = std::exchange(dragged_, nullptr);
    if (!token) return;
    const Sequel check = [this] { checkWinConditions(); };
    const int seat = seatAt(onTable(*touch), token->seat);
    if (sDragNodeInfo* pushed = seat != centre && seat != token->seat ? tokenOn(seat) : nullptr) {
        pushed->node->setLocalZ(liftedZ - 1);
        moveTokkenToNewPos(*pushed, token->seat, check);
        playAnySound("CARD_SLIDE", 1, 2);
    } else {
        playAnySound("CARD_DOWN", 1, 3);
    }
    token->node->setPosition(placeOf(seat));
    moveTokkenToNewPos(*token, seat, check);
}

void MGTablePlan::moveTokkenToNewPos(sDragNodeInfo& token, int seat, const Sequel& arrived) {
    token.seat = seat;
    token.isAtRest = false;
    profile().setSessionInt(seatKey(*token.node), seat);
    const float seconds = token.node->getPosition().distance(placeOf(seat)) / sessions::screenSize().height * secondsPerScreenHeight;
    const auto land = [this, &token, arrived] {
        token.isAtRest = true;
        token.node->setLocalZ(token.zOrder + (token.seat == centre ? ++parked_ : 0)); // the last one parked lies on top
        arrived();
    };
    token.node->stopAllActions();
    token.node->runAction(engine::sequence(engine::moveTo(seconds, placeOf(seat)), engine::call(land)));
}

// --- Winning and skipping

void MGTablePlan::checkWinConditions() {
    const auto areSeated = [this](bool mirrored) {
        return std::ranges::all_of(tokens_, [=](const sDragNodeInfo& token) { return token.isAtRest && token.seat == getWinSeat(token.number, mirrored); });
    };
    if (!isMGComplete() && (areSeated(false) || areSeated(true))) win();
}

void MGTablePlan::win() {
    MGCompleteFinishCondition();
    act("back", "action");
    playSound("TABLE_WIN_ANIM");
    runAfter(1.5f, leaving());
}

void MGTablePlan::moveNextTokkenToPos(size_t remaining) {
    if (remaining == 0) return win();
    sDragNodeInfo& token = tokens_[remaining - 1];
    token.node->setLocalZ(liftedZ);
    playAnySound("CARD_SLIDE", 1, 2);
    moveTokkenToNewPos(token, getWinSeat(token.number, false), [this, remaining] { moveNextTokkenToPos(remaining - 1); });
}

const SceneLogic<MGTablePlan> tablePlan{"MG_TABLE_PLAN", {"DEFAULT", "RED"}};
