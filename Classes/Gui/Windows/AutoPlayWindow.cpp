#include "Classes/Gui/Windows/AutoPlayWindow.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/NodeHelper.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "engine/ui/Layout.h"

// Above everything else on the screen.
void AutoPlayWindow::onNodeConstructed(engine::Node* node) {
    BaseWindow::onNodeConstructed(node);
    if (node) node->setGlobalZ(static_cast<float>(node->getLocalZ()) + (1 << 30));
}

void AutoPlayWindow::onStartOpening(const BValue&) {
    setButtonEnable(comics_, DataManager::getInstance().getComicsAutoPlayEnable());
    setButtonEnable(dialogues_, DataManager::getInstance().getDialogAutoPlayEnable());
    if (auto* backdrop = NodeHelper::getChild<engine::Layout>("pouring", findPart("auto_play"))) {
        backdrop->setEnabled(true);
        backdrop->setTouchEnabled(true);
        backdrop->setTouchCallback(nullptr); // it only swallows
    }
    MetricEventsManager::getInstance().reportEvent(eMetricType::SCREEN_SHOW, {{"screen_type", "POPUP"}, {"screen_id", getWindowID()}});
}

void AutoPlayWindow::setButtonEnable(Switch& button, bool on) {
    button.on = on;
    Node* node = NodeHelper::getChild(std::string("background|111|") + button.name, findPart("auto_play"));
    for (const auto& [part, visible] : {std::pair{"bg_turn_on", on}, {"slider_pos_on", on}, {"bg_turn_off", !on}, {"slider_pos_off", !on}})
        if (Node* child = NodeHelper::getChild(part, node)) child->setVisible(visible);
}

void AutoPlayWindow::onWidgetClickDown(engine::Widget* widget) {
    BaseWindow::onWidgetClickDown(widget);
    const std::string& name = widget->getName();
    if (name == "btn_yes" || name == comics_.name || name == dialogues_.name) playSpecSound(SSG_GUI, "GUI_TAP");
}

void AutoPlayWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    const std::string& name = widget->getName();
    if (name == comics_.name) switchButtonState(comics_);
    if (name == dialogues_.name) switchButtonState(dialogues_);
    if (name == "btn_yes") confirm();
}

void AutoPlayWindow::confirm() {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (dialogues_.on != profile.loadAutoPlayDialogEnable()) sendSettingChangedMetric("Auto-Play-Dialogues", dialogues_.on);
    if (comics_.on != profile.loadAutoPlayComicsEnable()) sendSettingChangedMetric("Auto-Play-Comics", comics_.on);
    profile.saveAutoPlayEnable(comics_.on, dialogues_.on);
    closeThisWindow();
}

void AutoPlayWindow::sendSettingChangedMetric(const std::string& setting, bool enabled) const {
    const BValue::Map params{{"set_auto", ""}, {"screen", "POPUP|" + getWindowID()}, {"section", setting + (enabled ? "|enabled" : "|disabled")}};
    MetricEventsManager::getInstance().reportEvent(eMetricType::SETTINGS_CHANGE, params);
}

const WindowClass<AutoPlayWindow> autoPlayWindowClass{"WND_AUTO_PLAY"};
