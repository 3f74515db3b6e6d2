#pragma once

#include "Classes/Gui/QuestionWindowListener.h"
#include "corvel/value/BValue.h"

#include <string>
#include <vector>

class BaseGuiLayer;
class BaseWindow;
class TutorialGuiManagerProxy;

// The window manager as layers and windows see it. Maps of windows hold each one's parameters under its id.
class IGuiManagerNotifier {
public:
    virtual ~IGuiManagerNotifier() = default;

    // Around nodes that a layer builds later on, so that the factory's hooks reach it.
    virtual void notifyLayerStartBuildNode(BaseGuiLayer* layer) = 0;
    virtual void notifyLayerFinishBuildNode(BaseGuiLayer* layer) = 0;
    virtual void notifyGuiLayerRemoving(BaseGuiLayer* layer) = 0;

    virtual void notifyOnWindowStartOpen(BaseWindow* window) = 0;
    virtual void notifyOnWindowStartClose(BaseWindow* window) = 0;
    virtual void notifyOnWindowOpened(BaseWindow* window) = 0;
    virtual void notifyOnWindowClosed(BaseWindow* window) = 0;

    virtual void notifyCloseWindow(const std::string& id, const BValue& params) = 0;
    virtual void notifyOpenWindow(const std::string& id, const BValue& params) = 0;
    virtual void notifyCloseOverWindowsByCascad(const BValue& params, const std::string& id) = 0;
    virtual void notifyCloseAllOverWindowsTogether(const BValue& params, const std::string& id) = 0;
    virtual void notifyOpenWndWithCloseOverWindowsTogether(const std::string& id, const BValue& params, const std::string& belowID) = 0;
    virtual void notifyOpenWndWithCloseWindowsTogetherAction(const std::vector<std::string>& closeIDs, const std::string& id, const BValue& params) = 0;
    virtual void notifyOpenWndsSimultaneouslyWithCloseTogetherAction(const std::vector<std::string>& closeIDs, const BValue::Map& windows) = 0;
    virtual void notifyOpenWindowsSimultaneously(const BValue::Map& windows) = 0;
    virtual void notifyOpenQuestionDialog(QuestionWindowListener* listener, eQuestionDialogView view, const BValue& userData) = 0;

    virtual bool isHasOpenWindow(const std::string& id) = 0;
    virtual TutorialGuiManagerProxy* getGuiManagerProxy() = 0;
};
