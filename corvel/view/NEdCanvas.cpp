/*
 * Carries parameter reads, changes and function calls from an editor's canvas to its controller,
 * and outside changes back to the canvas. The controller holds a counted reference to the canvas,
 * while the canvas has only a plain pointer back. A canvas without a controller answers false to
 * each request.
 */
#include "corvel/view/NEdCanvas.h"

bool NEdCanvas::setNodeAdapterParam(int type, int id, const BValue& value) {
    return controller_ && controller_->setCanvasNodeAdapterParam(type, id, value);
}

bool NEdCanvas::fillNodeAdapterParam(int type, int id, BValue& value) {
    return controller_ && controller_->fillCanvasNodeAdapterParam(type, id, value);
}

bool NEdCanvas::triggerNodeAdapterFunc(int type, const std::string& function, const BValue& value) {
    return controller_ && controller_->triggerCanvasNodeAdapterFunc(type, function, value);
}

NEdCanvas* NEdCanvasController::createEditorCanvas(const std::function<engine::RefPtr<NEdCanvas>()>& make) {
    clearEditorCanvas();
    if (!make) return nullptr;
    canvas_ = make();
    if (!canvas_) return nullptr;
    canvas_->setContentSize(getEditorCanvasSize());
    canvas_->init(getEditorCanvasID(), canvas_.get());
    // Linked only after init, so requests that a new canvas makes during init are still refused.
    canvas_->setCanvasController(this);
    return canvas_.get();
}

void NEdCanvasController::clearEditorCanvas() {
    if (!canvas_) return;
    const auto closed = std::move(canvas_);
    // The local reference keeps the canvas alive until this method ends, and the controller is
    // unlinked last, so onCanvasClosed can still use it.
    closed->onCanvasClosed();
    closed->removeFromParent();
    closed->setCanvasController(nullptr);
}

void NEdCanvasController::notifyNodeAdapterParamChangedInternal(int type, int id, const BValue& value) {
    if (canvas_) canvas_->onNodeAdapterParamChanged(type, id, value);
}

bool NEdCanvasController::triggerCanvasNodeAdapterFunc(int type, const std::string& function, const BValue& value) {
    try {
        // Only a thrown int becomes an error report and false; other exceptions pass on to the
        // caller.
        return triggerCanvasNodeAdapterFuncInternal(type, function, value);
    } catch (int error) {
        onTriggerCanvasNodeAdapterFuncError(type, function, value, error);
        return false;
    }
}
