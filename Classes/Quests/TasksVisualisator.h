#pragma once

#include "Classes/Gui/BaseGuiLayer.h"
#include "corvel/view/BGDInfo.h"

#include <deque>

class TasksVisualisatorListener {
public:
    virtual ~TasksVisualisatorListener() = default;
    virtual void onTasksVisualisatorShowingFinish() {}
    virtual void onTasksVisualisatorClosingFinish() {}
    virtual void onTasksVisualisatorAutoSequencePlayFinish() {}
    virtual void onTasksVisualisatorForceCloseFinish() {}
};

// The quests' panel: a header, and a row for each task. It knows only texts. Once it has unfolded it plays the steps that were
// queued, one after the other; a step has an operation for the header and one for each row.
class TasksVisualisator : public BaseGuiLayer {
public:
    enum eOperation { ADD, REMOVE, REPLACE, KEEP, HIDE, HIDE_FAST, WAIT, WAIT_LONG, FADE_OUT };

    struct sAnimUnitOperationInfo {
        eOperation type;
        std::string text = {};
    };
    using Operations = std::vector<sAnimUnitOperationInfo>;

    using BaseGuiLayer::BaseGuiLayer;

    void setTasksVisualisatorListener(TasksVisualisatorListener* listener) { listener_ = listener; }

    // In this order.
    void adaptContentWidthForString(const std::string& longest);
    void setupPanelStartState(const std::string& header, const std::vector<std::string>& rows);
    // Ignored unless there is one for each row.
    void pushAnimUnitsOperations(const sAnimUnitOperationInfo& header, const Operations& rows);
    void pushAnimUnitsOperations(eOperation header, eOperation rows) { pushAnimUnitsOperations({header}, Operations(rows_.size(), {rows})); }
    size_t getCurrentTasksRowCount() const { return rows_.size(); }
    bool isAnimUnitsOperatioinsExist() const { return !steps_.empty(); }

    void openPanelManually();
    // The same without a sound.
    void runAutoSequence() { runShowPanelAnim(); }
    void closePanelManually();
    void forceClosePanel();
    void forceClosePanelImmediately();

private:
    enum class State { Idle, Showing, Shown, Hiding, Playing, ForceClosing };

    struct Step {
        sAnimUnitOperationInfo header;
        Operations rows;
    };
    using Action = engine::RefPtr<engine::FiniteTimeAction>;

    bool onNodeSkipped(const Path& parents, sBGDNodeInfo& info, const std::string& skin) override;
    Node* header() const { return getChildByName("header_panel"); }
    Node* rowParent() const { return getChildByName("tasks_row_parent"); }

    void runShowPanelAnim();
    void runAnimUnitsOperationExecuting();
    void executeOperation(Node& unit, const sAnimUnitOperationInfo& operation);
    // The curtain is drawn over the unit, which changes behind it.
    void wipe(Node& unit, std::function<void()> change);
    // The panel goes on when all of these have ended.
    void runTracked(Node* node, Action action);
    void onTrackedActionsDone();

    State state_ = State::Idle;
    std::optional<sBGDNodeInfo> rowTemplate_;
    std::vector<engine::RefPtr<Node>> rows_;
    std::deque<Step> steps_;
    int runningActions_ = 0;
    TasksVisualisatorListener* listener_ = nullptr;
};
