#include "Classes/MiniGames/Circuits/MGNetworkLogIn.h"

#include "Classes/Data/ValueFields.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Log.h"
#include "engine/input/Events.h"

#include <algorithm>
#include <utility>

using namespace sessions;
using engine::Node;
using engine::Vec2;

namespace {

const SceneLogic<MGNetworkLogIn> networkLogIn{"MG_NETWORK_LOGIN", {"DEFAULT"}};

constexpr Saved<MGNetworkLogIn::eNetworkState> savedState{"NETWORK_STATE"};
constexpr Saved<int> levelOneTurns{"LEVEL_ONE_FINISH"}, levelTwoTurns{"LEVEL_TWO_FINISH"};
constexpr const char *wrongColorSign = "node_wrong_col", *wrongDirectionSign = "node_wrong_dir";

// A letter for each piece: "0" as the level has it, else "0" plus its mask.
std::string rowKey(const std::string& level, int row) { return "STATE_" + level + "_row_" + std::to_string(row); }

} // namespace

// --- Stages

void MGNetworkLogIn::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    rows_ = static_cast<int>(number("rows_max"));
    cols_ = std::max(0, static_cast<int>(number("cols_max")));
    greenNode_ = nodeOf("fingerprint_stage/clipping_finger/green");
    if (greenNode_) greenStartY_ = greenNode_->getPositionY();

    initSave();
    switchNetworkState(savedState, true);
    listenToTouches("background", {.began = [this](Touch& touch) { return onTouchBegan(touch); },
                                   .moved = [this](Touch& touch) { onTouchMoved(touch); },
                                   .ended = [this](Touch&) { onTouchEnded(); }});
}

float MGNetworkLogIn::number(std::string_view key) const { return numberOf(getSessionParam(key)); }

void MGNetworkLogIn::initSave() const {
    for (const std::string level : {"tpl_1", "tpl_2"})
        if (once(Flag{("SAVE_" + level + "_INITED").c_str()}))
            for (int row = 0; row < rows_; ++row) profile().setSessionString(rowKey(level, row), std::string(static_cast<size_t>(cols_), '0'));
}

void MGNetworkLogIn::switchNetworkState(eNetworkState state, bool withViews) {
    networkState_ = state;
    setEnabled("cr_fingerprint", state == NETWORK_FINGERPRINT);
    if (withViews) {
        setShown("fingerprint_stage", state == NETWORK_FINGERPRINT);
        setShown("tpl_1", state == NETWORK_TPL_1);
        setShown("tpl_2", state == NETWORK_TPL_2);
    }
    if (state == NETWORK_FINGERPRINT) playSound("MG_NETW_LOG_START");
    if (!isLevelShown()) return;
    changeElementsTpl();
    loadElements();
    drawConnect(false);
}

void MGNetworkLogIn::onAnimateSceneAppearanceEnded() {
    MGSessionLogic::onAnimateSceneAppearanceEnded();
    if (isLevelShown()) checkLevel(); // it may have been left during its last turn
}

// The next level is built while its transition shows; after the last stage the game ends.
void MGNetworkLogIn::leaveStage(Name stage) {
    setInputLocked(true);
    act(stage, "hide").then([this] {
        hide("fingerprint_stage", "tpl_1", "tpl_2");
        if (isMGComplete()) {
            act("transition_3", "show").then(leaving());
            return;
        }
        playSound("MG_NETW_LOG_CONNECT_PROBLEM");
        switchNetworkState(savedState, false);
        act("transition_" + std::to_string(networkState_), "show").then([this] { act(getTplName(), "show").then([this] { setInputLocked(false); }); });
    });
}

void MGNetworkLogIn::setInputLocked(bool locked) {
    locked ? lockTouches() : unlockTouches();
    if (hud()) locked ? hud()->lockGuiElement(MGE_BTN_SKIP) : hud()->unlockGuiElement(MGE_BTN_SKIP);
}

void MGNetworkLogIn::reportLevelFinishMetric() const {
    if (networkState_ == NETWORK_TPL_1) reportCount(eMetricType::MG_NETWORK_LOGIN_LEVEL_ONE_FINISH, levelOneTurns);
    if (networkState_ == NETWORK_TPL_2) reportCount(eMetricType::MG_NETWORK_LOGIN_LEVEL_TWO_FINISH, levelTwoTurns);
}

void MGNetworkLogIn::runMGSkipBehavior() {
    if (!isLevelShown()) return fingerprintEnd();
    updateCrossSound(false);
    leaveStage(getTplName());
    reportLevelFinishMetric();
}

// The HUD outlives the game.
void MGNetworkLogIn::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (hud()) hud()->unlockGuiElement(MGE_BTN_SKIP);
    updateCrossSound(false);
}

// --- Touches

bool MGNetworkLogIn::onTouchBegan(const Touch& touch) {
    // Only the scanner's catcher, which hears first, begins a scan.
    if (!isLevelShown()) return scanner_ == Scanner::Scanning;
    for (const auto& [place, element] : elements_)
        if (element.rect.contains(element.cell->getParent()->convertToNodeSpace(touch.location))) {
            if (!grid_.pieces.at(place).rotatable || rotatingElement_.value_or(place) != place) return false;
            pressedElement_ = place;
            return true;
        }
    return false;
}

void MGNetworkLogIn::onTouchMoved(const Touch& touch) {
    if (isLevelShown()) return;
    touch.start.distance(touch.location) > number("fingerprint_max_dist") ? fingerprintRollback() : fingerprintVerification();
}

void MGNetworkLogIn::onTouchEnded() {
    if (!isLevelShown()) return fingerprintRollback();
    if (const auto place = std::exchange(pressedElement_, {}); place && !isMGComplete()) turnElement(*place);
}

// --- The scanner

void MGNetworkLogIn::onCatcherClickDown(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() == "cr_fingerprint") fingerprintVerification();
}

void MGNetworkLogIn::onCatcherClickUp(QVCatcherNode* catcher, Touch*, Event*) {
    if (catcher->getName() == "cr_fingerprint") fingerprintRollback();
}

float MGNetworkLogIn::unscannedShare() const { return greenStartY_ != 0 ? std::abs(greenNode_->getPositionY() / greenStartY_) : 0; }

void MGNetworkLogIn::fingerprintVerification() {
    if (scanner_ != Scanner::Idle || !greenNode_) return;
    scanner_ = Scanner::Scanning;
    greenNode_->stopAllActions();
    greenNode_->runAction(engine::sequence(engine::moveTo(number("fingerprint_time") * unscannedShare(), {}), engine::call([this] { fingerprintEnd(); })));

    const std::string sound = "MG_NETW_LOG_FINGER_SCAN";
    playSound(sound);
    if (const float length = getCasualSoundDuration(getCasualSoundGroup(sound), sound); isDelay(length))
        every("SCAN_SOUND", length, [this, sound](float) { playSound(sound); });
}

void MGNetworkLogIn::fingerprintRollback() {
    if (scanner_ != Scanner::Scanning) return;
    scanner_ = Scanner::Idle;
    stopTimer("SCAN_SOUND");
    greenNode_->stopAllActions();
    greenNode_->runAction(engine::moveTo(number("fingerprint_time_rollback") * (1 - unscannedShare()), {0, greenStartY_}));
}

void MGNetworkLogIn::fingerprintEnd() {
    if (std::exchange(scanner_, Scanner::Done) == Scanner::Done) return;
    savedState.set(NETWORK_TPL_1);
    for (const std::string name : {"label_1", "clipping_finger", "grey_screen", "fingerprint"}) hide("fingerprint_stage/" + name);
    show("fingerprint_stage/label_2", "fingerprint_stage/fingerprint_2");
    disable("cr_fingerprint");
    stopTimer("SCAN_SOUND");
    playSound("MG_NETW_LOG_FINGER_SUCCESS");
    leaveStage("fingerprint_stage");
}

// --- Building a level

void MGNetworkLogIn::changeElementsTpl() {
    grid_ = {};
    elements_.clear();
    if (Node* level = nodeOf(getTplName())) {
        const auto codes = param(std::to_string(networkState_)).table();
        for (int row = 0; row < std::min(rows_, static_cast<int>(codes.size())); ++row)
            if (int col = 0; std::ssize(codes[static_cast<size_t>(row)]) == cols_)
                for (Name code : codes[static_cast<size_t>(row)]) createElement({row, col++}, code, *level);
    }
    if (!grid_.pieces.contains(SignalGrid::entrance) || !grid_.pieces.contains(SignalGrid::exit))
        engine::logError("[MGNetworkLogIn] %s has no way in or no way out", getTplName().c_str());
}

void MGNetworkLogIn::createElement(Place place, Name code, Node& level) {
    Node* cell = code.size() == 5 ? build("el_" + code.substr(0, 3), &level) : nullptr;
    if (!cell) return;
    const auto [row, col] = place;
    cell->setName("el_" + std::to_string(col) + "_" + std::to_string(row));
    if (const Node* zero = nodeOf("el_zero")) {
        const engine::Size size = zero->getBoundingBox().size;
        const float indent = number("element_indent") * size.width;
        const Vec2 offset((size.width + indent) * static_cast<float>(col), -(size.height + indent) * static_cast<float>(row));
        cell->setPosition(convertPoint(zero->getPosition(), *zero->getParent(), level) + offset);
    }
    // One of another shape lets no signal through, but it turns too.
    elements_[place] = {cell, cell, cell->getBoundingBox()};
    grid_.pieces[place] = SignalGrid::pieceOf(code, 0);
    for (const auto& [name, mask] : {std::pair("node_i", SignalGrid::straight), {"node_t", SignalGrid::tee}, {"node_v", SignalGrid::corner}})
        if (Node* shape = cell->getChildByName(name)) {
            shape->setRotation(static_cast<float>(code[4] - '0') * 90);
            grid_.pieces[place] = SignalGrid::pieceOf(code, mask);
            elements_[place].shape = shape;
            return;
        }
}

void MGNetworkLogIn::loadElements() {
    for (auto& [place, piece] : grid_.pieces) {
        const std::string row = profile().getSessionString(rowKey(getTplName(), place.first), "");
        if (place.second >= std::ssize(row)) continue;
        // After four turns a mask that none of them reaches has left the piece as it was.
        const auto wanted = static_cast<unsigned>(row[static_cast<size_t>(place.second)] - '0');
        Node& shape = *elements_.at(place).shape;
        for (int turns = 0; turns < 4 && piece.mask != wanted; ++turns) {
            piece.mask = SignalGrid::circleShift4Bits(piece.mask);
            shape.setRotation(shape.getRotation() + 90);
        }
    }
}

void MGNetworkLogIn::saveElement(Place place) const {
    const std::string key = rowKey(getTplName(), place.first);
    std::string row = profile().getSessionString(key, "");
    if (place.second >= std::ssize(row)) return;
    row[static_cast<size_t>(place.second)] = static_cast<char>('0' + grid_.pieces.at(place).mask);
    profile().setSessionString(key, row);
}

// --- Turning. The piece counts as turned at the tap; the screen catches up.

void MGNetworkLogIn::turnElement(Place place) {
    unsigned& mask = grid_.pieces.at(place).mask;
    mask = SignalGrid::circleShift4Bits(mask);
    saveElement(place);
    if (pendingTurns_++ > 0) return;

    rotatingElement_ = place;
    if (signal_.lit.contains(place)) drawConnect(true);
    playSound("MG_NETW_LOG_SYMBOL_FLIP");
    const Saved<int>& turns = networkState_ == NETWORK_TPL_1 ? levelOneTurns : levelTwoTurns;
    turns.set(turns + 1);
    showQuarterTurn();
}

void MGNetworkLogIn::showQuarterTurn() {
    act(getElementNode(*rotatingElement_), "rotate").then([this] { --pendingTurns_ > 0 ? showQuarterTurn() : finishElementRotation(); });
}

void MGNetworkLogIn::finishElementRotation() {
    rotatingElement_.reset();
    drawConnect(true);
    checkLevel();
}

void MGNetworkLogIn::checkLevel() {
    if (isMGComplete() || !grid_.isCorrectEndConnection(signal_, getFinalColor())) return;
    pressedElement_.reset(); // a finger that is still down turns nothing any more
    networkState_ == NETWORK_TPL_1 ? savedState.set(NETWORK_TPL_2) : MGCompleteFinishCondition();
    reportLevelFinishMetric();
    updateCrossSound(false);
    playSound("MG_NETW_LOG_NETWORK_REACHED");
    leaveStage(getTplName());
}

// --- The signal

void MGNetworkLogIn::drawConnect(bool withKeySounds) {
    const auto keysBefore = std::exchange(signal_, grid_.trace(rotatingElement_ ? &*rotatingElement_ : nullptr)).keys;
    updateCrossSound(false);
    for (const auto& [place, element] : elements_) {
        for (const auto& child : element.shape->getChildren()) child->setVisible(false);
        for (const char* sign : {wrongColorSign, wrongDirectionSign}) withdrawSign(element.shape->getChildByName(sign));
    }
    for (const auto& [place, color] : signal_.lit)
        if (!grid_.pieces.at(place).isKey) show(elements_.at(place).shape->getChildByName(std::string("node_") + "gyb"[color + 1]));
    for (const auto& [place, fault] : signal_.refusals)
        if (Node* sign = elements_.at(place).shape->getChildByName(fault == SignalGrid::Fault::WrongColor ? wrongColorSign : wrongDirectionSign)) {
            sign->stopAllActions();
            act(sign, "show");
        }
    updateCrossSound(updateLineToEnd() || !signal_.refusals.empty());
    if (withKeySounds) playKeysSound(keysBefore);
}

void MGNetworkLogIn::withdrawSign(Node* sign) {
    if (!sign || sign->getNumberOfRunningActions() == 0) return;
    sign->stopAllActions();
    act(sign, "set_hide");
}

bool MGNetworkLogIn::updateLineToEnd() {
    const bool isRight = grid_.isCorrectEndConnection(signal_, getFinalColor()), isWrong = !isRight && grid_.leaves(signal_);
    Node* line = nodeOf(getTplName() + "/line_to_end");
    show(line);
    setShown(getTplName() + "/line_to_end_2", isRight);
    if (!isWrong) withdrawSign(line);
    return isWrong && line && line->getNumberOfRunningActions() == 0 && playActionTrack(line, "red");
}

void MGNetworkLogIn::playKeysSound(const std::set<SignalGrid::eColor>& before) {
    for (const auto key : {SignalGrid::COLOR_BLUE, SignalGrid::COLOR_YELLOW})
        if (const bool connected = signal_.keys.contains(key); connected != before.contains(key))
            return playSound(connected ? "MG_NETW_LOG_KEY_CONNECT" : "MG_NETW_LOG_KEY_DISCONNECT");
}

void MGNetworkLogIn::updateCrossSound(bool on) {
    if (std::exchange(crossSoundOn_, on) != on) on ? playSound("MG_NETWORK_LOGIN_CROSS") : stopSound("MG_NETWORK_LOGIN_CROSS");
}
