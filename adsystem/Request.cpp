/*
 * Wraps the SDK's requests and their data, both of them Java objects, so that sending and checking
 * are done on the Java side. A Request is made from a Data and a Connection and may get a
 * listener. Start() leaves the outcome to the listener, while Sync() and SyncWithoutValidation()
 * return the answer to the caller.
 */
#include "adsystem/Request.h"

#include "adsystem/Connection.h"
#include "adsystem/Native.h"

namespace adsystem {

constexpr const char* requestClass = "com/sablewright/adsystem/Request";
constexpr const char* dataClass = "com/sablewright/adsystem/Request$Data";

Request::Request(java::Object object) : object_(object.as(requestClass)) {}

Request::Request(const Data& data, const Connection& connection)
    : object_(java::Object::create(requestClass, "(Lcom/sablewright/adsystem/Request$Data;Lcom/sablewright/adsystem/Connection;)V",
                                   data, connection)) {}

void Request::SetListener(const Listener* listener) {
    // For no listener twin() gives an empty object, which is passed in place of a twin.
    object_.call("SetListener", "(Lcom/sablewright/adsystem/Request$Listener;)V", Listener::twin(listener, "Request"));
}

// Java's int is signed, so a count arrives as it is only up to 2147483647.
void Request::SetRetryCount(unsigned int count) { object_.call("SetRetryCount", "(I)V", static_cast<int>(count)); }
void Request::Start() { object_.call("Start", "()V"); }
void Request::Cancel() { object_.call("Cancel", "()V"); }
std::string Request::Sync() { return object_.call<std::string>("Sync", "()Ljava/lang/String;"); }

Request::Response Request::SyncWithoutValidation() {
    return response(object_.call<java::Object>("SyncWithoutValidation", "()Landroid/support/v4/util/Pair;"));
}

Request::Response Request::response(const java::Object& object) {
    // Pair has public fields instead of getters, and its type parameters are erased, so both
    // fields have the signature of Object and are read as texts. Their order matters:
    // Connection::Validate() takes the halves as they stand here.
    const java::Object pair = object.as("android/support/v4/util/Pair");
    return {pair.field("first", "Ljava/lang/Object;").text(), pair.field("second", "Ljava/lang/Object;").text()};
}

Request::Data::Data() : object_(java::Object::create(dataClass, "()V")) {}

Request::Data::Data(const JSONObject& data, bool addDefaults)
    : object_(java::Object::create(dataClass, "(Lorg/json/JSONObject;Z)V", data, addDefaults)) {}

Request::Data::Data(std::string_view rawData) : object_(java::Object::create(dataClass, "(Ljava/lang/String;)V", rawData)) {}

void Request::Data::SetData(const JSONObject& data) { object_.call("SetData", "(Lorg/json/JSONObject;)V", data); }
void Request::Data::SetRawData(std::string_view rawData) { object_.call("SetRawData", "(Ljava/lang/String;)V", rawData); }
void Request::Data::SetAddDefaults(bool addDefaults) { object_.call("SetAddDefaults", "(Z)V", addDefaults); }
std::string Request::Data::Build() const { return object_.call<std::string>("Build", "()Ljava/lang/String;"); }

Request::Listener::Listener() {
    // Three of the five methods go through private helpers. failed() swaps the arguments, as Java
    // gives the code before the message, and avoids naming OnRequestFailed, whose two overloads
    // leave native<> unable to choose. received() and refused() join two strings into a Response,
    // a type for which Arriving has no form.
    connect("Request", this, {
        native<&Listener::OnRequestCanceled>("nativeOnRequestCanceled"),
        native<&Listener::failed>("nativeOnRequestFailed"),
        native<&Listener::received>("nativeOnResponseReceived"),
        native<&Listener::refused>("nativeOnResponseValidationFailed"),
        native<&Listener::OnResponseValidated>("nativeOnResponseValidated"),
    });
}

} // namespace adsystem
