#pragma once

#include "engine/core/Geometry.h"
#include "engine/host/Application.h"

enum class LanguageType;
namespace engine {
class Window;
}

// Turns the moments of the program's life into one order of starting and a set of hooks for the game.
class BAppDelegate : public engine::Application {
public:
    BAppDelegate();
    ~BAppDelegate() override;
    static BAppDelegate* mSharedApp;

    virtual std::string getAppName() = 0;
    // Sets the design resolution and the search paths: the managers read them as they are made.
    virtual void setupView(engine::Window* view) = 0;
    virtual void onBeforeViewCreated() {}
    // The game's own beginning, between the making and the initialising of the managers.
    virtual void onInit() {}
    virtual void onBeforeLostFocus() {}
    virtual void onLostFocus() {}
    virtual void onGainFocus() {}
    virtual void onAfterGainFocus() {}
    virtual void onWindowMouseEnter() {}
    virtual void onWindowMouseLeave() {}
    virtual void onWindowSizeChanged(const engine::Size& size) {}
    virtual void onAppRegisterUserNotificationSettings() {}
    virtual void onAppDidRegisterForRemoteNotificationsWithDeviceToken(const std::string& token) {}
    virtual void onAppHandleDeeplink(const std::string& link) {}
    virtual void onClose() {}
    // The window that is made where there is none.
    virtual engine::Rect appRectHook() { return {0, 0, 960, 640}; }

    // The device's, not the player's choice.
    LanguageType getCurrentLanguage() const;
    void setIsHandleAppFocus(bool handle) { handleAppFocus_ = handle; }

    // For platforms with windows.
    static void windowFocusChanged(bool gained);
    static void windowMouseEnter(bool entered);
    static void windowChangeSize(const engine::Size& size);
    static bool appIsAlreadyExist() { return false; }

    bool onLaunched() override;
    void onLosingFocus() override { onBeforeLostFocus(); }
    void onToBackground() override;
    void onToForeground() override;
    void onActive() override { onAfterGainFocus(); }
    void onDestroying() override;
    void onNotificationSettingsRegistered() override { onAppRegisterUserNotificationSettings(); }
    void onPushToken(const std::string& token) override { onAppDidRegisterForRemoteNotificationsWithDeviceToken(token); }
    void onDeepLink(const std::string& link) override { onAppHandleDeeplink(link); }
    void onFilesDropped(const std::vector<std::string>& paths) override;
    void onWindowMouse(bool entered) override { windowMouseEnter(entered); }
    void onWindowSizeChanged(int width, int height) override;

private:
    bool handleAppFocus_ = true;
};
