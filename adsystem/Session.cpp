/*
 * Drives a Java Session object through its handle. Each request carries the caller's pointer along
 * as a number, and the listener's methods take a pointer back beside the text, so an answer can be
 * matched to its request.
 */
#include "adsystem/Session.h"

#include "adsystem/Native.h"

namespace adsystem {

constexpr const char* classPath = "com/sablewright/adsystem/Session";

Session::Session(java::Object object) : object_(object.as(classPath)) {}
Session::Session(const Connection& connection)
    : object_(java::Object::create(classPath, "(Lcom/sablewright/adsystem/Connection;)V", connection)) {}

void Session::SetListener(const Listener* listener) {
    object_.call("SetListener", "(Lcom/sablewright/adsystem/Session$Listener;)V", Listener::twin(listener, "Session"));
}

void Session::SetRetryCount(unsigned int count) { object_.call("SetRetryCount", "(I)V", static_cast<int>(count)); }

void Session::Request(const adsystem::Request::Data& data, void* callerData) {
    // The Java method takes an Object, so the address is boxed as a Long. Only the number travels:
    // whatever it points to must stay alive as long as a callback may use it.
    const auto boxed = java::call<java::Object>("java/lang/Long", "valueOf", "(J)Ljava/lang/Long;", reinterpret_cast<jlong>(callerData));
    object_.call("Request", "(Lcom/sablewright/adsystem/Request$Data;Ljava/lang/Object;)V", data, boxed);
}

void Session::Cancel() { object_.call("Cancel", "()V"); }

Session::Listener::Listener() {
    connect("Session", this, {
        native<&Listener::OnSessionUpdated>("nativeOnSessionUpdatedWithUserData"),
        native<&Listener::OnSessionFailed>("nativeOnSessionFailedWithUserData"),
        native<&Listener::OnSessionCanceled>("nativeOnSessionCanceledWithUserData"),
    });
}

} // namespace adsystem
