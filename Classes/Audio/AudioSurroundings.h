#pragma once

#include "corvel/value/BValue.h"

#include <string>

// What the audio manager needs of the rest of the game. As it stands, nothing is remembered and nobody listens.
class AudioSurroundings {
public:
    virtual ~AudioSurroundings() = default;

    // The device's own values: they stay when the player's progress goes.
    virtual BValue loadDeviceValue(const std::string& key, const BValue& otherwise) { return otherwise; }
    virtual void saveDeviceValue(const std::string& key, const BValue& value) {}

    // How music fades that doesn't say so itself: "EXPONENTIAL" or linear.
    virtual std::string musicFadeInType() { return {}; }
    virtual std::string musicFadeOutType() { return {}; }

    // The game is breaking off whatever it is loading.
    virtual bool isLoadingStopped() { return false; }

    // The metric event "SETTINGS_CHANGE".
    virtual void reportSettingsChange(const BValue::Map& parameters) {}
};
