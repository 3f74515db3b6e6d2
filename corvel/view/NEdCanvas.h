#pragma once

#include "corvel/toolkit/HTEdPanel.h"
#include "corvel/value/BValue.h"

#include <functional>

class NEdCanvasController;

// The panel on which an editor shows a node's parameters. What is changed on it goes to the controller.
class NEdCanvas : public HTEdPanel, public HTEdDelegate {
public:
    virtual void onCanvasClosed() {}
    // A parameter changed elsewhere.
    virtual void onNodeAdapterParamChanged(int type, int id, const BValue& value) {}

    void setCanvasController(NEdCanvasController* controller) { controller_ = controller; }
    bool setNodeAdapterParam(int type, int id, const BValue& value);
    bool fillNodeAdapterParam(int type, int id, BValue& value);
    bool triggerNodeAdapterFunc(int type, const std::string& function, const BValue& value);

private:
    NEdCanvasController* controller_ = nullptr;
};

// Makes an editor's canvas, at most one at a time, and stands between it and what is edited.
class NEdCanvasController {
public:
    virtual ~NEdCanvasController() {
        if (canvas_) canvas_->setCanvasController(nullptr); // it may stay on the screen
    }

    // The caller adds it to the scene.
    NEdCanvas* createEditorCanvas(const std::function<engine::RefPtr<NEdCanvas>()>& make);
    void clearEditorCanvas();
    void notifyNodeAdapterParamChangedInternal(int type, int id, const BValue& value);

    bool setCanvasNodeAdapterParam(int type, int id, const BValue& value) { return setCanvasNodeAdapterParamInternal(type, id, value); }
    bool fillCanvasNodeAdapterParam(int type, int id, BValue& value) { return fillCanvasNodeAdapterParamInternal(type, id, value); }
    bool triggerCanvasNodeAdapterFunc(int type, const std::string& function, const BValue& value);

protected:
    virtual engine::Size getEditorCanvasSize() = 0;
    virtual std::string getEditorCanvasID() = 0;
    virtual bool setCanvasNodeAdapterParamInternal(int type, int id, const BValue& value) { return false; }
    virtual bool fillCanvasNodeAdapterParamInternal(int type, int id, BValue& value) { return false; }
    // May throw a number to say what went wrong.
    virtual bool triggerCanvasNodeAdapterFuncInternal(int type, const std::string& function, const BValue& value) { return false; }
    virtual void onTriggerCanvasNodeAdapterFuncError(int type, const std::string& function, const BValue& value, int error) {}

private:
    engine::RefPtr<NEdCanvas> canvas_;
};
