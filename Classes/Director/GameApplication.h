#pragma once

#include "Classes/Director/StartSettings.h"
#include "corvel/game/BAppDelegate.h"

#include <map>
#include <string>

// Fits the game to the screen, sets the framework up and starts the director, who then hears all that the platform reports.
class GameApplication : public BAppDelegate {
public:
    explicit GameApplication(StartSettings settings = {}) : settings_(std::move(settings)) {}

    std::string getAppName() override { return "Tollmere"; }
    engine::Rect appRectHook() override;
    void setupView(engine::Window* view) override;
    void onInit() override;
    void onFrame(float seconds) override;
    bool isLoading() const override;
    void onLeaving() override;

    void onBeforeLostFocus() override;
    void onLostFocus() override;
    void onGainFocus() override;
    void onAfterGainFocus() override;
    void onInterruption(bool begins) override;
    void onOrientationChanged(engine::Orientation orientation) override;
    void onLowMemory() override;
    void onAppDidRegisterForRemoteNotificationsWithDeviceToken(const std::string& token) override;
    void onAppHandleDeeplink(const std::string& link) override;

private:
    struct sPlatformConfiguration {
        std::string specResName;
        std::optional<engine::Size> displayResolution; // none: the device's own
    };
    struct sSpecResInfo {
        std::string resourcesFolder;
        float contentScaleFactor = 1;
    };

    void parseSpecResConfig(const std::string& file);
    static std::string definePlatform();
    void applyPlaformConfiguration(const sPlatformConfiguration& configuration);
    static float getResourceRatio(const sPlatformConfiguration& configuration);
    void chooseLanguage();

    StartSettings settings_;
    std::map<std::string, sPlatformConfiguration> platforms_;
    std::map<std::string, sSpecResInfo> specResInfos_;
};
