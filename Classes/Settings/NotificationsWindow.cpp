/*
 * Fills in the amount of lost energy as the window opens. The enable button reports the press,
 * asks the platform for permission to notify and closes the window.
 */
#include "Classes/Settings/NotificationsWindow.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "corvel/social/BGameService.h"
#include "engine/core/Text.h"
#include "engine/text/Label.h"

using namespace offerServices;

void NotificationsWindow::onStartOpening(const BValue&) {
    setPlayerFlag("en_s_showed", true);
    setEnergyLostAmount(inventory().checkEnergyRemindWindow());
}

void NotificationsWindow::setEnergyLostAmount(int amount) {
    constexpr int mostShown = 999;
    auto* label = NodeHelper::getChild<engine::Label>("111|1|text_amount_energy", getContent());
    if (!label) return;
    // Kept from the first call, since the label's text is overwritten below and a second call
    // would find the old number in it.
    if (amountTemplate_.empty()) amountTemplate_ = label->getString();

    // In UTF-32 the last character is one element, however many bytes it takes in UTF-8. An amount
    // of 1200 shows as 999 with that character replaced by "+!", while 999 leaves the text as it
    // is.
    std::u32string text = engine::utf32FromUtf8(amountTemplate_);
    if (amount > mostShown && !text.empty()) text.replace(text.size() - 1, 1, U"+!");
    label->setString(gui::filled(engine::utf8FromUtf32(text), std::min(amount, mostShown)));
}

void NotificationsWindow::onWidgetClickUp(engine::Widget* widget) {
    BaseWindow::onWidgetClickUp(widget);
    if (widget->getName() != "btn_enable_notf") return;
    if (getContent()) report(eMetricType::BUTTON_NOTIFICATION_PRESSED, {{"screen_id", getContent()->getName()}});
    BGameService::getInstance().requestNotificationPermission(false);
    closeThisWindow();
}

const WindowClass<NotificationsWindow> notificationsWindowClass{"WND_NOTIFICATIONS_ON_BIG", "WND_NOTIFICATIONS_ON_SMALL"};
