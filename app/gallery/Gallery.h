#pragma once

#include "corvel/game/BAppDelegate.h"

// Starts the framework with the sample data, and opens the gallery.
class GalleryDelegate : public BAppDelegate {
public:
    std::string getAppName() override { return "Tollmere"; }
    engine::Rect appRectHook() override;
    void setupView(engine::Window* view) override;
    void onInit() override;
    void onLostFocus() override;
    void onGainFocus() override;
};
