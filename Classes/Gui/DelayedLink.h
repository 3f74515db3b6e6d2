#pragma once

#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "corvel/game/BSystem.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Node.h"

#include <concepts>
#include <string>

// Leaves the game for a link once the button has had its moment. The window keeps the HUD locked until then. An empty link does nothing.
template <std::derived_from<MSGTouchesLockProvider> Window> void openLinkAfter(double seconds, Window& window, const std::string& link) {
    if (link.empty()) return;
    window.lockMainGui();
    window.runAction(engine::sequence(engine::delay(seconds), engine::call([&window, link] {
        window.unlockMainGui();
        BSystem::getInstance()->openUrl(link);
    })));
}
