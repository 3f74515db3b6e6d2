#include "Classes/Phone/PhoneGui.h"

#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/Phone/PhoneViews.h"
#include "engine/ui/Widget.h"

using engine::Widget;
using namespace phone;

namespace {

constexpr ePhoneGuiButtonID allButtons[] = {PGB_MAP, PGB_MESSAGES, PGB_JOURNAL, PGB_EXIT};
constexpr std::pair<ePhoneGuiButtonID, ePhoneGuiScreenType> screenButtons[] = {{PGB_MAP, PGST_MAP}, {PGB_MESSAGES, PGST_MESSAGES}, {PGB_JOURNAL, PGST_JOURNAL}};

// Answers whether anybody wants it now.
bool request(std::set<ePhoneGuiScreenType>& requesters, ePhoneGuiScreenType requester, bool wanted) {
    if (wanted && requester != PGST_NONE) requesters.insert(requester);
    else requesters.erase(requester);
    return wanted || !requesters.empty();
}

void showLock(Widget* button, bool locked) {
    if (button) button->setEnabled(!locked);
    show(button, "lock", locked);
}

} // namespace

std::string PhoneGui::getButtonName(ePhoneGuiButtonID button) { return std::array{"btn_map", "btn_messages", "btn_journal", "btn_exit"}[button]; }

void PhoneGui::onNodeConstructed(engine::Node* node) {
    if (std::ranges::count(allButtons, node->getName(), getButtonName)) BaseGuiLayer::onNodeConstructed(node);
}

// --- Their states

void PhoneGui::resetButtonsFor(ePhoneGuiScreenType screen) {
    for (const ePhoneGuiButtonID button : allButtons) {
        setButtonLocked(button, false, PGST_NONE);
        setButtonVisible(button, button != PGB_EXIT || screen != PGST_CAMERA, PGST_NONE);
        setButtonEnabled(button, !std::ranges::count(screenButtons, std::pair(button, screen)));
    }
}

void PhoneGui::setButtonEnabled(ePhoneGuiButtonID button, bool enabled) {
    Widget* widget = getButton(button);
    if (!widget) return;
    widget->setTouchEnabled(enabled);
    widget->setLocalZ(enabled ? 10 : 30);
    show(widget, "select", !enabled);
    show(widget, "tap", false);
}

void PhoneGui::setButtonVisible(ePhoneGuiButtonID button, bool visible, ePhoneGuiScreenType requester) {
    const bool hidden = request(requests_[button].hiding, requester, !visible);
    if (Widget* widget = getButton(button)) widget->setVisible(!hidden);
}

void PhoneGui::setButtonLocked(ePhoneGuiButtonID button, bool locked, ePhoneGuiScreenType requester) {
    showLock(getButton(button), request(requests_[button].locking, requester, locked));
}

void PhoneGui::setButtonVisibleAndLockedWithTrack(ePhoneGuiButtonID button, const std::string& track, bool locked, bool visible,
                                                  ePhoneGuiScreenType requester) {
    if (track.empty()) return;
    const bool hidden = request(requests_[button].hiding, requester, !visible);
    locked = request(requests_[button].locking, requester, locked);
    Widget* widget = getButton(button);
    if (!widget) return;
    const double seconds = playTrack(widget, track);
    if (seconds == 0) widget->setVisible(!hidden);
    if (locked || seconds == 0) return showLock(widget, locked);
    if (hidden) widget->setEnabled(false);
    after(*this, seconds, [this, button] { showLock(getButton(button), isButtonLocked(button)); });
}

void PhoneGui::setButtonNotifyIconVisible(ePhoneGuiButtonID button, bool visible) { showBadge(child(getButton(button), "notifier"), visible); }

// --- Touches

void PhoneGui::showPress(Widget* widget, bool pressed) {
    if (widget != getButton(PGB_EXIT)) show(widget, "tap", pressed && state_ == State::Open);
}

void PhoneGui::onWidgetClickMoved(Widget* widget) { showPress(widget, widget->isHighlighted()); }

void PhoneGui::onWidgetClickUp(Widget* widget) {
    if (state_ != State::Open) return;
    for (const auto& [button, screen] : screenButtons)
        if (widget == getButton(button)) onScreenButtonClicked(button, screen);
    const Widget* exit = getButton(PGB_EXIT);
    if (widget == exit || (widget->getName() == "lock_layer" && exit && exit->isEnabled())) onExitClicked();
    tell(&PhoneGuiListener::onPhoneSectionClick, widget->getName());
}

void PhoneGui::onScreenButtonClicked(ePhoneGuiButtonID button, ePhoneGuiScreenType screen) {
    playSpecSound(SSG_GUI, "PHONE_TAP");
    if (current_ == PGST_JOURNAL) {
        if (screen == PGST_JOURNAL) return sendEventToCurrentScreen("CLOSE_BIG_PHOTO", {});
        report(eMetricType::PHONE_JOURNAL_CLOSE);
    }
    tell(&PhoneGuiListener::onPhoneGuiBtnPressed, button);
    openScreenWithParams(screen, {});
    currentScreen().setScreenVisible(true);
    if (current_ == PGST_JOURNAL) currentScreen().onPhoneGuiOpened();
}

void PhoneGui::onExitClicked() {
    if (current_ == PGST_CAMERA) return;
    tell(&PhoneGuiListener::onPhoneGuiBtnPressed, PGB_EXIT);
    setButtonVisible(PGB_EXIT, false, PGST_NONE);
    hidePhoneGui();
    report(eMetricType::PHONE_CLOSE);
}
