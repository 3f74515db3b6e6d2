#include "Classes/Quests/TasksVisualisator.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int actionTag = 0;
constexpr float wipeTime = 0.165f, wipeFadeTime = 1, showFadeTime = 0.75f, unfoldTime = 0.05f;

// A unit is the header or a row.
Label* labelOf(const Node& unit) {
    Node* name = unit.getChildByName("lbl_quest_name");
    return dynamic_cast<Label*>(name ? name : unit.getChildByName("lbl_task_text"));
}

void setText(const Node& unit, const std::string& text) {
    if (Label* label = labelOf(unit)) label->setString(text);
}

std::vector<Node*> lettersOf(const Node& unit) {
    std::vector<Node*> parts{labelOf(unit), unit.getChildByName("lbl_preposition")};
    std::erase(parts, nullptr);
    return parts;
}

void setPartsOpacity(const Node& unit, uint8_t back, uint8_t letters) {
    if (Node* part = unit.getChildByName("back")) part->setOpacity(back);
    for (Node* part : lettersOf(unit)) part->setOpacity(letters);
}

void setWidth(Node& unit, float width) {
    for (Node* node : {&unit, unit.getChildByName("curtain"), unit.getChildByName("back")})
        if (node) node->setContentSize({width, node->getContentSize().height});
}

void run(Node* node, RefPtr<FiniteTimeAction> action) {
    if (node) node->runAction(std::move(action))->setTag(actionTag);
}

} // namespace

bool TasksVisualisator::onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) {
    if (info.name != "task_row_panel_template") return BaseGuiLayer::onNodeSkipped(parents, info, skin);
    rowTemplate_ = info;
    return false;
}

// --- Setting it up

void TasksVisualisator::adaptContentWidthForString(const std::string& longest) {
    if (!header()) return;
    float width = 0;
    if (Label* label = labelOf(*header())) {
        const std::string own = label->getString();
        label->setString(longest);
        width = label->getContentSize().width + 0.215f * SceneHelper::getScreenSize().height;
        label->setString(own);
    }
    setWidth(*header(), width);
}

void TasksVisualisator::setupPanelStartState(const std::string& headerText, const std::vector<std::string>& rowTexts) {
    for (const auto& row : std::exchange(rows_, {})) row->removeFromParent();
    steps_.clear();
    if (!header() || !rowParent()) return;
    setText(*header(), headerText);
    float y = rowParent()->getContentSize().height;
    for (const std::string& text : rowTexts) {
        const RefPtr<Node> row = rowTemplate_ ? SceneHelper::createNodeWithInfo(*rowTemplate_, rowParent()) : Node::create();
        if (!row) continue;
        row->setAnchorPoint({0, 1});
        row->setPosition(0, y);
        setWidth(*row, header()->getContentSize().width);
        setText(*row, text);
        y -= row->getContentSize().height;
        rows_.push_back(row);
    }
}

void TasksVisualisator::pushAnimUnitsOperations(const sAnimUnitOperationInfo& header, const Operations& rows) {
    if (rows.size() != rows_.size()) return;
    steps_.push_back({header, rows});
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i].type == ADD) rows_[i]->setVisible(false);
}

// --- Opening and closing

void TasksVisualisator::openPanelManually() {
    const auto endsTask = [](const sAnimUnitOperationInfo& operation) { return operation.type == REMOVE || operation.type == REPLACE; };
    const bool completes = std::ranges::any_of(steps_, [&](const Step& step) { return std::ranges::any_of(step.rows, endsTask); });
    playSpecSound(SSG_GUI, completes ? "TASK_COMPLETE" : "TASK_APPEAR");
    runShowPanelAnim();
}

void TasksVisualisator::runShowPanelAnim() {
    if (state_ != State::Idle) return;
    state_ = State::Showing;
    const float rowsTime = unfoldTime * static_cast<float>(rows_.size());
    const auto afterUnfolding = [&](Action action) { return sequence(delay(unfoldTime + rowsTime), std::move(action)); };
    runTracked(this, delay(unfoldTime)); // it goes on whatever parts are missing

    if (Node* unit = header()) {
        unit->setOpacity(255);
        unit->setScaleY(0);
        run(unit, scaleTo(unfoldTime, 1));
        setPartsOpacity(*unit, 255, 255);
        if (Node* curtain = unit->getChildByName("curtain")) {
            curtain->setVisible(true);
            curtain->setOpacity(255);
            curtain->setScaleX(1);
            runTracked(curtain, afterUnfolding(fadeTo(showFadeTime, 0)));
        }
    }
    if (rowParent()) rowParent()->setScaleY(0);
    runTracked(rowParent(), sequence(delay(unfoldTime), scaleTo(rowsTime, 1)));

    const Vec2 slide(0.0651f * SceneHelper::getScreenSize().height, 0);
    for (const auto& row : rows_) {
        setPartsOpacity(*row, 255, 0);
        for (Node* part : lettersOf(*row)) run(part, afterUnfolding(fadeTo(showFadeTime, 255)));
        Label* label = labelOf(*row);
        if (label) label->setPosition(label->getPosition() + slide);
        runTracked(label, afterUnfolding(eased(Ease::CircleOut, moveBy(showFadeTime, -slide))));
    }
}

void TasksVisualisator::closePanelManually() {
    if (state_ != State::Shown) return;
    pushAnimUnitsOperations(HIDE_FAST, HIDE_FAST);
    state_ = State::Hiding;
    runAnimUnitsOperationExecuting();
}

void TasksVisualisator::forceClosePanel() {
    if (state_ == State::Idle || state_ == State::Hiding) return;
    forceClosePanelImmediately();
    pushAnimUnitsOperations(FADE_OUT, FADE_OUT);
    state_ = State::ForceClosing;
    runAnimUnitsOperationExecuting();
}

void TasksVisualisator::forceClosePanelImmediately() {
    state_ = State::Idle;
    runningActions_ = 0;
    steps_.clear();
    stopAllActionsByTag(actionTag);
    SceneHelper::recursiveApplyFuncForNodes(this, [](Node* node) { node->stopAllActionsByTag(actionTag); }, 3);
}

// --- The steps

void TasksVisualisator::runAnimUnitsOperationExecuting() {
    const Step step = std::move(steps_.front());
    steps_.pop_front();
    if (header() && step.header.type != ADD) executeOperation(*header(), step.header);
    for (size_t i = 0; i < rows_.size(); ++i) executeOperation(*rows_[i], step.rows[i]);
    if (runningActions_ == 0) onTrackedActionsDone();
}

void TasksVisualisator::executeOperation(Node& unit, const sAnimUnitOperationInfo& operation) {
    Node* back = unit.getChildByName("back");
    const auto write = [&unit, text = operation.text] {
        setText(unit, text);
        setPartsOpacity(unit, 255, 255);
    };
    switch (operation.type) {
    case ADD:
        unit.setVisible(true);
        setPartsOpacity(unit, 0, 0);
        return wipe(unit, write);
    case REPLACE: return wipe(unit, write);
    case REMOVE:
        if (&unit == header()) return wipe(unit, [&unit] { setPartsOpacity(unit, 0, 0); });
        run(back, sequence(delay(wipeTime), fadeTo(wipeFadeTime, 0)));
        return wipe(unit, [&unit] { setPartsOpacity(unit, 255, 0); });
    case HIDE:
    case HIDE_FAST: {
        const float time = operation.type == HIDE ? 0.85f : 0.165f;
        for (Node* part : lettersOf(unit)) run(part, fadeTo(time, 0));
        return runTracked(back, fadeTo(time, 0));
    }
    case WAIT: return runTracked(this, delay(1.75));
    case WAIT_LONG: return runTracked(this, delay(2.7));
    case FADE_OUT: return runTracked(&unit, fadeTo(0.2, 0));
    case KEEP: return;
    }
}

void TasksVisualisator::wipe(Node& unit, std::function<void()> change) {
    Node* curtain = unit.getChildByName("curtain");
    if (!curtain) return change();
    curtain->setVisible(true);
    curtain->setOpacity(255);
    curtain->setScaleX(0);
    runTracked(curtain, sequence(scaleTo(wipeTime, 1), call(std::move(change)), fadeTo(wipeFadeTime, 0)));
}

void TasksVisualisator::runTracked(Node* node, Action action) {
    if (!node || !node->getParent()) return;
    ++runningActions_;
    run(node, sequence(std::move(action), call([this] {
        if (--runningActions_ == 0) onTrackedActionsDone();
    })));
}

void TasksVisualisator::onTrackedActionsDone() {
    if (!steps_.empty()) {
        state_ = State::Playing;
        return runAnimUnitsOperationExecuting();
    }
    const RefPtr<Node> alive(this);
    const State ended = std::exchange(state_, state_ == State::Showing ? State::Shown : State::Idle);
    if (!listener_) return;
    if (ended == State::Showing) listener_->onTasksVisualisatorShowingFinish();
    else if (ended == State::Hiding) listener_->onTasksVisualisatorClosingFinish();
    else if (ended == State::Playing) listener_->onTasksVisualisatorAutoSequencePlayFinish();
    else if (ended == State::ForceClosing) listener_->onTasksVisualisatorForceCloseFinish();
}

const GuiLayerClass<TasksVisualisator> tasksPanelClass{"tasks_visualisator"};
