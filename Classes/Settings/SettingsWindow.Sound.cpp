#include "Classes/Settings/SettingsWindow.h"

#include "Classes/Audio/AudioSlider.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"

using offerServices::report;

AudioSlider* SettingsWindow::volumeSlider(const std::string& name) const {
    return NodeHelper::getChild<AudioSlider>("sound_corn|" + name, findPart(soundPanel_.name));
}

void SettingsWindow::setupSliderMinimums() {
    const auto setMinimum = [this](const char* name, const char* key, const BValue& ambience) {
        const BValue& least = getWindowParams().at(key);
        AudioSlider* slider = volumeSlider(name);
        if (slider && !least.checkType(BValue::NONE) && !ambience.checkType(BValue::NONE)) slider->setAdditionalPercent(least.getInt(), ambience.getInt());
    };
    setMinimum("effect_bar", "sound_minimum_volume", getWindowParams().at("ambience_minimum"));
    setMinimum("music_bar", "music_minimum_volume", 0);
    setMinimum("voice_bar", "voice_minimum_volume", 0);
}

void SettingsWindow::setSlidersEnabled(bool enabled) {
    for (const char* name : {"effect_bar", "music_bar", "voice_bar"})
        if (AudioSlider* slider = volumeSlider(name)) slider->setEnableSoundLogic(enabled);
}

void SettingsWindow::soundButtonClick() {
    gui::show(findPart(soundPanel_.name), "gameplay_corn");
    setAPButtonEnable(comicsSwitch_, DataManager::getInstance().getComicsAutoPlayEnable());
    setAPButtonEnable(dialoguesSwitch_, DataManager::getInstance().getDialogAutoPlayEnable());
    fadePanelIn(soundPanel_, [this] { setSlidersEnabled(true); });
    report(eMetricType::SCREEN_SHOW, {{"screen_type", "GENERAL"}, {"screen_id", "Sound-And-Gameplay"}});
}

void SettingsWindow::closeSoundScreen(bool showMainPanel) {
    setSlidersEnabled(false);
    fadePanelOut(soundPanel_, showMainPanel);
}

void SettingsWindow::setAPButtonEnable(AutoPlaySwitch& button, bool on) {
    button.state = on ? BS_ON : BS_OFF;
    engine::Node* node = NodeHelper::getChild(std::string("gameplay_corn|") + button.name, findPart(soundPanel_.name));
    for (const char* part : {"bg_turn_on", "slider_pos_on"}) gui::show(node, part, on);
    for (const char* part : {"bg_turn_off", "slider_pos_off"}) gui::show(node, part, !on);
}

bool SettingsWindow::flip(AutoPlaySwitch& button) {
    const bool on = button.state == BS_OFF;
    setAPButtonEnable(button, on);
    report(eMetricType::SETTINGS_CHANGE, formMetrics(button.setting, on));
    return on;
}

BValue::Map SettingsWindow::formMetrics(const std::string& setting, bool enabled) {
    return {{"set_auto", ""}, {"screen", "GENERAL|Sound-And-Gameplay"}, {"section", setting + (enabled ? "|enabled" : "|disabled")}};
}
