#pragma once

#include "Classes/MiniGames/Circuits/HackBoard.h"
#include "corvel/value/BValue.h"

#include <functional>
#include <string>

namespace engine {
class Node;
struct Touch;
} // namespace engine

class CommandPanelListener {
public:
    virtual ~CommandPanelListener() = default;
    virtual void onCmdTransitionAnimFinish() = 0;
    virtual void onCmdStartAnimFinish() = 0;
    // A swap has left the program other than it began.
    virtual void onCmdPanelStateChanged() = 0;
};

class MGUSBHackSoundController {
public:
    virtual ~MGUSBHackSoundController() = default;
    virtual void playSound(const std::string& name) = 0;
};

// One level's commands in the USB hack: the row that is run and the spare ones, swapped by dragging. It shows how far a run has got.
class CommandPanel {
public:
    struct sCmd {
        hack::eCmdType type;
        engine::Node* node = nullptr;
        engine::Vec2 homePos = {}; // of the slot, which keeps it through every swap
    };
    struct Rows {
        BValue exec, additional;
    };

    // Once. The tiles are copies of templates beside the panel's node. Saved rows that don't fit the defaults give way to those.
    void initCmds(engine::Node& panelNode, const Rows& defaults, const Rows& saved, CommandPanelListener& listener, MGUSBHackSoundController& sounds);
    Rows save() const;

    // The execution row, then the spares.
    const std::vector<sCmd>& getAllCmds() const { return cmds_; }
    std::vector<hack::eCmdType> getExecutionSequence() const;
    bool isExecPanelInDefState() const;
    void resetCommands();
    void setVisible(bool visible);
    void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }

    // --- During a run
    void playCmdStartAnim();
    void playCmdTransitionAnim();
    // The track plays on all that has run, and then the panel comes to rest.
    void showOutcome(const std::string& track);
    void resetCmdPanel();

private:
    void initCmdNodes();
    void initTransitionNodes();
    void initTouchListener();
    bool onTouchBegan(const engine::Touch& touch);
    void onTouchMoved(const engine::Touch& touch);
    void onTouchEnded();
    void returnCmdToItsPos(const sCmd& cmd);
    void runAfter(float seconds, std::function<void()> sequel);

    engine::Node *panelNode_ = nullptr, *containerNode_ = nullptr;
    CommandPanelListener* listener_ = nullptr;
    MGUSBHackSoundController* soundController_ = nullptr;
    std::vector<sCmd> cmds_;
    std::vector<hack::eCmdType> defaults_;
    std::vector<engine::Node*> startedCmdNodes_, startedTransitions_;
    size_t execCount_ = 0;
    sCmd* draggedCmd_ = nullptr;
    engine::Vec2 dragOffset_;
    int tilesInFlight_ = 0;
    bool touchEnabled_ = false;
};
