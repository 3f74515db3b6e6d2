/*
 * Sends requests through a Java Connection, either handing back a Request or waiting for the
 * answer itself. The constructors create the Java object or adopt one, and the methods then work
 * on that single reference. An answer fetched without validation is a pair, which can be given to
 * Validate later. Unlike a JavaPeer, nothing here calls Release.
 */
#include "adsystem/Connection.h"

#include "adsystem/JavaValues.h"

namespace adsystem {

// A constexpr at namespace scope is private to its source file, so it doesn't clash with the
// classPath in Communicator.cpp.
constexpr const char* classPath = "com/sablewright/adsystem/Connection";

// An address that is none stays empty; Java's complaint is logged.
static java::Local<jobjectArray> urls(const std::vector<std::string>& addresses) {
    constexpr const char* url = "java/net/URL";
    std::vector<java::Object> result;
    // Each address keeps its place: of three addresses with a malformed second one, the result
    // still has three entries, the middle one empty.
    for (const auto& address : addresses) result.push_back(java::Object::create(url, "(Ljava/lang/String;)V", address));
    // The class is passed along because an empty list has no element to take it from.
    return objectArray(url, result);
}

Connection::Connection() : object_(java::Object::create(classPath, "()V")) {}
// An object of another class leaves object_ empty.
Connection::Connection(java::Object object) : object_(object.as(classPath)) {}
Connection::Connection(std::string_view name) : object_(java::Object::create(classPath, "(Ljava/lang/String;)V", name)) {}

Connection::Connection(const std::vector<std::string>& addresses)
    : object_(java::Object::create(classPath, "([Ljava/net/URL;)V", urls(addresses))) {}

// Java takes the addresses before the name, the reverse of the parameters here, so signature and
// arguments must both keep that order.
Connection::Connection(std::string_view name, const std::vector<std::string>& addresses)
    : object_(java::Object::create(classPath, "([Ljava/net/URL;Ljava/lang/String;)V", urls(addresses), name)) {}

Request Connection::MakeRequest(const Request::Data& data) {
    return Request(object_.call<java::Object>(
        "Request", "(Lcom/sablewright/adsystem/Request$Data;)Lcom/sablewright/adsystem/Request;", data));
}

Request Connection::StartRequestWithListener(const Request::Data& data, const Request::Listener* listener) {
    return Request(object_.call<java::Object>(
        "RequestStartWithListener",
        "(Lcom/sablewright/adsystem/Request$Data;Lcom/sablewright/adsystem/Request$Listener;)Lcom/sablewright/adsystem/Request;",
        data, Listener::twin(listener, "Request")));
}

std::string Connection::SyncRequest(const Request::Data& data) {
    return object_.call<std::string>("SyncRequest", "(Lcom/sablewright/adsystem/Request$Data;)Ljava/lang/String;", data);
}

Request::Response Connection::SyncRequestWithoutValidation(const Request::Data& data) {
    return Request::response(object_.call<java::Object>(
        "SyncRequestWithoutValidation", "(Lcom/sablewright/adsystem/Request$Data;)Landroid/support/v4/util/Pair;", data));
}

std::string Connection::Validate(const Request::Response& response) const {
    // Rebuilds the pair that SyncRequestWithoutValidation took apart, since Java's Validate
    // accepts only this class. The two halves must keep their order.
    const auto pair = java::Object::create("android/support/v4/util/Pair", "(Ljava/lang/Object;Ljava/lang/Object;)V",
                                           response.first, response.second);
    return object_.call<std::string>("Validate", "(Landroid/support/v4/util/Pair;)Ljava/lang/String;", pair);
}

std::string Connection::GetHash(std::string_view text) const {
    return object_.call<std::string>("GetHash", "(Ljava/lang/String;)Ljava/lang/String;", text);
}

// Java's int is signed, so a count above 2147483647 arrives negative: 4294967295 becomes -1.
void Connection::SetRetryCount(unsigned int count) { object_.call("SetRetryCount", "(I)V", static_cast<int>(count)); }

} // namespace adsystem
