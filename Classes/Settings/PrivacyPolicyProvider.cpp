/*
 * Asks by a system alert until the acceptance is stored on the device, then tells the listeners.
 * Answers come on another thread, so only the atomic accepted_ is set there, and the rest goes
 * through postbox_.
 */
#include "Classes/Settings/PrivacyPolicyProvider.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Settings/SystemAlert.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"

namespace {

constexpr const char* consentKey = "PRIVACY_POLICY_ACCEPT";
// In the order of the button texts in openAlertWindow: 0 accepts, 1 opens the policy.
enum ConsentButton { AcceptButton, PolicyButton };

} // namespace

PrivacyPolicyProvider::PrivacyPolicyProvider() {
    BSystem::getInstance()->addBSystemListener(this);
}

PrivacyPolicyProvider::~PrivacyPolicyProvider() {
    BSystem::getInstance()->delBSystemListener(this);
}

bool PrivacyPolicyProvider::isAcceptComplete() const {
    // accepted_ covers the time between the press and the moment accept() has stored the key.
    return accepted_ || BGameManager::getInstance()->getProfileManager()->getBool(consentKey, false);
}

void PrivacyPolicyProvider::runAcceptLogic() {
    if (!isAcceptComplete() && !BSystem::getInstance()->isDidPresentedAlertWindowByTag(alertTag)) openAlertWindow();
}

void PrivacyPolicyProvider::openAlertWindow() {
    postbox_.post([] {
        const sGameMainInfo& info = DataManager::getInstance().getGameMainInfo();
        showSystemAlert(alertTag, info.privacyPolicyTitleStrId, info.privacyPolicyMessageStrId,
                        {info.privacyPolicyOkBtnStrId, info.privacyPolicyLinkBtnStrId});
    });
}

// On a thread of the platform.
void PrivacyPolicyProvider::onAlertWindowButtonClicked(int tag, int button) {
    if (tag != alertTag) return;
    if (button == AcceptButton) {
        // Set before posting, so that a runAcceptLogic in between doesn't ask again.
        accepted_ = true;
        postbox_.post([this] { accept(); });
    } else if (button == PolicyButton) {
        postbox_.post([this] {
            BSystem::getInstance()->openUrl(DataManager::getInstance().getGameMainInfo().privacyPolicyUrl);
            runAcceptLogic(); // a browser beside the game never takes it to the background and back
        });
    }
}

void PrivacyPolicyProvider::accept() {
    BProfileManager& device = *BGameManager::getInstance()->getProfileManager();
    // Stored and flushed before anyone is told. The listeners come last because one of them may
    // destroy this object, and no member may be used after that.
    device.setBool(consentKey, true);
    device.flushData();
    listeners_.each([](PrivacyPolicyProviderListener& listener) { listener.onPrivacyPolicyAccept(); });
}
