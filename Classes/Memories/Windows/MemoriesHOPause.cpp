/*
 * Offers two ways out of a paused round: resuming closes the popup and then continues the current
 * round, if there is one, while giving up marks the round as lost and leads back to the map.
 */
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Memories/HOMemories.h"
#include "Classes/Memories/Windows/MemoryWindows.h"

using namespace memoryWindows;

namespace {

// A round stands still: go on, or give up.
class MemoriesHOPause : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

private:
    void onStartOpening(const BValue&) override {
        if (hud()) hud()->changeBlackoutLayer(500);
    }

    void onWidgetClickUp(engine::Widget* widget) override {
        if (widget->getName() == "btn_resume") {
            closeThisWindow();
            if (HOMemories* round = HOMemories::getCurrent()) round->resumeHOSession(false);
        } else if (widget->getName() == "btn_give_up") {
            // The loss is recorded before the transition starts, so the result is already there
            // for whatever the map opens.
            progress().setPendingHOResult(HOR_LOST);
            closeThisWindow();
            windows().runHOToMemMapTransition();
            inventory().reloadTimeBoostImmediately();
        }
    }

    bool handleBackButtonReleaseEvent() override { return true; }
};

const WindowClass<MemoriesHOPause> roundPauseClass{"MEM_HO_POPUP_PAUSE"};

} // namespace
