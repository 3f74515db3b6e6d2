/*
 * Connects listeners for offerwalls to Java and forwards the call that shows a wall. The
 * listener's constructor binds one native method for each of its three operations; the module
 * hands its name, listener and parameters to ListenedModule.
 */
#include "adsystem/Offerwalls.h"

#include "adsystem/Native.h"

namespace adsystem {

IOfferwalls::IOfferwalls() {
    connect("Offerwalls", this, {
        native<&IOfferwalls::OnOfferwallsPointsReceived>("nativeOnOfferwallsPointsReceived"),
        native<&IOfferwalls::OnOfferwallsShow>("nativeOnOfferwallsShow"),
        native<&IOfferwalls::OnOfferwallsHide>("nativeOnOfferwallsHide"),
    });
}

Offerwalls::Offerwalls(const Communicator& communicator, const IOfferwalls* listener, const Parameters& parameters)
    : ListenedModule("Offerwalls", communicator, listener, parameters) {}

bool Offerwalls::Show() { return call<bool>("Show", "()Z"); }

} // namespace adsystem
