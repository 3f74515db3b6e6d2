#include "Classes/Director/GameDirector.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"

#include <algorithm>

GameDirector::eScreenRatio GameDirector::nearestScreenRatioTo(float ratio) {
    // Of two that are equally near, the first.
    constexpr struct Known {
        eScreenRatio kind;
        float ratio;
    } known[] = {{SR_16X9, 16 / 9.0f}, {SR_19_5X9, 19.5f / 9}, {SR_18_5X9, 18.5f / 9}, {SR_4X3, 4 / 3.0f}, {SR_4_3X3, 4.3f / 3}, {SR_20X9, 20 / 9.0f}};
    return std::ranges::min(known, {}, [&](const Known& k) { return std::abs(k.ratio - ratio); }).kind;
}

GameDirector::eScreenRatio GameDirector::getNearestScreenRatio() {
    if (screenRatio_ == SR_UNKNOWN) screenRatio_ = nearestScreenRatioTo(screenRatioValue_);
    return screenRatio_;
}

bool GameDirector::getAdaptiveScreenRatio() { return getNearestScreenRatio() == SR_20X9 || screenRatioValue_ > 14.5f / 9; }

engine::Size GameDirector::getSizeForAdaptiveUI() const {
    const BConfiguration& configuration = *BGameManager::getInstance()->getConfiguration();
    const engine::Size view = configuration.getGLViewDesignSize(), game = configuration.getGameDesignSize();
    const engine::Size scaled = game * (view.height / game.height);
    return scaled.width < view.width ? scaled : view;
}

void GameDirector::setCurrentOrientation(eDeviceOrientation orientation) {
    orientation_ = orientation;
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->onDeviceOrientationChanged(false);
}

int GameDirector::getOutlineForWideRichText() const { return specRes_ == "res_2048_1536" || specRes_ == "res_3326_1536" ? 2 : 1; }
