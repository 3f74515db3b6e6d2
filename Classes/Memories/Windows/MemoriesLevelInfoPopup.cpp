/*
 * Shows the player's level with the experience gathered and needed, and closes at the end of a
 * touch on its catcher node or by its button. The catcher holds a pointer to the popup only
 * between the start of opening and the start of closing.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Memories/Windows/LevelButton.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "corvel/text/BStringManager.h"

using namespace memoryWindows;

namespace {

// The player's level, and how far it is to the next.
class MemoriesLevelInfoPopup : public BaseWindow, public QVCatcherNodeListener {
public:
    using BaseWindow::BaseWindow;

private:
    void onStartOpening(const BValue&) override {
        setClosedByAnyTouch(true);
        Node* frame = findPart("frame");
        // The progress gives what is left, not the whole: 30 gathered with 70 left reads as 30 of
        // 100.
        const int gathered = progress().getCurrentXPCount(), needed = gathered + progress().getXPLeftToNextLevel();
        setNumber(frame, "lbl_level", progress().getCurrentLevel());
        setText(frame, "lbl_xp", BStringManager::fillText(gui::translated("TT_EB_TEXT_40"), {gathered, needed}));
        show(frame, "lbl_xp", !progress().isMaxLevel());
        show(frame, "lbl_max", progress().isMaxLevel());
        // If nothing is gathered and nothing is left, needed is 0, and the bar is emptied without
        // asking for the progress.
        if (Node* bar = NodeHelper::getChild("level_line|line_full", frame)) bar->setScaleX(needed > 0 ? LevelButton::calculateProgress() : 0);
    }

    // Disarms the catcher first thing, so a touch during the closing can't ask for it again.
    void onStartClosing(const BValue&) override { setClosedByAnyTouch(false); }

    // Switches touch and listener together, so the catcher doesn't take touches without having
    // someone to tell. A view without the catcher keeps just its button.
    void setClosedByAnyTouch(bool closed) {
        auto* catcher = dynamic_cast<QVCatcherNode*>(findPart("cr_close"));
        if (!catcher) return;
        catcher->setIsTouchEnabled(closed);
        catcher->setCatcherNodeListener(closed ? this : nullptr);
    }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() == "btn_close") closeThisWindow();
    }

    void onQVCatcherNodeTouchBegan(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) override { playSpecSound(SSG_GUI, "GUI_TAP"); }
    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) override { closeThisWindow(); }
};

const WindowClass<MemoriesLevelInfoPopup> levelInfoClass{"MEM_HO_POPUP_LEVEL_INFO"};

} // namespace
