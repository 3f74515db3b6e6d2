#include "Classes/Gui/Keyboard/KeyboardManager.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>

KeyboardHandler::~KeyboardHandler() { KeyboardManager::getInstance().delHandlerFromChain(this); }

KeyboardManager& KeyboardManager::getInstance() {
    static auto* const instance = new KeyboardManager; // outlives every handler, those in other singletons too
    return *instance;
}

void KeyboardManager::init() {
    const auto keys = engine::KeyListener::create();
    keys->onReleased = [this](engine::KeyCode key, engine::Event&) { onKeyReleased(key); };
    engine::Stage::get().events().add(keys, 1);
}

void KeyboardManager::addHandlerToChain(KeyboardHandler* handler) {
    if (!handler || std::ranges::count(chain_, handler)) return;
    const int priority = handler->getKeyboardHandlerPriority();
    chain_.insert(std::ranges::find_if(chain_, [&](const KeyboardHandler* other) { return other->getKeyboardHandlerPriority() <= priority; }), handler);
}

void KeyboardManager::delHandlerFromChain(KeyboardHandler* handler) { std::erase(chain_, handler); }

bool KeyboardManager::isKeyboardInteractionsEnabled() const { return !isLocked() || transitionCSShowing_; }

void KeyboardManager::onKeyReleased(engine::KeyCode key) {
    if (key != engine::KeyCode::Escape || !isKeyboardInteractionsEnabled()) return;
    for (KeyboardHandler* handler : std::vector(chain_)) {
        const bool stillThere = std::ranges::count(chain_, handler);
        if (stillThere && handler->handleBackButtonReleaseEvent()) return;
    }
}
