#include "Classes/Resources/ResourcesManageToolset.h"

#include "Classes/Resources/Preloading/PreloadNarrativeSignificantSceneRes.h"
#include "Classes/Resources/Preloading/PreloadNeighborScenesRes.h"
#include "Classes/Resources/ResourcesAnalyzer.h"
#include "Classes/Resources/TexturesReserver.h"

namespace {
constexpr std::string_view storyPolicy = "PRLD_SIGNIFICANT_SCN", mapPolicy = "PRELOAD_NEIGHBOR_SCNS";
}

ResourcesManageToolset::ResourcesManageToolset() : analyzer_(std::make_unique<ResourcesAnalyzer>()), reserver_(std::make_unique<TexturesReserver>()) {}

ResourcesManageToolset::~ResourcesManageToolset() = default;

ResourcesManageToolset& ResourcesManageToolset::getInstance() {
    static ResourcesManageToolset instance;
    return instance;
}

void ResourcesManageToolset::init() {
    analyzer_->createScenesResourcesMap();
    logicDue_ = true;
}

void ResourcesManageToolset::setUpLogicIfDue() {
    if (logicDue_) setupPrelaodResLogic(storyPolicy);
}

void ResourcesManageToolset::setupPrelaodResLogic(std::string_view name) {
    logicDue_ = false;
    preloadLogic_ = nullptr;
    if (name == storyPolicy) preloadLogic_ = std::make_unique<PreloadNarrativeSignificantSceneRes>(*analyzer_, *reserver_, phases_);
    if (name == mapPolicy) preloadLogic_ = std::make_unique<PreloadNeighborScenesRes>(*analyzer_, *reserver_, phases_);
}

ITexturesReserverNotifyer& ResourcesManageToolset::getTexturesReserver() { return *reserver_; }

ResConversionActionsDelegate& ResourcesManageToolset::getResConverstionActionsDelegate() {
    setUpLogicIfDue();
    return phases_;
}

PreloadScenesResLogic* ResourcesManageToolset::getPreloadScenesResLogic() {
    setUpLogicIfDue();
    return preloadLogic_.get();
}
