/*
 * Keeps named debug values in memory, tells the delegates at each setDebugValue call and carries
 * the values to and from the profile store. Loading and saving do nothing without a profile
 * manager. A value reaches the store only through saveDebugValues.
 */
#include "corvel/game/BConfiguration.h"

#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"

namespace {

constexpr const char* debugKey = "BCONF_DEBUG";

// The debug values belong to all players of the device: they lie in the default slot, whatever slot is current.
template <class Use> void inDefaultSlot(Use&& use) {
    BProfileManager* profiles = BGameManager::getInstance()->getProfileManager();
    if (!profiles) return;
    const std::string current = profiles->getCurrentSaveSlot();
    profiles->resetSaveSlot();
    use(*profiles);
    profiles->setCurrentSaveSlot(current);
}

} // namespace

void BConfiguration::setDebugValue(const std::string& name, const BValue& value) {
    debugValues_[name] = value;
    delegates_.each([&](BConfigurationDelegate& d) { d.onBConfigurationDebugValChanged(name, value); });
}

// Answers a reference to the stored value or to the caller's own fallback, so with a temporary as
// fallback the result must not be kept.
const BValue& BConfiguration::getDebugValue(const std::string& name, const BValue& otherwise) const {
    const auto found = debugValues_.find(name);
    return found == debugValues_.end() ? otherwise : found->second;
}

// Merges: stored names overwrite, other names in memory stay, and the delegates aren't told.
// Anything but a map under the key is ignored.
void BConfiguration::loadDebugValues() {
    inDefaultSlot([this](BProfileManager& profiles) {
        const BValue stored = profiles.getValue(debugKey, BValue::Null);
        if (!stored.checkType(BValue::MAP)) return;
        for (const auto& [name, value] : stored.getValueMap()) debugValues_[name] = value;
    });
}

void BConfiguration::saveDebugValues() {
    inDefaultSlot([this](BProfileManager& profiles) {
        profiles.setValue(debugKey, BValue(BValue::Map(debugValues_.begin(), debugValues_.end())));
    });
    if (BProfileManager* profiles = BGameManager::getInstance()->getProfileManager()) profiles->flushData();
}
