#include "Classes/Resources/ResConversionActionsDelegate.h"

#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Log.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Stage.h"

void ResConversionActionsDelegate::onBeforeCreateOpeningSession() {
    // What is still in memory between two scenes is what leaks.
    if (BGameManager::getInstance()->getConfiguration()->getDebugValue("LOG_TEXTURES", BValue::Null).getBool())
        engine::log("%s", engine::Stage::get().textures().getDescription().c_str());
    tell(&Listener::onBeforeCreateOpeningSession);
}
