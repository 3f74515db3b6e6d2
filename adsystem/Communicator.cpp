/*
 * Wraps the Java Communicator, on which the modules are created. Commands and queries go through
 * JavaPeer::call, while Java reports back through the native functions that ICommunicator
 * connects. A listener crosses to Java as its twin, either in the constructor or later through
 * SetListener.
 */
#include "adsystem/Communicator.h"

#include "adsystem/Native.h"
#include "adsystem/Parameters.h"

namespace adsystem {

ICommunicator::ICommunicator() {
    connect("Communicator", this, {
        native<&ICommunicator::OnCommunicatorResponseReceived>("nativeOnCommunicatorResponseReceived"),
        native<&ICommunicator::OnCommunicatorResponseReceiveFailed>("nativeOnCommunicatorResponseReceiveFailed"),
        native<&ICommunicator::OnCommunicatorDeviceIdLoaded>("nativeOnCommunicatorDeviceIdLoaded"),
    });
}

constexpr const char* classPath = "com/sablewright/adsystem/Communicator";

// The peer is created here and so belongs to C++: the last copy calls Release on the Java object.
Communicator::Communicator(const ICommunicator* listener, const Parameters& parameters)
    : JavaPeer(classPath, "(Lcom/sablewright/adsystem/Communicator$ICommunicator;Ljava/util/Map;)V",
               Listener::twin(listener, "Communicator"), parameters) {}

// Uses the JavaPeer constructor for Java's own objects, so the last copy doesn't call Release. An
// object of another class is empty after the cast, and Valid answers false.
Communicator::Communicator(const java::Object& object) : JavaPeer(object.as(classPath)) {}

void Communicator::Start() { call("Start", "()V"); }

void Communicator::SetListener(const ICommunicator* listener) {
    // Null is ignored, so it can't be used to take a listener away.
    if (!listener) return;
    call("AddListener", "(Lcom/sablewright/adsystem/Communicator$ICommunicator;Z)V", Listener::twin(listener, "Communicator"), true);
}

void Communicator::SetLanguage(std::string_view language) { call("SetLanguage", "(Ljava/lang/String;)V", language); }

bool Communicator::IsTestMode() const { return call<bool>("IsTestMode", "()Z"); }
bool Communicator::IsConnected() const { return call<bool>("IsConnected", "()Z"); }
// J stands for Java's 64-bit long, so the result is fetched as jlong and fits int64_t without
// loss.
int64_t Communicator::GetTimeStamp() const { return call<jlong>("GetTimeStamp", "()J"); }
int64_t Communicator::GetServerTime() const { return call<jlong>("GetServerTime", "()J"); }
std::string Communicator::GetDeviceID() const { return call<std::string>("GetDeviceID", "()Ljava/lang/String;"); }
std::string Communicator::GetLastResponse() const { return call<std::string>("GetLastResponse", "()Ljava/lang/String;"); }

std::vector<std::string> Communicator::GetSablewrightGamesTriedOnDevice() const {
    // Java's List is first split into its elements, then each element is turned into a text.
    return texts(elements(call<java::Object>("GetSablewrightGamesTriedOnDevice", "()Ljava/util/List;")));
}

bool Communicator::WasSablewrightGameTriedOnDevice(std::string_view game) const {
    return call<bool>("WasSablewrightGameTriedOnDevice", "(Ljava/lang/String;)Z", game);
}

void Communicator::ReportError(std::string_view message, bool flag) {
    call("ReportError", "(Ljava/lang/String;Z)V", message, flag);
}

} // namespace adsystem
