#pragma once

#include "engine/host/JavaObject.h"

#include <functional>

namespace adsystem {

// A JSON value that lives on the Java side. Copies and children are the same value, not another one like it.
// What doesn't suit the kind of a value gives 0, false, JSON null or nothing.
class JSONObject {
public:
    enum class EType { String, Number, Object, Array, True, False, Null };

    JSONObject();
    JSONObject(bool value);
    JSONObject(int value);
    JSONObject(float value);
    JSONObject(double value);
    JSONObject(const char* text);
    JSONObject(jobject object);

    // An array, and an object with a value for each key.
    template <class Value> JSONObject(const Value* values, unsigned int count);
    template <class Value> JSONObject(const char* const* keys, const Value* values, unsigned int count);

    // The object or array that a text describes, else JSON null.
    static JSONObject Parse(std::string_view text);

    EType GetType() const;
    bool IsNull() const;
    int GetLength() const;
    JSONObject operator[](unsigned int index) const;
    JSONObject operator[](std::string_view key) const;

    void AddChild(const JSONObject& child);
    void AddChild(std::string_view key, const JSONObject& child);
    void RemoveChild(int index);
    void RemoveChild(std::string_view key);

    void ForEach(const std::function<void(JSONObject child)>& visit) const;
    void ForEach(const std::function<void(const char* key, JSONObject child)>& visit) const;

    // A text as it is, anything else as JSON.
    std::string GetString() const { return value_.text(); }
    std::string ToString() const { return value_.text(); }
    double GetNumber() const;
    float GetFloat() const;
    int GetInt32() const;
    unsigned int GetUInt32() const { return static_cast<unsigned int>(GetInt32()); }
    bool GetBool() const;
    // The number that a number or a text stands for, else 0.
    JSONObject ToNumber() const;

    jobject get() const { return value_.get(); }

private:
    explicit JSONObject(engine::java::Object value);
    static JSONObject emptyArray();
    static JSONObject emptyObject();

    engine::java::Object value_;
};

template <class Value> JSONObject::JSONObject(const Value* values, unsigned int count) : JSONObject(emptyArray()) {
    for (unsigned int i = 0; i < count; ++i) AddChild(JSONObject(values[i]));
}

template <class Value>
JSONObject::JSONObject(const char* const* keys, const Value* values, unsigned int count) : JSONObject(emptyObject()) {
    for (unsigned int i = 0; i < count; ++i) AddChild(keys[i], JSONObject(values[i]));
}

} // namespace adsystem
