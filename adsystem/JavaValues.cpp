/*
 * Carries values between C++ and Java in both directions: numbers, bytes and texts become Java
 * objects and arrays, while arrays, collections and single map values are read back into vectors,
 * strings and bytes. The longer conversions rest on the shorter ones: stringArray() fills an array
 * through objectArray(), and a collection is turned into an array before its elements are read.
 */
#include "adsystem/JavaValues.h"

namespace adsystem {

java::Object boxed(int number) {
    // Integer.valueOf shares one object per number, at least from -128 to 127, so boxes are to be
    // compared by value and not by reference.
    return java::call<java::Object>("java/lang/Integer", "valueOf", "(I)Ljava/lang/Integer;", number);
}

java::Local<jbyteArray> byteArray(const Bytes& bytes) {
    return java::byteArray({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

java::Local<jobjectArray> objectArray(std::string_view classPath, const std::vector<java::Object>& elements) {
    JNIEnv* const env = java::environment();
    const jclass type = java::findClass(classPath);
    if (!type) return {};
    java::Local<jobjectArray> array(env->NewObjectArray(static_cast<jsize>(elements.size()), type, nullptr));
    // A failed NewObjectArray gives null, and the loop then stores nothing.
    for (size_t i = 0; i < elements.size() && array; ++i)
        env->SetObjectArrayElement(array.get(), static_cast<jsize>(i), elements[i].get());
    // An exception left pending would make most JNI calls that follow illegal.
    java::clearException("adsystem::objectArray");
    return array;
}

java::Local<jobjectArray> stringArray(const std::vector<std::string>& texts) {
    std::vector<java::Object> strings;
    for (const auto& text : texts) strings.emplace_back(java::string(text).get());
    return objectArray("java/lang/String", strings);
}

std::vector<java::Object> elements(jobjectArray array) {
    std::vector<java::Object> result;
    if (!array) return result;
    JNIEnv* const env = java::environment();
    const jsize count = env->GetArrayLength(array);
    // Each element comes as a new local reference, held by a temporary that ends with the
    // statement.
    for (jsize i = 0; i < count; ++i) result.emplace_back(java::Local(env->GetObjectArrayElement(array, i)).get());
    return result;
}

std::vector<java::Object> elements(const java::Object& collection) {
    // toArray takes the elements out in one call, so no Java iterator is open that a change of the
    // collection could upset.
    const auto array = collection.as("java/util/Collection").call<java::Local<jobjectArray>>("toArray", "()[Ljava/lang/Object;");
    return elements(array.get());
}

std::vector<std::string> texts(const std::vector<java::Object>& strings) {
    std::vector<std::string> result;
    for (const auto& string : strings) result.push_back(string.text());
    return result;
}

void read(const java::Object& object, std::string& text) { text = object.text(); }
// The cast checks nothing: the object has to be a byte[].
void read(const java::Object& object, Bytes& bytes) { bytes = java::bytes(static_cast<jbyteArray>(object.get())); }

} // namespace adsystem
