#pragma once

#include "Classes/Resources/ResConversionActionsDelegate.h"

#include <atomic>
#include <memory>
#include <string_view>

class ITexturesReserverNotifyer;
class PreloadScenesResLogic;
class ResourcesAnalyzer;
class TexturesReserver;

// Owns what has pictures in memory before they are needed: it knows which scene shows which, loads them in groups,
// hears how scenes open, and guesses which comes next.
class ResourcesManageToolset {
public:
    static ResourcesManageToolset& getInstance();
    ~ResourcesManageToolset();

    // The last task of loading, on its thread. All else belongs to the main thread.
    void init();
    // "PRLD_SIGNIFICANT_SCN" follows the story, "PRELOAD_NEIGHBOR_SCNS" the map; with any other name nothing is preloaded.
    void setupPrelaodResLogic(std::string_view name);

    ResourcesAnalyzer& getResAnalyzer() { return *analyzer_; }
    ITexturesReserverNotifyer& getTexturesReserver();
    ResConversionActionsDelegate& getResConverstionActionsDelegate();
    // Null before init.
    PreloadScenesResLogic* getPreloadScenesResLogic();

private:
    ResourcesManageToolset();
    void setUpLogicIfDue();

    std::unique_ptr<ResourcesAnalyzer> analyzer_;
    std::unique_ptr<TexturesReserver> reserver_;
    ResConversionActionsDelegate phases_;
    std::unique_ptr<PreloadScenesResLogic> preloadLogic_;
    // The logic joins lists of listeners that belong to the main thread, so init leaves it to that one.
    std::atomic<bool> logicDue_ = false;
};
