/*
 * Connects listeners for the interstitial to Java and forwards the module's calls. Thirteen native
 * methods bring back what happens to the ad, seven for the plain form and six for the custom one,
 * which has no report of a bitmap. The getters store nothing and ask Java each time. The bitmap
 * takes two steps: RequestImageBitmap() asks for it and an operation of the listener receives it.
 */
#include "adsystem/SablewrightInterstitial.h"

#include "adsystem/Native.h"

namespace adsystem {

using Ad = ISablewrightInterstitial;

ISablewrightInterstitial::ISablewrightInterstitial() {
    // The names must match native methods of the twin class, and the signatures follow from the
    // C++ parameters. An operation with a button and an error gets (JII)V, where J is the
    // listener's address and each enumeration is an I; the one with the bitmap gets (J[BII)V.
    // Whoever changes a parameter has to change the Java declaration too, or RegisterNatives fails
    // with NoSuchMethodError.
    connect("SablewrightInterstitial", this, {
        native<&Ad::OnSablewrightInterstitialShow>("nativeOnSablewrightInterstitialShow"),
        native<&Ad::OnSablewrightInterstitialClose>("nativeOnSablewrightInterstitialClose"),
        native<&Ad::OnSablewrightInterstitialButtonPress>("nativeOnSablewrightInterstitialButtonPress"),
        native<&Ad::OnSablewrightInterstitialButtonWithError>("nativeOnSablewrightInterstitialButtonWithError"),
        native<&Ad::OnSablewrightInterstitialReloaded>("nativeOnSablewrightInterstitialReloaded"),
        native<&Ad::OnSablewrightInterstitialRemoved>("nativeOnSablewrightInterstitialRemoved"),
        native<&Ad::OnSablewrightInterstitialImageBitmapReady>("nativeOnSablewrightInterstitialImageBitmapReady"),
        native<&Ad::OnSablewrightInterstitialCustomShow>("nativeOnSablewrightInterstitialCustomShow"),
        native<&Ad::OnSablewrightInterstitialCustomClose>("nativeOnSablewrightInterstitialCustomClose"),
        native<&Ad::OnSablewrightInterstitialCustomButtonPress>("nativeOnSablewrightInterstitialCustomButtonPress"),
        native<&Ad::OnSablewrightInterstitialCustomButtonWithError>("nativeOnSablewrightInterstitialCustomButtonWithError"),
        native<&Ad::OnSablewrightInterstitialCustomReloaded>("nativeOnSablewrightInterstitialCustomReloaded"),
        native<&Ad::OnSablewrightInterstitialCustomRemoved>("nativeOnSablewrightInterstitialCustomRemoved"),
    });
}

SablewrightInterstitial::SablewrightInterstitial(const Communicator& communicator, const ISablewrightInterstitial* listener,
                                                 const Parameters& parameters)
    : ListenedModule("SablewrightInterstitial", communicator, listener, parameters) {}

bool SablewrightInterstitial::Show() { return call<bool>("Show", "()Z"); }
bool SablewrightInterstitial::ShowCustom() { return call<bool>("ShowCustom", "()Z"); }
void SablewrightInterstitial::Hide() { call("Hide", "()V"); }
void SablewrightInterstitial::HideCustom() { call("HideCustom", "()V"); }

// Each getter is a call of its own, so if the ad is reloaded between two of them, the count may
// belong to one ad and the type to the next.
int SablewrightInterstitial::GetInstallRewardCount() const { return call<int>("GetInstallRewardCount", "()I"); }
int SablewrightInterstitial::GetInstallRewardType() const { return call<int>("GetInstallRewardType", "()I"); }
std::string SablewrightInterstitial::GetImageLink() const { return call<std::string>("GetImageLink", "()Ljava/lang/String;"); }
std::string SablewrightInterstitial::GetInstallLink() const { return call<std::string>("GetInstallLink", "()Ljava/lang/String;"); }
std::string SablewrightInterstitial::GetText() const { return call<std::string>("GetText", "()Ljava/lang/String;"); }
void SablewrightInterstitial::RequestImageBitmap() const { call("RequestImageBitmap", "()V"); }

void SablewrightInterstitial::SetButtonTexts(std::string_view first, std::string_view second) {
    // Both texts go in one call, so whoever changes one has to pass the other again.
    call("SetButtonTexts", "(Ljava/lang/String;Ljava/lang/String;)V", first, second);
}

} // namespace adsystem
