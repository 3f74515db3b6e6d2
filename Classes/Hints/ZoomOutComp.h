/*
 * Ends as soon as the zoomer reports that zooming down is over, which it hears as a listener
 * between start and cleanup.
 */
#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/SceneTools/SessionZoomerNodeListener.h"

class SessionZoomerNode;

// Shows the whole of a scene that was zoomed into.
class ZoomOutComp : public HintVisualComponentBase, public SessionZoomerNodeListener, public MSGTouchesLockProvider {
public:
    static Ptr create() { return Ptr::adopt(new ZoomOutComp); }

private:
    ZoomOutComp() : HintVisualComponentBase(HINT_COMP_ZOOM_OUT) {}

    void onStartExecuting() override;
    void onSessionZoomerEndsZoomDown() override { onFinishExecuting(); }
    void onCleanup() override;

    // Weak, as the zoomer may be gone before the cleanup, which checks for that.
    engine::WeakPtr<SessionZoomerNode> zoomer_;
};
