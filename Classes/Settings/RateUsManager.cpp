/*
 * Asks the player to rate the game and keeps the outcome in two player flags. One is set while the
 * question is open and cleared by any button; the other is set by a yes, which also opens the
 * store link and ends the asking.
 */
#include "Classes/Settings/RateUsManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Offers/OfferServices.h"
#include "corvel/game/BSystem.h"

using namespace offerServices;

namespace {

constexpr const char* agreedKey = "RATE_US_SHOWED";
constexpr const char* unansweredKey = "RATE_US_SHOW_AGAIN";

} // namespace

RateUsManager& RateUsManager::getInstance() {
    static RateUsManager manager;
    return manager;
}

bool RateUsManager::isRateUsShowed() const { return playerFlag(agreedKey); }
bool RateUsManager::needToShowRateUsAgain() const { return playerFlag(unansweredKey); }

void RateUsManager::openRateUs() {
    if (isRateUsShowed()) return;
    // Set before the dialog opens, so that a question cut short by the game's end still counts as
    // unanswered.
    setPlayerFlag(unansweredKey, true);
    windows().openQuestionDialog(this, QDV_RATE_US);
}

void RateUsManager::onQuestionDialogButtonPressed(eButtonType button, eQuestionDialogView view, const BValue&) {
    if (view != QDV_RATE_US) return;
    setPlayerFlag(unansweredKey, false);
    if (button != BT_YES) return;
    // Stored before the link is looked up, so a yes counts even when the configuration has no
    // link.
    setPlayerFlag(agreedKey, true);
    const BValue& link = DataManager::getInstance().getMainConfigValueByID("rate_us_android_link");
    if (link.checkType(BValue::STRING)) BSystem::getInstance()->openUrl(link.getString());
}
