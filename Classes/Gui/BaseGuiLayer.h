#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Gui/QuestionWindowListener.h"
#include "Classes/Gui/UIAdaptiveView.h"
#include "corvel/value/BValue.h"
#include "engine/input/Events.h"

#include <string>
#include <vector>

class IGuiManagerNotifier;
namespace engine {
class Widget;
}

// The base of the HUD, of every window and of every other layer of the interface. The buttons, check boxes and plain widgets
// of its view report to its four click operations; windows are asked for through it.
class BaseGuiLayer : public UIAdaptiveView, public GuiManagerListener, public QuestionWindowListener, public AudioProvider {
public:
    explicit BaseGuiLayer(const std::string& id);
    static engine::RefPtr<BaseGuiLayer> create(const std::string& id);

    const std::string& getID() const { return id_; }
    void setNotifier(IGuiManagerNotifier* notifier) { notifier_ = notifier; }
    IGuiManagerNotifier* getNotifier() const { return notifier_; }

    // --- Being built. First the start state, once all children are there; then, when they are adapted, the completion.
    void setupStartState() { onSetupStartState(); }
    virtual void onSetupStartState() {}
    virtual void onSetupCompleted() {}
    void bgdFactoryNodeConstructed(engine::Node* node) override;
    void onNodeConstructed(engine::Node* node) override;
    void onNodeSetup() override;

    // --- Widgets
    virtual void onWidgetClickDown(engine::Widget* widget) {}
    virtual void onWidgetClickUp(engine::Widget* widget) {}
    virtual void onWidgetClickMoved(engine::Widget* widget) {}
    virtual void onWidgetClickCanceled(engine::Widget* widget) {}
    void onWidgetEvent(engine::Widget* sender, engine::TouchPhase phase);

    // Enables the widget and takes its touch call-back.
    void registerWidget(engine::Widget* widget);
    void deregisterWidget(engine::Widget* widget);
    // Only forgets them: they go on reporting here.
    void removeRegisteredWidgets() { widgets_.clear(); }
    engine::Widget* getRegisteredWidgetByName(const std::string& name) const;

    // Swallows every touch meant for the layer or for what lies below it.
    void createTouchLockOverlay();
    void clearTouchLockOverlay();

    // --- Requests to the window manager; nothing without one. Maps hold each window's parameters under its id.
    void closeThisWindow(const BValue& params = {});
    void closeWindow(const std::string& id, const BValue& params = {});
    void closeOverWindowsTogether(const std::string& id, const BValue& params = {});
    void closeOverWindowsByCascad(const std::string& id, const BValue& params = {});
    void openWindow(const std::string& id, const BValue& params = {});
    void openWndWithCloseOverWindowsTogether(const std::string& id, const BValue& params, const std::string& belowID);
    void openWndWithCloseWindowsTogetherAction(const std::vector<std::string>& closeIDs, const std::string& id, const BValue& params = {});
    void openWndsSimultaneouslyWithCloseTogetherAction(const std::vector<std::string>& closeIDs, const BValue::Map& windows);
    void openWindowsSimultaneously(const BValue::Map& windows);
    void openQuestionWindow(eQuestionDialogView view, const BValue& params = {});
    bool isWindowOpen(const std::string& id) const;

protected:
    ~BaseGuiLayer() override;

private:
    std::string id_;
    std::vector<engine::WeakPtr<engine::Widget>> widgets_;
    engine::WeakPtr<engine::Node> touchLockOverlay_;
    IGuiManagerNotifier* notifier_ = nullptr;
};
