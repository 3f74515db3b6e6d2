/*
 * Creates the Java twin of a module and sends it the calls that go from C++ to the SDK. The other
 * way lead the six native methods bound in the constructor, which reach the overrides through the
 * address that the twin was given.
 */
#include "adsystem/Module.h"

#include "adsystem/Native.h"

namespace adsystem {

Module::Module(const Communicator& communicator, std::string_view name) {
    constexpr const char* classPath = "com/sablewright/adsystemnative/Module";
    // Bound before the twin is created, since Java can call them from then on and a native method
    // that isn't bound throws UnsatisfiedLinkError.
    bindNatives(classPath, {
        native<&Module::Start>("nativeStart"),
        native<&Module::BuildRefreshQuery>("nativeBuildRefreshQuery"),
        native<&Module::Refresh>("nativeRefresh"),
        native<&Module::RefreshFromCache>("nativeRefreshFromCache"),
        native<&Module::RefreshFailed>("nativeRefreshFailed"),
        native<&Module::OnLanguageChanged>("nativeOnLanguageChanged"),
    });
    // The constructor of this twin takes more than an address, so connect() doesn't fit and the
    // twin goes to keep() directly. It is filed as "Module", whatever the module's own name is,
    // because peer() looks for that.
    keep("Module", java::Object::create(classPath, "(JLcom/sablewright/adsystem/Communicator;Ljava/lang/String;)V",
                                        reinterpret_cast<jlong>(this), communicator, name));
}

void Module::PostInit() { peer().call("PostInit", "()V"); }

Communicator Module::GetCommunicator() const {
    return Communicator(peer().call<java::Object>("Communicator", "()Lcom/sablewright/adsystem/Communicator;"));
}

Connection Module::GetConnection() const {
    return Connection(peer().call<java::Object>("Connection", "()Lcom/sablewright/adsystem/Connection;"));
}

Session Module::OpenSession() const {
    return Session(peer().call<java::Object>("OpenSession", "()Lcom/sablewright/adsystem/Session;"));
}

bool Module::IsTestMode() const { return peer().call<bool>("IsTestMode", "()Z"); }

} // namespace adsystem
