#pragma once

#include "Classes/Data/WindowInfo.h"
#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Gui/WindowState.h"

#include <string>
#include <vector>

namespace engine {
class Layout;
}

// The base of every window. It builds its content from the node that its description names, inside a "container" in the middle
// of the screen and over a "blackout"; opens and closes as the description says; and closes on the back key.
// Closing hides a window and keeps it. Only the window manager opens and closes one, but for the
// loading screen's error: everybody else asks it to.
class BaseWindow : public BaseGuiLayer, public KeyboardHandler {
public:
    explicit BaseWindow(const sWindowInfo& info);

    // Each ends in exactly one of the two finishes, and so in one report to the window manager.
    void open(const BValue& params);
    void close(const BValue& params);
    void openActionFinish();
    void closeActionFinish();

    void setState(eWindowState state) { state_ = state; }
    eWindowState getState() const { return state_; }
    bool checkState(eWindowState state) const { return state_ == state; }
    bool isThisWindowOpened() const { return isWindowOpen(getID()); }

    // --- The description
    const std::string& getWindowID() const { return info_.id; }
    const std::string& getPathToNode() const { return info_.nodePath; }
    float getOpenTime() const { return info_.openTime; }
    float getCloseTime() const { return info_.closeTime; }
    void setCloseTime(float seconds) { info_.closeTime = seconds; }
    int getBlackoutOpacity() const { return info_.blackoutOpacity; }
    float getWindowScale() const;
    // Its own settings, not what it is opened with.
    const BValue& getWindowParams() const { return info_.params; }
    float getFloatValueFromWndParams(const std::string& key) const { return info_.params.at(key).getFloat(); }
    int getIntValueFromWndParams(const std::string& key) const { return info_.params.at(key).getInt(); }
    std::string getStringValueFromWndParams(const std::string& key) const { return info_.params.at(key).getString(); }
    void getStringVectorFromWndParams(const std::string& key, std::vector<std::string>& strings) const;

    // --- What it is made of; null until built, and where the description asks for none
    engine::Layout* getContainer() const;
    engine::Layout* getBlackout() const;
    engine::Node* getContent() const;
    // What its parts lie in: the content, or the window itself where a view has built them there.
    engine::Node* getPartsParent() { return getContent() ? getContent() : this; }
    // A child of the window itself, where a view has built that; else its content, or a child of that.
    engine::Node* findPart(const std::string& name) const {
        if (engine::Node* child = getChildByName(name)) return child;
        engine::Node* content = getContent();
        return !content || content->getName() == name ? content : content->getChildByName(name);
    }

    // --- For the classes of windows
    void onSetupStartState() override;
    void onWidgetClickDown(engine::Widget* widget) override { playWidgetPressSound(widget); }
    void onWidgetClickUp(engine::Widget* widget) override;
    virtual void setupWindowView();
    virtual void runOpenAction();
    virtual void runCloseAction();
    virtual void onStartOpening(const BValue& params) {}
    virtual void onFinishOpening() {}
    virtual void onStartClosing(const BValue& params) {}
    virtual void onFinishClosing() {}
    virtual void onBlackoutTouched() { closeThisWindow(); }
    int getKeyboardHandlerPriority() const override { return KP_WINDOW; }
    bool handleBackButtonReleaseEvent() override;
    // The game is back in the foreground, and, later, has made its checks.
    virtual void onGainFocus() {}
    virtual void onAfterGainFocus() {}

    void playWidgetPressSound(engine::Widget* widget);
    void playWidgetReleaseSound(engine::Widget* widget);
    void runWidgetDefaultAction(engine::Widget* widget);
    // Whether a path of names, such as "container/background/btn_ok", leads from the window to the node.
    bool checkNodePath(const engine::Node* node, std::string_view path) const;
    // All widgets from the node down, but for those of other layers.
    void checkAndRegisterWidgets(engine::Node* node);

    // The next setupWindowView builds the window anew.
    void removeAllChildren(bool cleanup = true) override;

protected:
    ~BaseWindow() override;

    const sWindowInfo& getWindowInfo() const { return info_; }
    // Darkens the game under the window, by a child "shadow_layout". Null where that has been done.
    engine::Layout* addShadow();

private:
    void buildContent(engine::Layout& container);
    void buildBlackout(const engine::Vec2& position, const engine::Size& screen);
    // The container, or the window while it has none.
    engine::Node& animatedNode();
    engine::RefPtr<engine::FiniteTimeAction> createTrack(const std::string& name);

    engine::WeakPtr<engine::Node> blackout_, container_;
    sWindowInfo info_;
    eWindowState state_ = WS_CLOSED;
    float restingScale_ = 1; // the container's, as it was built
    engine::Vec2 restingPlace_;
};
