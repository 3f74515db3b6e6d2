#include "Classes/MiniGames/Circuits/CommandPanel.h"

#include "Classes/Gui/Helper.h"
#include "Classes/MiniGames/Setting.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <climits>

using namespace sessions;
using engine::Node;

namespace {

constexpr int restZOrder = 20, runTag = 1;

// In the order of eCmdType.
constexpr struct {
    const char *text, *templateNode;
} commandKinds[] = {{"", ""}, {"mov", "cmd_move"}, {"mov_2", "cmd_move_twice"}, {"rot_r", "cmd_rot_r"}, {"rot_l", "cmd_rot_l"}, {"nop", "cmd_nop"}, {"unlock", "cmd_unlock"}};

std::vector<hack::eCmdType> loadCmdsFromBVal(std::initializer_list<const BValue*> rows) {
    std::vector<hack::eCmdType> types;
    for (const BValue* row : rows)
        for (const std::string& text : Setting(*row).valueOr<std::vector<std::string>>({}))
            for (int type = hack::CMD_MOVE; type <= hack::CMD_UNLOCK; ++type)
                if (text == commandKinds[type].text) types.push_back(static_cast<hack::eCmdType>(type));
    return types;
}

engine::RefPtr<engine::Sprite> cloneChild(const Node* parent, const std::string& name) {
    return parent ? Helper::cloneSprite(dynamic_cast<engine::Sprite*>(parent->getChildByName(name))) : nullptr;
}

float playPanelTrack(Node* node, const std::string& track) { return node ? durationOf(views().playActionTrack(node, track)) : 0; }

void swapCmd(CommandPanel::sCmd& a, CommandPanel::sCmd& b) {
    std::swap(a.type, b.type);
    std::swap(a.node, b.node);
}

} // namespace

// --- Building

void CommandPanel::initCmds(Node& panelNode, const Rows& defaults, const Rows& saved, CommandPanelListener& listener, MGUSBHackSoundController& sounds) {
    panelNode_ = &panelNode;
    containerNode_ = panelNode.getParent();
    listener_ = &listener;
    soundController_ = &sounds;
    execCount_ = loadCmdsFromBVal({&defaults.exec}).size();
    defaults_ = loadCmdsFromBVal({&defaults.exec, &defaults.additional});
    const std::vector<hack::eCmdType> kept = loadCmdsFromBVal({&saved.exec, &saved.additional});
    for (const hack::eCmdType type : std::ranges::is_permutation(kept, defaults_) ? kept : defaults_) cmds_.push_back({type});
    initCmdNodes();
    initTouchListener();
    initTransitionNodes();
}

CommandPanel::Rows CommandPanel::save() const {
    BValue::Vector exec, additional;
    for (const sCmd& cmd : cmds_) (exec.size() < execCount_ ? exec : additional).emplace_back(commandKinds[cmd.type].text);
    return {exec, additional};
}

void CommandPanel::initCmdNodes() {
    Node* model = containerNode_->getChildByName("cmd_nop");
    for (size_t i = 0; i < cmds_.size(); ++i) {
        sCmd& cmd = cmds_[i];
        const auto tile = cloneChild(containerNode_, commandKinds[cmd.type].templateNode);
        if (!tile) continue;
        if (const Node* slot = panelNode_->getChildByName(i < execCount_ ? "exec_pos_" + std::to_string(i + 1) : "cmd_pos_" + std::to_string(i - execCount_ + 1)))
            cmd.homePos = containerNode_->convertToNodeSpace(panelNode_->convertToWorldSpace(slot->getPosition()));
        cmd.node = tile.get();
        tile->setPosition(cmd.homePos);
        containerNode_->addChild(tile);
        // The pause lends its highlight and its tracks to the tiles that have none.
        if (Node* own = tile->getChildByName("highlight")) {
            own->setVisible(false);
        } else if (const auto highlight = cloneChild(model, "highlight")) {
            tile->addChild(highlight, highlight->getLocalZ(), "highlight");
            Helper::cloneActions(model, tile.get());
        }
    }
}

void CommandPanel::initTransitionNodes() {
    const Node* slot = panelNode_->getChildByName("cmd_pos_1");
    for (size_t number = 2; slot && number < execCount_; ++number) {
        const auto transition = cloneChild(panelNode_, "transition_1");
        if (!transition) return;
        const float pitch = slot->getContentSize().width + transition->getContentSize().width;
        transition->setPositionX(transition->getPositionX() + pitch * static_cast<float>(number - 1));
        transition->setVisible(true);
        panelNode_->addChild(transition, transition->getLocalZ(), "transition_" + std::to_string(number));
    }
}

void CommandPanel::initTouchListener() {
    const auto touches = engine::TouchListener::create();
    touches->setSwallowing(true);
    touches->onBegan = [this](engine::Touch& touch, engine::Event&) { return onTouchBegan(touch); };
    touches->onMoved = [this](engine::Touch& touch, engine::Event&) { onTouchMoved(touch); };
    touches->onEnded = touches->onCancelled = [this](engine::Touch&, engine::Event&) { onTouchEnded(); };
    engine::Stage::get().events().add(touches, *containerNode_);
    if (const Node* offset = containerNode_->getChildByName("drag_offset"))
        dragOffset_ = {-offset->getBoundingBox().size.width, offset->getBoundingBox().size.height};
}

void CommandPanel::setVisible(bool visible) {
    if (panelNode_) panelNode_->setVisible(visible);
    for (const sCmd& cmd : cmds_)
        if (cmd.node) cmd.node->setVisible(visible);
}

// --- The program

std::vector<hack::eCmdType> CommandPanel::getExecutionSequence() const {
    std::vector<hack::eCmdType> program;
    for (size_t i = 0; i < execCount_; ++i) program.push_back(cmds_[i].type);
    return program;
}

bool CommandPanel::isExecPanelInDefState() const { return std::ranges::equal(getExecutionSequence(), std::span(defaults_).first(execCount_)); }

// A slot that is right never gives its tile away.
void CommandPanel::resetCommands() {
    for (size_t i = 0; i < cmds_.size(); ++i)
        for (size_t other = i + 1; other < cmds_.size() && cmds_[i].type != defaults_[i]; ++other)
            if (cmds_[other].type == defaults_[i] && cmds_[other].type != defaults_[other]) swapCmd(cmds_[i], cmds_[other]);
    for (const sCmd& cmd : cmds_) returnCmdToItsPos(cmd);
}

bool CommandPanel::onTouchBegan(const engine::Touch& touch) {
    if (!touchEnabled_ || tilesInFlight_ > 0) return false;
    const engine::Vec2 place = containerNode_->convertToNodeSpace(touch.location);
    const auto picked = std::ranges::find_if(cmds_, [&](const sCmd& cmd) { return cmd.node && cmd.node->getBoundingBox().contains(place); });
    if (picked == cmds_.end()) return false;
    draggedCmd_ = &*picked;
    picked->node->setLocalZ(INT_MAX);
    onTouchMoved(touch);
    playPanelTrack(picked->node, "up");
    soundController_->playSound("MG_USB_HACK_CELL_UP");
    return true;
}

void CommandPanel::onTouchMoved(const engine::Touch& touch) {
    if (draggedCmd_) draggedCmd_->node->setPosition(containerNode_->convertToNodeSpace(touch.location) + dragOffset_);
}

void CommandPanel::onTouchEnded() {
    sCmd* source = std::exchange(draggedCmd_, nullptr);
    if (!source) return;
    Node& tile = *source->node;
    playPanelTrack(&tile, "down");
    const auto distance = [&](const sCmd& cmd) { return cmd.homePos.distance(tile.getPosition()); };
    sCmd& target = *std::ranges::min_element(cmds_, {}, distance);
    if (&target != source && target.type != hack::CMD_UNLOCK && distance(target) < tile.getContentSize().width) {
        swapCmd(*source, target);
        tile.setLocalZ(restZOrder);
        tile.setPosition(target.homePos);
        soundController_->playSound("MG_USB_HACK_CELL_SWICH");
        listener_->onCmdPanelStateChanged();
    }
    returnCmdToItsPos(*source);
}

void CommandPanel::returnCmdToItsPos(const sCmd& cmd) {
    if (!cmd.node) return;
    ++tilesInFlight_;
    cmd.node->setLocalZ(INT_MAX);
    cmd.node->runAction(engine::sequence(engine::moveTo(0.2, cmd.homePos), engine::callWithNode([this](Node& tile) {
        --tilesInFlight_;
        tile.setLocalZ(restZOrder);
    })));
}

// --- A run

void CommandPanel::runAfter(float seconds, std::function<void()> sequel) {
    if (panelNode_) panelNode_->runAction(engine::sequence(engine::delay(seconds), engine::call(std::move(sequel))))->setTag(runTag);
}

void CommandPanel::playCmdStartAnim() {
    if (startedCmdNodes_.size() >= execCount_) return;
    Node* tile = startedCmdNodes_.emplace_back(cmds_[startedCmdNodes_.size()].node);
    runAfter(playPanelTrack(tile, "start"), [this] { listener_->onCmdStartAnimFinish(); });
}

void CommandPanel::playCmdTransitionAnim() {
    if (startedCmdNodes_.empty()) return;
    playPanelTrack(startedCmdNodes_.back(), "progress");
    Node* transition = startedTransitions_.emplace_back(panelNode_->getChildByName("transition_" + std::to_string(startedTransitions_.size() + 1)));
    runAfter(playPanelTrack(transition, "progress"), [this] { listener_->onCmdTransitionAnimFinish(); });
}

void CommandPanel::showOutcome(const std::string& track) {
    float longest = 0;
    for (const auto* started : {&startedCmdNodes_, &startedTransitions_})
        for (Node* node : *started) longest = std::max(longest, playPanelTrack(node, track));
    runAfter(longest, [this] { resetCmdPanel(); });
}

void CommandPanel::resetCmdPanel() {
    if (panelNode_) panelNode_->stopAllActionsByTag(runTag);
    for (const auto& [started, rest] : {std::pair{&startedCmdNodes_, "default"}, std::pair{&startedTransitions_, "reset"}})
        for (Node* node : std::exchange(*started, {})) {
            for (const char* track : {"start", "progress", "win", "error", "default"}) views().stopActionTrack(node, track);
            playPanelTrack(node, rest);
        }
}
