#include "Classes/Hud/Windows/MissingResourceWindow.h"

#include "Classes/Memories/HOMemories.h"
#include "engine/ui/Layout.h"

#include <climits>

void MissingResourceWindow::onSetupStartState() {
    BaseWindow::onSetupStartState();
    createShadowAndTouchUnderlay();
}

void MissingResourceWindow::createShadowAndTouchUnderlay() {
    engine::Layout* shadow = addShadow();
    if (!shadow) return;
    shadow->setTouchEnabled(true);
    shadow->setClickCallback([this](engine::Widget& touched) { onShadowAndTouchLayoutTouched(touched); });
}

void MissingResourceWindow::onShadowAndTouchLayoutTouched(const engine::Widget& shadow) {
    const Node* panel = findPart("background");
    if (!panel || !engine::Rect({}, panel->getContentSize()).contains(panel->convertToNodeSpace(shadow.getTouchEndPosition()))) closeWindowWithHOResume();
}

// A round of the memories' game has darkened the scene already, and the window has to lie over its popups.
void MissingResourceWindow::onStartOpening(const BValue& params) {
    Node* shadow = getChildByName("shadow_layout");
    if (!shadow) return;
    const BValue& hide = params.at("hide_blackout");
    shadow->setVisible(!hide.getBool());
    if (hide.checkType(BValue::BOOL)) setLocalZ(hide.getBool() ? INT_MAX : 0);
}

void MissingResourceWindow::onWidgetClickUp(engine::Widget* widget) {
    const std::string& name = widget->getName();
    if (name == "blackout") return onBlackoutTouched();
    if (name != "btn_close" && name != "btn_add_hint") return;
    playSpecSound(SSG_GUI, "GUI_TAP");
    if (name == "btn_close") closeWindowWithHOResume();
    else openStoreWindow();
}

bool MissingResourceWindow::handleBackButtonReleaseEvent() {
    closeWindowWithHOResume();
    return true;
}

void MissingResourceWindow::closeWindowWithHOResume() {
    closeThisWindow();
    // Once the time is up, its popup decides how the round goes on.
    if (HOMemories* round = HOMemories::getCurrent(); round && round->getSessionTimeLeft() > 0 && !isWindowOpen("WND_STORE")) round->resumeHOSession(false);
}

void MissingResourceWindow::openStore(const BValue::Map& params, const std::vector<std::string>& windowsToClose) {
    BValue::Map windows = {{"WND_STORE", params}};
    if (!HOMemories::getCurrent()) windows["WND_PAUSE"] = BValue::Map{{"show_labels_near_buttons", false}, {"show_hint", true}};
    openWndsSimultaneouslyWithCloseTogetherAction(windowsToClose, windows);
}
