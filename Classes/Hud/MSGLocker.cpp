/*
 * Turns the locks of many providers into one locked or free state for the HUD. A change at a
 * provider comes in through the listener calls and leads to updateMainGuiLockedState, which asks
 * isHeldBy about the providers and acts only when the result flips. Locks by reason are counted in
 * reasons_ and go out through this object's own provider side, so they weigh on the HUD only while
 * it stands in its own list.
 */
#include "Classes/Hud/MSGLocker.h"

#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Sessions/Scripts/GameContainerDelegate.h"

#include <algorithm>
#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <typeinfo>

namespace {

std::string classNameOf(const MSGTouchesLockProvider& provider) {
    const char* mangled = typeid(provider).name();
    // The demangler allocates with malloc, hence std::free. It gives null when it fails, and then
    // the raw name serves.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : mangled;
}

} // namespace

MSGLocker::MSGLocker(MainSessionGui& gui) : gui_(gui), keyboardLocker_(&KeyboardManager::getInstance()) {}

MSGLocker::~MSGLocker() {
    // The providers aren't owned and may live on, so none may keep a pointer to this object.
    for (MSGTouchesLockProvider* provider : providers_) provider->setTouchLockPrivderListener(nullptr);
}

void MSGLocker::addLockProvider(MSGTouchesLockProvider* provider) {
    if (!provider || std::ranges::find(providers_, provider) != providers_.end()) return;
    provider->setTouchLockPrivderListener(this);
    providers_.push_back(provider);
}

void MSGLocker::delLockProvider(MSGTouchesLockProvider* provider) {
    if (std::erase(providers_, provider) == 0) return;
    provider->setTouchLockPrivderListener(nullptr);
    updateMainGuiLockedState();
}

void MSGLocker::lockFor(const std::string& reason) {
    reasons_.addLock(reason);
    lockMainGui();
}

void MSGLocker::unlockFor(const std::string& reason) {
    // An unlock without a lock for that reason must not reach unlockMainGui, or the two calls
    // would no longer pair up.
    if (!isLockedFor(reason)) return;
    reasons_.delLock(reason);
    unlockMainGui();
}

std::vector<std::string> MSGLocker::getLockHolders() const {
    std::vector<std::string> holders = reasons_.getLockNames();
    for (const MSGTouchesLockProvider* provider : providers_) {
        const int amount = provider->getLockingAmount();
        // One lock gives the bare class name, three give the name and " x3".
        if (amount > 0 && provider != this) holders.push_back(classNameOf(*provider) + (amount > 1 ? " x" + std::to_string(amount) : ""));
    }
    return holders;
}

// What stands still in a paused scene can't give its lock back, and the window that has paused it must be closed first.
// The lock counts again as soon as the scene goes on.
bool MSGLocker::isHeldBy(const MSGTouchesLockProvider& provider) const {
    if (provider.getLockingAmount() == 0) return false;
    if (gui_.getPauseReasons().empty()) return true;
    if (const auto* node = dynamic_cast<const engine::Node*>(&provider)) return node->isActive();
    return !dynamic_cast<const GameContainerDelegate*>(&provider) && !dynamic_cast<const HintVisualComponentBase*>(&provider);
}

void MSGLocker::updateMainGuiLockedState() {
    const bool locked = std::ranges::any_of(providers_, [&](const MSGTouchesLockProvider* provider) { return isHeldBy(*provider); });
    // The new state is stored before the calls below, so a nested call that comes to the same
    // result returns here. With two providers holding, the release of one changes nothing.
    if (std::exchange(mainGuiLocked_, locked) == locked) return;
    // The inventory bar comes last: what it does about its lock may lead here again.
    const std::string name = "MSG_LOCKER";
    if (locked) {
        gui_.lockGuiLayer();
        keyboardLocker_.addUniqueLock(name);
        gui_.addGuiElementUniqueLock(MGE_BAR_INVENTORY, name);
    } else {
        gui_.unlockGuiLayer();
        keyboardLocker_.delUniqueLock(name);
        gui_.delGuiElementUniqueLock(MGE_BAR_INVENTORY, name);
    }
}
