/*
 * Builds the class path and constructor signature of a listened module from its name alone, then
 * lets JavaPeer create the Java object with the listener's twin.
 */
#include "adsystem/JavaPeer.h"

#include "adsystem/Communicator.h"
#include "adsystem/Listener.h"
#include "adsystem/Parameters.h"

namespace adsystem {

static const std::string package = "com/sablewright/adsystem/";

static std::string beginOfSignature(const std::string& name) {
    // For "Banners" the second parameter becomes Lcom/sablewright/adsystem/Banners$IBanners; and
    // the bracket stays open for the constructors to close.
    return "(L" + package + "Communicator;L" + package + name + "$I" + name + ";";
}

ListenedModule::ListenedModule(const std::string& name, const Communicator& communicator, const Listener* listener)
    : JavaPeer(package + name, (beginOfSignature(name) + ")V").c_str(), communicator, Listener::twin(listener, name)) {}

// The temporary signature string lives until the JavaPeer constructor has returned, so c_str()
// stays valid.
ListenedModule::ListenedModule(const std::string& name, const Communicator& communicator, const Listener* listener,
                               const Parameters& parameters)
    : JavaPeer(package + name, (beginOfSignature(name) + "Ljava/util/Map;)V").c_str(), communicator,
               Listener::twin(listener, name), parameters) {}

} // namespace adsystem
