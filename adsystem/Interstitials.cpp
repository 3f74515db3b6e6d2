/*
 * Shows full-screen ads through the Java Interstitials module that ListenedModule creates, while
 * IInterstitials connects the callbacks by which Java reports loading, showing and hiding.
 */
#include "adsystem/Interstitials.h"

#include "adsystem/Native.h"

namespace adsystem {

IInterstitials::IInterstitials() {
    connect("Interstitials", this, {
        native<&IInterstitials::OnInterstitialsLoadStarted>("nativeOnInterstitialsLoadStarted"),
        native<&IInterstitials::OnInterstitialsLoadCompleted>("nativeOnInterstitialsLoadCompleted"),
        native<&IInterstitials::OnInterstitialsLoadFailed>("nativeOnInterstitialsLoadFailed"),
        native<&IInterstitials::OnInterstitialsShow>("nativeOnInterstitialsShow"),
        native<&IInterstitials::OnInterstitialsHide>("nativeOnInterstitialsHide"),
    });
}

Interstitials::Interstitials(const Communicator& communicator, const IInterstitials* listener, const Parameters& parameters)
    : ListenedModule("Interstitials", communicator, listener, parameters) {}

// Z makes this a Java method that returns a boolean, unlike the Show of Banners, which returns
// nothing.
bool Interstitials::Show() { return call<bool>("Show", "()Z"); }

} // namespace adsystem
