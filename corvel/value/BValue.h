#pragma once

#include "engine/core/Color.h"
#include "engine/core/Geometry.h"

#include <cstdarg>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// Keeps a large object outside the value that owns it, and copies it with the value.
template <class T> class BBox {
public:
    BBox() : object_(std::make_unique<T>()) {}
    explicit BBox(T object) : object_(std::make_unique<T>(std::move(object))) {}
    BBox(const BBox& other) : object_(std::make_unique<T>(*other.object_)) {}
    BBox(BBox&&) noexcept = default;
    BBox& operator=(const BBox& other) {
        *object_ = *other.object_;
        return *this;
    }
    BBox& operator=(BBox&&) noexcept = default;

    T& operator*() { return *object_; }
    const T& operator*() const { return *object_; }

private:
    std::unique_ptr<T> object_;
};

// The one value of changing kind: parameters, configuration, saved progress. It converts whatever it holds
// to whatever is asked for. Its texts are stored in files and digested: they are fixed to the letter.
class BValue {
public:
    // Numbered as callers and files know them.
    enum Type {
        NONE, BYTE, INT, FLOAT, DOUBLE, BOOL, STRING, VECTOR, MAP, UNORDERED_MAP, INT_MAP, INT_UNORDERED_MAP,
        POINT, SIZE, COLOR_RGB, COLOR_RGBA, LONG_DOUBLE,
    };
    using Vector = std::vector<BValue>;
    using Map = std::map<std::string, BValue, std::less<>>;
    using UnMap = std::unordered_map<std::string, BValue>;
    using IntMap = std::map<int, BValue>;
    using IntUnMap = std::unordered_map<int, BValue>;

    // What look-ups answer when they find nothing.
    static const BValue Null;

    BValue();
    BValue(unsigned char value);
    BValue(int value);
    BValue(float value);
    BValue(double value);
    BValue(bool value);
    BValue(const char* text); // null: the empty text
    BValue(std::string text);
    BValue(std::string_view text) : BValue(std::string(text)) {}
    BValue(long double value);
    BValue(const engine::Vec2& value);
    BValue(const engine::Size& value);
    BValue(const engine::Color3& value);
    BValue(const engine::Color4F& value);
    BValue(Vector values);
    BValue(Map values);
    BValue(UnMap values);
    BValue(IntMap values);
    BValue(IntUnMap values);
    BValue(const BValue& other);
    BValue(BValue&& other) noexcept;
    ~BValue();
    BValue& operator=(const BValue& other);
    BValue& operator=(BValue&& other) noexcept;

    Type getType() const { return static_cast<Type>(content_.index()); }
    bool checkType(Type type) const { return getType() == type; }
    // Everything but vectors and maps.
    bool isSimpleType() const { return getType() < VECTOR || getType() > INT_UNORDERED_MAP; }
    bool isStringMap() const { return checkType(MAP); }
    void clear();
    // An empty value of a kind; without force only where the kind is another one.
    void reset(Type type, bool force);
    void clearWithType(Type type) { reset(type, true); }

    // Only while the value is of that kind.
    Vector& getValueVector();
    const Vector& getValueVector() const;
    Map& getValueMap();
    const Map& getValueMap() const;
    UnMap& getValueUnMap();
    const UnMap& getValueUnMap() const;
    IntMap& getValueIntMap();
    const IntMap& getValueIntMap() const;
    IntUnMap& getValueIntUnMap();
    const IntUnMap& getValueIntUnMap() const;
    // A member of a text-keyed map; Null where there is none, or no such map.
    const BValue& at(std::string_view key) const;

    unsigned char getByte() const { return static_cast<unsigned char>(getInt()); }
    int getInt() const;
    float getFloat() const;
    double getDouble() const;
    long double getLongDouble() const;
    bool getBool() const;
    std::string getString() const;
    engine::Vec2 getVec2() const;
    engine::Size getSize() const;
    engine::Color3 getColor3B() const;
    engine::Color4F getColor4F() const;

    // As getString, but with whole and long numbers written as floats are.
    std::string getStringForVisit() const;
    // The whole value, nested ones too, a line each.
    std::string getDescription() const;

    // Formats as printf does, up to 102,399 bytes.
    [[gnu::format(printf, 2, 3)]] bool initWithFormat(const char* format, ...);
    // Refuses unless the value holds a text already.
    bool initWithFormatAndValist(const char* format, va_list arguments);

    // Values of different kinds are never equal; real numbers within a millionth are.
    bool operator==(const BValue& other) const;

private:
    // In the order of Type.
    using Content = std::variant<std::monostate, unsigned char, int, float, double, bool, BBox<std::string>,
                                 BBox<Vector>, BBox<Map>, BBox<UnMap>, BBox<IntMap>, BBox<IntUnMap>,
                                 BBox<engine::Vec2>, BBox<engine::Size>, BBox<engine::Color3>, BBox<engine::Color4F>, BBox<long double>>;

    template <class T> BBox<T>& box() { return *std::get_if<BBox<T>>(&content_); }
    template <class T> const BBox<T>& box() const { return *std::get_if<BBox<T>>(&content_); }
    void describe(std::string& text, size_t depth) const;

    Content content_;
};
