/*
 * Passes questions and requests about the player's consent on to the ad system's Java object, and
 * the closing of the consent popup back to listeners. Nothing is stored here: each method of
 * Privacy gets the Java object through privacy(). Status and configuration come as Java
 * enumeration objects, and their GetCode gives the number.
 */
#include "adsystem/Privacy.h"

#include "adsystem/AdSystem.h"
#include "adsystem/Native.h"

namespace adsystem {

IPrivacy::IPrivacy() {
    connect("Privacy", this, {native<&IPrivacy::OnGDPRConsentPopupClosed>("nativeOnGDPRConsentPopupClosed")});
}

// Asked for anew each time: Java may replace it.
static java::Object privacy() {
    constexpr const char* path = "com/sablewright/adsystem/Privacy";
    return AdSystem::instance().call<java::Object>("GetPrivacy", "()Lcom/sablewright/adsystem/Privacy;").as(path);
}

void Privacy::AddListener(const IPrivacy& listener) {
    // The name has to be the one that the constructor of IPrivacy connects with; under another no
    // twin is found.
    privacy().call("AddListener", "(Lcom/sablewright/adsystem/Privacy$IPrivacy;Z)V", Listener::twin(&listener, "Privacy"), true);
}

void Privacy::RequestGDPRConsentPopup() { privacy().call("RequestGDPRConsentPopup", "()V"); }
void Privacy::ShowGDPROptionsPopup() { privacy().call("ShowGDPROptionsPopup", "()V"); }

int Privacy::GetGDPRConsentStatus() {
    constexpr const char* path = "com/sablewright/adsystem/Privacy$EGDPRConsentStatus";
    return privacy().call<java::Object>("GetGDPRConsentStatus", "()Lcom/sablewright/adsystem/Privacy$EGDPRConsentStatus;")
        .as(path).call<int>("GetCode", "()I");
}

int Privacy::GetGoogleAdsConfiguration() {
    constexpr const char* path = "com/sablewright/adsystem/Privacy$EGoogleAdsConfiguration";
    const auto configuration = privacy().call<java::Object>(
        "GetGoogleAdsConfiguration", "()Lcom/sablewright/adsystem/Privacy$EGoogleAdsConfiguration;").as(path);
    // A missing configuration counts as noConsent, which is 2. A 0 in its place would lie below
    // that limit and pass for consent.
    return configuration ? configuration.call<int>("GetCode", "()I") : noConsent;
}

} // namespace adsystem
