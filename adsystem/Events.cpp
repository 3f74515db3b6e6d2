/*
 * Hands game events and session data to the Java Events module, created on a communicator. There
 * is no listener, and the methods return nothing, so a caller isn't told what became of an event.
 */
#include "adsystem/Events.h"

#include "adsystem/Communicator.h"
#include "adsystem/Parameters.h"

namespace adsystem {

Events::Events(const Communicator& communicator, const Parameters& parameters)
    : JavaPeer("com/sablewright/adsystem/Events", "(Lcom/sablewright/adsystem/Communicator;Ljava/util/Map;)V",
               communicator, parameters) {}

void Events::SendEvent(std::string_view name, EProviders providers) {
    // The signature selects the Java overload and must match the arguments in order and type; here
    // the name comes before the providers.
    call("SendEvent", "(Ljava/lang/String;I)V", name, providers);
}

void Events::SendEvent(EProviders providers, std::string_view name, const StringMap& texts,
                       const std::map<std::string, java::Object>& objects) {
    // Both maps are converted to Java maps for this call, after the providers and the name.
    call("SendEvent", "(ILjava/lang/String;Ljava/util/Map;Ljava/util/Map;)V", providers, name, javaMap(texts), javaMap(objects));
}

void Events::SendEvent(int first, int second) { call("SendEvent", "(II)V", first, second); }

void Events::SetSessionParameter(EProviders provider, std::string_view name, std::string_view value) {
    call("SetSessionParameter", "(ILjava/lang/String;Ljava/lang/String;)V", provider, name, value);
}

void Events::SetStoreLocale(std::string_view locale) { call("SetStoreLocale", "(Ljava/lang/String;)V", locale); }

} // namespace adsystem
