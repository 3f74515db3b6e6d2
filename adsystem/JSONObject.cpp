/*
 * Reads, changes and builds JSON by working on Java's org.json objects. Every constructor ends in
 * the one that takes a java::Object, which turns an empty reference into JSON null. Reading
 * methods first cast the value to the Java class they need; if the cast fails, the call on the
 * empty result gives a default. This is why lookups can be chained without checks in between.
 */
#include "adsystem/JSONObject.h"

#include "engine/core/Text.h"

#include <charconv>

namespace adsystem {

namespace java = engine::java;

constexpr const char* objectClass = "org/json/JSONObject";
constexpr const char* arrayClass = "org/json/JSONArray";
constexpr const char* numberClass = "java/lang/Number";

// Java has an object of its own for null inside JSON.
static const java::Object& jsonNull() {
    // Fetched on first use and then kept, because Java may not be reachable yet when the program's
    // static objects are set up.
    static const java::Object null = java::Object::constant(objectClass, "NULL", "Ljava/lang/Object;");
    return null;
}

// Goes through the static valueOf of the Java class; the signature must name the primitive type
// that matches Value.
template <class Value> static java::Object boxed(const char* type, const char* signature, Value value) {
    return java::call<java::Object>(type, "valueOf", signature, value);
}

// Keeps value_ from being empty, so a failed parse or a missing child needs no handling of its
// own.
JSONObject::JSONObject(java::Object value) : value_(value ? std::move(value) : jsonNull()) {}
JSONObject::JSONObject() : JSONObject(jsonNull()) {}
JSONObject::JSONObject(bool value) : JSONObject(boxed("java/lang/Boolean", "(Z)Ljava/lang/Boolean;", value)) {}
JSONObject::JSONObject(int value) : JSONObject(boxed("java/lang/Integer", "(I)Ljava/lang/Integer;", value)) {}
JSONObject::JSONObject(float value) : JSONObject(boxed("java/lang/Float", "(F)Ljava/lang/Float;", value)) {}
JSONObject::JSONObject(double value) : JSONObject(boxed("java/lang/Double", "(D)Ljava/lang/Double;", value)) {}
// Without this overload a text would silently convert to bool. A null pointer becomes JSON null.
JSONObject::JSONObject(const char* text) : JSONObject(text ? java::Object(java::string(text).get()) : java::Object()) {}
JSONObject::JSONObject(jobject object) : JSONObject(java::Object(object)) {}

JSONObject JSONObject::emptyArray() { return JSONObject(java::Object::create(arrayClass, "()V")); }
JSONObject JSONObject::emptyObject() { return JSONObject(java::Object::create(objectClass, "()V")); }

JSONObject JSONObject::Parse(std::string_view text) {
    // The first character after blanks decides: " [1,2]" is read as an array, anything else as an
    // object. A bare 5 is thus refused by the object parser and ends as JSON null.
    const bool isArray = engine::trimmed(text).starts_with('[');
    return JSONObject(java::Object::create(isArray ? arrayClass : objectClass, "(Ljava/lang/String;)V", text));
}

JSONObject::EType JSONObject::GetType() const {
    if (value_.as(objectClass)) return EType::Object;
    if (value_.as(arrayClass)) return EType::Array;
    if (value_.as(numberClass)) return EType::Number;
    if (value_.as("java/lang/String")) return EType::String;
    if (value_.as("java/lang/Boolean")) return GetBool() ? EType::True : EType::False;
    // JSON null ends up here because its Java object belongs to none of the classes above.
    return EType::Null;
}

// Java's NULL object says it equals null, which ordinary objects don't.
bool JSONObject::IsNull() const { return value_.call<bool>("equals", "(Ljava/lang/Object;)Z", nullptr); }

int JSONObject::GetLength() const {
    // At most one of the casts succeeds and the other adds 0: an array of three gives 0 + 3, a
    // text 0 + 0.
    return value_.as(objectClass).call<int>("length", "()I") + value_.as(arrayClass).call<int>("length", "()I");
}

JSONObject JSONObject::operator[](unsigned int index) const {
    // Unlike get, opt answers null instead of throwing for an index out of range, and that becomes
    // JSON null. An index too large for int turns negative and ends the same way.
    return JSONObject(value_.as(arrayClass).call<java::Object>("opt", "(I)Ljava/lang/Object;", static_cast<int>(index)));
}

JSONObject JSONObject::operator[](std::string_view key) const {
    return JSONObject(value_.as(objectClass).call<java::Object>("opt", "(Ljava/lang/String;)Ljava/lang/Object;", key));
}

void JSONObject::AddChild(const JSONObject& child) {
    value_.as(arrayClass).call<java::Local<>>("put", "(Ljava/lang/Object;)Lorg/json/JSONArray;", child);
}

void JSONObject::AddChild(std::string_view key, const JSONObject& child) {
    // A Java null would remove the key, but a child holds the NULL object instead, so JSON null is
    // stored as a member.
    value_.as(objectClass).call<java::Local<>>("put", "(Ljava/lang/String;Ljava/lang/Object;)Lorg/json/JSONObject;", key, child);
}

void JSONObject::RemoveChild(int index) {
    // Later elements move up: after removing index 0, the former element 1 is at 0.
    value_.as(arrayClass).call<java::Local<>>("remove", "(I)Ljava/lang/Object;", index);
}

void JSONObject::RemoveChild(std::string_view key) {
    value_.as(objectClass).call<java::Local<>>("remove", "(Ljava/lang/String;)Ljava/lang/Object;", key);
}

void JSONObject::ForEach(const std::function<void(JSONObject child)>& visit) const {
    // The length is read once. If the visitor removes one of three elements, the last visit gets
    // JSON null; elements it adds aren't visited.
    const int count = value_.as(arrayClass).call<int>("length", "()I");
    for (int i = 0; i < count; ++i) visit((*this)[static_cast<unsigned int>(i)]);
}

void JSONObject::ForEach(const std::function<void(const char* key, JSONObject child)>& visit) const {
    // The visitor may add and remove members.
    std::vector<std::string> keys;
    const auto iterator = value_.as(objectClass).call<java::Object>("keys", "()Ljava/util/Iterator;").as("java/util/Iterator");
    while (iterator.call<bool>("hasNext", "()Z"))
        keys.push_back(iterator.call<java::Object>("next", "()Ljava/lang/Object;").text());
    // The value is looked up only now, so a member removed meanwhile comes as JSON null. The key
    // pointer is valid only until ForEach returns.
    for (const auto& key : keys) visit(key.c_str(), (*this)[key]);
}

double JSONObject::GetNumber() const { return value_.as(numberClass).call<double>("doubleValue", "()D"); }
float JSONObject::GetFloat() const { return value_.as(numberClass).call<float>("floatValue", "()F"); }
// The fraction is cut off, so 2.9 gives 2. A parsed 3000000000 is a Java long and gives
// -1294967296 here, which GetUInt32 turns back into 3000000000.
int JSONObject::GetInt32() const { return value_.as(numberClass).call<int>("intValue", "()I"); }
bool JSONObject::GetBool() const { return value_.as("java/lang/Boolean").call<bool>("booleanValue", "()Z"); }

JSONObject JSONObject::ToNumber() const {
    if (value_.as(numberClass)) return *this;
    const std::string text = value_.as("java/lang/String").text();
    const std::string_view digits = engine::trimmed(text);
    double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The whole text must be a number: " 12.5 " gives 12.5, but "12px" stops at the p and gives 0.
    // A leading plus sign or a value out of range gives 0 too.
    if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) return JSONObject(0);
    return JSONObject(number);
}

} // namespace adsystem
