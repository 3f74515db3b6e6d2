/*
 * Holds a value of changing kind in one variant and converts it on request, so a getter answers
 * whatever the kind is. The variant's index is the kind, and the conversions switch on it. Kinds
 * without a case of their own fall through to a simpler getter: whole numbers to getDouble, pairs
 * to getFloat, colours to getVec2, so a change in one of these shows in the others. Texts are
 * written by fixed and read back by parseNumber. The container accessors convert nothing and need
 * the kind checked first.
 */
#include "corvel/value/BValue.h"

#include "engine/core/Text.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <utility>

using engine::Color3;
using engine::Color4F;
using engine::Size;
using engine::Vec2;

// Of kind NONE, so it converts to 0, false or an empty text, and callers of a look-up can convert
// the answer without testing it first.
const BValue BValue::Null;

namespace {

// Decimals written for floats and for doubles. The shorter count is also the most that parseNumber
// reads: a double written as 0.1234567891000000 comes back through getDouble as 0.1234567.
constexpr int shortDigits = 7, longDigits = 16;

// Writes without exponent and independent of the locale, so the decimal mark stays a point. The
// buffer starts at 64 bytes, enough for any float with seven decimals; a double near 1e308 needs
// over 300 and gets there by way of 256 and 1024.
template <class T> std::string fixed(T number, int digits) {
    std::string text(64, '\0');
    for (;;) {
        const auto [end, error] = std::to_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed, digits);
        if (error == std::errc()) return text.substr(0, static_cast<size_t>(end - text.data()));
        text.resize(text.size() * 4);
    }
}

// The comma depends on whether anything was written yet, so none leads or trails: 1 and 2.5 give
// "1.0000000,2.5000000".
template <class... T> std::string joined(T... numbers) {
    std::string text;
    ((text += (text.empty() ? "" : ",") + fixed(numbers, shortDigits)), ...);
    return text;
}

// Reads as many decimals as are written, no more.
double parseNumber(std::string_view text) {
    text = text.substr(0, 256);
    const size_t point = text.find('.');
    // Further decimals are cut off, not rounded: "0.12345678" is read as 0.1234567.
    if (point != std::string_view::npos) text = text.substr(0, point + 1 + shortDigits);
    return engine::toDouble(text);
}

// Stops at the first character that is no digit, so "12.7" gives 12, and a text without a leading
// number gives 0.
int parseInteger(const std::string& text) { return static_cast<int>(std::strtol(text.c_str(), nullptr, 10)); }

// Conversions of numbers no int can hold are left to nobody's guess.
int truncated(long double number) {
    // Written as a negated comparison so that NaN, for which every comparison is false, ends here
    // as well as infinity and numbers from 2^63 up.
    if (!(std::fabs(number) < 0x1p63L)) return 0;
    // The step through 64 bits makes numbers beyond int wrap instead of being undefined:
    // 4294967297 gives 1.
    return static_cast<int>(static_cast<int64_t>(number));
}

// Keeps the lowest eight bits, without clamping: 300 gives 44 and -1 gives 255.
uint8_t byte(double number) { return static_cast<uint8_t>(truncated(number)); }

// Without a comma the whole text is dropped, even if it holds one good number.
Vec2 parsePair(std::string_view text) {
    const size_t comma = text.find(',');
    if (comma == std::string_view::npos) return {};
    return {static_cast<float>(parseNumber(text.substr(0, comma))), static_cast<float>(parseNumber(text.substr(comma + 1)))};
}

// Lets a colour text have too few parts: the missing ones are read as empty texts.
std::string token(const std::vector<std::string>& tokens, size_t index) { return index < tokens.size() ? tokens[index] : std::string(); }

// The bound itself still counts as equal. NaN is near nothing, and neither are two infinities,
// whose difference is NaN.
bool near(double a, double b) { return std::fabs(a - b) <= static_cast<double>(0.000001f); }
// Much tighter than near: 2^-23 is about 0.00000012, and a difference of exactly that already
// counts as unequal.
bool close(float a, float b) { return std::fabs(a - b) < 0x1p-23f; }

} // namespace

BValue::BValue() = default;
BValue::BValue(unsigned char value) : content_(value) {}
BValue::BValue(int value) : content_(value) {}
BValue::BValue(float value) : content_(value) {}
BValue::BValue(double value) : content_(value) {}
BValue::BValue(bool value) : content_(value) {}
// Without this overload a text literal would become a bool, since a pointer converts to bool
// before it converts to a string class.
BValue::BValue(const char* text) : BValue(std::string(text ? text : "")) {}
BValue::BValue(std::string text) : content_(BBox(std::move(text))) {}
BValue::BValue(long double value) : content_(BBox(value)) {}
BValue::BValue(const Vec2& value) : content_(BBox(value)) {}
BValue::BValue(const Size& value) : content_(BBox(value)) {}
BValue::BValue(const Color3& value) : content_(BBox(value)) {}
BValue::BValue(const Color4F& value) : content_(BBox(value)) {}
BValue::BValue(Vector values) : content_(BBox(std::move(values))) {}
BValue::BValue(Map values) : content_(BBox(std::move(values))) {}
BValue::BValue(UnMap values) : content_(BBox(std::move(values))) {}
BValue::BValue(IntMap values) : content_(BBox(std::move(values))) {}
BValue::BValue(IntUnMap values) : content_(BBox(std::move(values))) {}
BValue::BValue(const BValue& other) = default;
// Leaves the source as NONE. A plain move would leave it with its old kind and an empty box, and
// the next getter would go through a null pointer.
BValue::BValue(BValue&& other) noexcept : content_(std::exchange(other.content_, std::monostate())) {}
BValue::~BValue() = default;

// The copy is complete before the old content goes, so a copy that throws leaves this value as it
// was.
BValue& BValue::operator=(const BValue& other) {
    // The other one may lie inside this one, which copying would destroy first.
    if (this != &other) content_ = Content(other.content_);
    return *this;
}

BValue& BValue::operator=(BValue&& other) noexcept {
    if (this == &other) return *this;
    // The source may be an element of this very value, as in moving the first entry of a vector
    // over the vector. Taking its content out first keeps that alive while the old content is
    // destroyed.
    Content taken = std::exchange(other.content_, std::monostate());
    content_ = std::move(taken);
    return *this;
}

void BValue::clear() { content_ = std::monostate(); }

void BValue::reset(Type type, bool force) {
    // A value of the right kind keeps its content here, not just its kind: an unforced reset to
    // STRING leaves "abc" in place.
    if (!force && checkType(type)) return;
    switch (type) {
    case NONE: clear(); break;
    // The cast picks the byte alternative; a bare 0 would make the value an INT.
    case BYTE: content_ = static_cast<unsigned char>(0); break;
    case INT: content_ = 0; break;
    case FLOAT: content_ = 0.0f; break;
    case DOUBLE: content_ = 0.0; break;
    case BOOL: content_ = false; break;
    case STRING: content_ = BBox<std::string>(); break;
    case VECTOR: content_ = BBox<Vector>(); break;
    case MAP: content_ = BBox<Map>(); break;
    case UNORDERED_MAP: content_ = BBox<UnMap>(); break;
    case INT_MAP: content_ = BBox<IntMap>(); break;
    case INT_UNORDERED_MAP: content_ = BBox<IntUnMap>(); break;
    case POINT: content_ = BBox<Vec2>(); break;
    case SIZE: content_ = BBox<Size>(); break;
    case COLOR_RGB: content_ = BBox(Color3{0, 0, 0}); break;
    case COLOR_RGBA: content_ = BBox(Color4F{0, 0, 0, 0}); break;
    case LONG_DOUBLE: content_ = BBox(0.0L); break;
    }
}

// This and the accessors below return the live container, so changes go straight into the value.
// The reference ends when the value is assigned, cleared or reset to something else.
BValue::Vector& BValue::getValueVector() { return *box<Vector>(); }
const BValue::Vector& BValue::getValueVector() const { return *box<Vector>(); }
BValue::Map& BValue::getValueMap() { return *box<Map>(); }
const BValue::Map& BValue::getValueMap() const { return *box<Map>(); }
BValue::UnMap& BValue::getValueUnMap() { return *box<UnMap>(); }
const BValue::UnMap& BValue::getValueUnMap() const { return *box<UnMap>(); }
BValue::IntMap& BValue::getValueIntMap() { return *box<IntMap>(); }
const BValue::IntMap& BValue::getValueIntMap() const { return *box<IntMap>(); }
BValue::IntUnMap& BValue::getValueIntUnMap() { return *box<IntUnMap>(); }
const BValue::IntUnMap& BValue::getValueIntUnMap() const { return *box<IntUnMap>(); }

const BValue& BValue::at(std::string_view key) const {
    if (checkType(MAP)) {
        // The map's transparent comparison finds a view directly; the hashed map below needs a
        // string built for the search.
        const auto found = getValueMap().find(key);
        return found == getValueMap().end() ? Null : found->second;
    }
    if (checkType(UNORDERED_MAP)) {
        const auto found = getValueUnMap().find(std::string(key));
        return found == getValueUnMap().end() ? Null : found->second;
    }
    return Null;
}

// --- Numbers

double BValue::getDouble() const {
    // Composites are reduced to one number: a point to its length, a size to its width, a colour
    // to its red. Containers and NONE give 0.
    switch (getType()) {
    case BYTE: return *std::get_if<unsigned char>(&content_);
    case INT: return *std::get_if<int>(&content_);
    case FLOAT: return *std::get_if<float>(&content_);
    case DOUBLE: return *std::get_if<double>(&content_);
    case BOOL: return *std::get_if<bool>(&content_) ? 1 : 0;
    case STRING: return parseNumber(*box<std::string>());
    case POINT: return (*box<Vec2>()).length();
    case SIZE: return (*box<Size>()).width;
    case COLOR_RGB: return (*box<Color3>()).r;
    case COLOR_RGBA: return (*box<Color4F>()).r;
    case LONG_DOUBLE: return static_cast<double>(*box<long double>());
    default: return 0;
    }
}

int BValue::getInt() const {
    if (const int* whole = std::get_if<int>(&content_)) return *whole;
    if (checkType(STRING)) return parseInteger(*box<std::string>());
    // A long double skips getDouble, which could round it first. Where the type is wide enough,
    // 2^53 + 1 gives 1 here, but would give 0 after rounding to a double.
    return truncated(checkType(LONG_DOUBLE) ? *box<long double>() : getDouble());
}

// Whole numbers beyond 2^24 can lose their last digit on the way: 16777217 comes out as 16777216.
float BValue::getFloat() const { return static_cast<float>(getDouble()); }

long double BValue::getLongDouble() const {
    if (checkType(LONG_DOUBLE)) return *box<long double>();
    // Here a point counts by its x: (3, 4) gives 3, where getDouble gives the length 5.
    if (checkType(POINT)) return (*box<Vec2>()).x;
    // Reads the whole text, without the cut to seven decimals that getDouble makes.
    if (checkType(STRING)) return engine::toDouble(*box<std::string>());
    return getDouble();
}

bool BValue::getBool() const {
    if (const bool* truth = std::get_if<bool>(&content_)) return *truth;
    // Both are asked because they differ. A point (0, 5) has x 0 but length 5 and is true; a long
    // double too small for a double is 0 in getDouble but not in getLongDouble.
    if (!checkType(STRING)) return getLongDouble() != 0 || getDouble() != 0;
    const std::string& text = *box<std::string>();
    // Any other text is true, "0.0" and the empty one included.
    return text != "false" && text != "0";
}

// --- Composites

Vec2 BValue::getVec2() const {
    switch (getType()) {
    case POINT: return *box<Vec2>();
    case SIZE: return (*box<Size>()).toVec();
    // True fills both halves, unlike the number 1, which gives (1, 0).
    case BOOL: return getBool() ? Vec2(1, 1) : Vec2();
    case STRING: return parsePair(*box<std::string>());
    case COLOR_RGB: return {static_cast<float>((*box<Color3>()).r), static_cast<float>((*box<Color3>()).g)};
    case COLOR_RGBA: return {(*box<Color4F>()).r, (*box<Color4F>()).g};
    default: return {getFloat(), 0};
    }
}

// Takes all of getVec2's conversions, so the text "640,480" also works as a size.
Size BValue::getSize() const { return Size(getVec2()); }

Color3 BValue::getColor3B() const {
    switch (getType()) {
    case COLOR_RGB: return *box<Color3>();
    case COLOR_RGBA: {
        const Color4F& c = *box<Color4F>();
        // Channels are scaled from 0..1 and truncated, not rounded: 0.5 gives 127. Above 1 they
        // wrap, so 2.0 becomes 510 and then 254.
        return {byte(c.r * 255), byte(c.g * 255), byte(c.b * 255)};
    }
    case BOOL: return getBool() ? Color3{255, 255, 255} : Color3{0, 0, 0};
    case STRING: {
        const auto tokens = engine::split(*box<std::string>(), ',');
        // Parts are whole numbers from 0 to 255 here, whereas getColor4F takes the parts of the
        // same text unscaled as floats. Missing parts give 0, so "10,20" is (10, 20, 0).
        const auto part = [&](size_t i) { return static_cast<uint8_t>(parseInteger(token(tokens, i))); };
        return {part(0), part(1), part(2)};
    }
    default: {
        // Numbers and pairs are taken as channel values without scaling: 200 gives (200, 0, 0).
        const Vec2 pair = getVec2();
        return {byte(pair.x), byte(pair.y), 0};
    }
    }
}

Color4F BValue::getColor4F() const {
    switch (getType()) {
    case COLOR_RGBA: return *box<Color4F>();
    case COLOR_RGB: return engine::Color4(*box<Color3>());
    case BOOL: return getBool() ? Color4F(1, 1, 1, 1) : Color4F(0, 0, 0, 1);
    case STRING: {
        if ((*box<std::string>()).empty()) return {0, 0, 0, 1};
        const auto tokens = engine::split(*box<std::string>(), ',');
        const auto part = [&](size_t i) { return static_cast<float>(parseNumber(token(tokens, i))); };
        return {part(0), part(1), part(2), part(3)};
    }
    default: {
        const Vec2 pair = getVec2();
        // NONE counts as a simple type, hence the separate test. It and the containers give opaque
        // black, while numbers, points and sizes get alpha 0: the int 1 gives (1, 0, 0, 0).
        const bool empty = checkType(NONE) || !isSimpleType();
        return {pair.x, pair.y, 0, empty ? 1.0f : 0.0f};
    }
    }
}

// --- Texts

std::string BValue::getString() const {
    switch (getType()) {
    // A byte is written as the character with that code, not as digits: 65 gives "A".
    case BYTE: return std::string(1, static_cast<char>(getByte()));
    case INT: return std::to_string(getInt());
    case FLOAT: return fixed(getFloat(), shortDigits);
    case DOUBLE: return fixed(getDouble(), longDigits);
    case BOOL: return getBool() ? "true" : "false";
    case STRING: return *box<std::string>();
    case POINT: return joined((*box<Vec2>()).x, (*box<Vec2>()).y);
    case SIZE: return joined((*box<Size>()).width, (*box<Size>()).height);
    case COLOR_RGB: {
        const Color3& c = *box<Color3>();
        return std::to_string(c.r) + "," + std::to_string(c.g) + "," + std::to_string(c.b);
    }
    case COLOR_RGBA: {
        const Color4F& c = *box<Color4F>();
        return joined(c.r, c.g, c.b, c.a);
    }
    case LONG_DOUBLE: return fixed(*box<long double>(), longDigits);
    default: return {};
    }
}

std::string BValue::getStringForVisit() const {
    // A byte 65 becomes "65.0000000" here. Doubles pass through float and lose precision on the
    // way; a long double goes to getString and keeps its sixteen decimals.
    return checkType(BYTE) || checkType(INT) || checkType(DOUBLE) ? fixed(getFloat(), shortDigits) : getString();
}

std::string BValue::getDescription() const {
    std::string text = "\n";
    describe(text, 0);
    return text;
}

// Appends to one shared text while it recurses. A vector holding the int 5 comes out of
// getDescription as an empty line, "[", a tab with "0: 5.0000000", and "]".
void BValue::describe(std::string& text, size_t depth) const {
    if (isSimpleType()) {
        text += getStringForVisit() + "\n";
        return;
    }
    const auto entry = [&](const std::string& key, const BValue& value) {
        text.append(depth + 1, '\t').append(key).append(": ");
        value.describe(text, depth + 1);
    };
    // A nested container follows its key and colon, so its bracket has to start a new line.
    if (depth > 0) text += "\n";
    text.append(depth, '\t').append(checkType(VECTOR) ? "[\n" : "{\n");
    if (checkType(VECTOR)) {
        for (size_t i = 0; i < getValueVector().size(); ++i) entry(std::to_string(i), getValueVector()[i]);
    } else if (checkType(MAP)) {
        for (const auto& [key, value] : getValueMap()) entry(key, value);
    } else if (checkType(UNORDERED_MAP)) {
        // Hashed maps are listed in their own iteration order, so two equal ones can give
        // different descriptions.
        for (const auto& [key, value] : getValueUnMap()) entry(key, value);
    } else if (checkType(INT_MAP)) {
        for (const auto& [key, value] : getValueIntMap()) entry(std::to_string(key), value);
    } else {
        for (const auto& [key, value] : getValueIntUnMap()) entry(std::to_string(key), value);
    }
    text.append(depth, '\t').append(checkType(VECTOR) ? "]\n" : "}\n");
}

bool BValue::initWithFormat(const char* format, ...) {
    // The call below refuses any other kind. Unforced, so a text already held survives until the
    // new one is ready and may itself be an argument.
    reset(STRING, false);
    va_list arguments;
    va_start(arguments, format);
    const bool formatted = initWithFormatAndValist(format, arguments);
    va_end(arguments);
    return formatted;
}

bool BValue::initWithFormatAndValist(const char* format, va_list arguments) {
    if (!checkType(STRING)) return false;
    constexpr size_t room = 102400;
    std::string text(room, '\0');
    // Uses up the argument list; a caller that needs it again must copy it beforehand.
    const int length = std::vsnprintf(text.data(), room, format, arguments);
    // The result is the length the full text would have had, so it is capped at the room less the
    // closing zero: 200000 becomes 102399. A failed format gives an empty text and still returns
    // true.
    text.resize(length < 0 ? 0 : std::min(static_cast<size_t>(length), room - 1));
    // Otherwise even a short text would carry the whole 102400-byte buffer along into the value.
    text.shrink_to_fit();
    *box<std::string>() = std::move(text);
    return true;
}

// --- Equality

bool BValue::operator==(const BValue& other) const {
    // Also makes a value that holds NaN equal to itself, which the comparisons below would deny.
    if (this == &other) return true;
    if (getType() != other.getType()) return false;
    switch (getType()) {
    // Being near does not carry over: 0 equals 0.0000008, and that equals 0.0000016, but the first
    // and last differ. Such values are no basis for sorting or hashing.
    case FLOAT: return near(getFloat(), other.getFloat());
    case DOUBLE: return near(getDouble(), other.getDouble());
    case LONG_DOUBLE: return std::fabs(getLongDouble() - other.getLongDouble()) <= static_cast<long double>(0.000001f);
    case POINT:
    case SIZE: return close(getVec2().x, other.getVec2().x) && close(getVec2().y, other.getVec2().y);
    case STRING: return *box<std::string>() == *other.box<std::string>();
    // Containers compare their elements with this same operator, so the tolerances hold at any
    // depth, while map keys must match exactly.
    case VECTOR: return getValueVector() == other.getValueVector();
    case MAP: return getValueMap() == other.getValueMap();
    case UNORDERED_MAP: return getValueUnMap() == other.getValueUnMap();
    case INT_MAP: return getValueIntMap() == other.getValueIntMap();
    case INT_UNORDERED_MAP: return getValueIntUnMap() == other.getValueIntUnMap();
    case COLOR_RGB: return *box<Color3>() == *other.box<Color3>();
    case COLOR_RGBA: return *box<Color4F>() == *other.box<Color4F>();
    // Bytes, ints and bools compare as whole numbers; two NONE values both give 0 and are equal.
    default: return getInt() == other.getInt();
    }
}
