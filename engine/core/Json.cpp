/*
 * Turns JSON text into a Value without building a document in between. The reader sends events to
 * Builder, which keeps a stack of open lists and maps; a closed one is put into the one below it,
 * and the outermost value becomes the result. An event that returns false ends the parse, and the
 * caller then gets nothing.
 */
#include "engine/core/Json.h"

#include <rapidjson/reader.h>

#include <utility>

namespace engine {
namespace {

constexpr size_t deepest = 64;

// Takes the parser's events and holds the lists and maps that are still open.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
public:
    Value result;

    bool Null() { return put({}); }
    bool Bool(bool value) { return put(value); }
    bool Int(int value) { return put(value); }
    // Numbers too large for an int are kept as doubles, which are exact up to 2^53; beyond that,
    // the lowest digits may be rounded.
    bool Uint(unsigned value) { return put(static_cast<double>(value)); }
    bool Int64(int64_t value) { return put(static_cast<double>(value)); }
    bool Uint64(uint64_t value) { return put(static_cast<double>(value)); }
    bool Double(double value) { return put(value); }
    bool String(const char* text, unsigned length, bool) { return put(std::string(text, length)); }

    bool StartArray() { return open(); }
    bool EndArray(unsigned) {
        // The content is moved out and its level popped before put, so that it lands in the
        // enclosing level and not in itself.
        Value::List list = std::move(open_.back().list);
        open_.pop_back();
        return put(std::move(list));
    }
    bool StartObject() { return open(); }
    bool Key(const char* text, unsigned length, bool) {
        // The key waits on its own level while a nested list or map is filled above it.
        open_.back().key.emplace(text, length);
        return true;
    }
    bool EndObject(unsigned) {
        Value::Map map = std::move(open_.back().map);
        open_.pop_back();
        return put(std::move(map));
    }

private:
    struct Open {
        Value::List list;
        Value::Map map;
        std::optional<std::string> key; // of the member that comes next
    };

    bool open() {
        open_.emplace_back();
        // The 64th open level still passes; the 65th stops the parse.
        return open_.size() <= deepest;
    }

    bool put(Value value) {
        if (open_.empty()) {
            result = std::move(value);
            return true;
        }
        Open& into = open_.back();
        // A waiting key means the level is a map. Taking it out leaves the level ready for the
        // next one, and where a key comes twice the later value wins.
        if (into.key) into.map.insert_or_assign(*std::exchange(into.key, std::nullopt), std::move(value));
        else into.list.push_back(std::move(value));
        return true;
    }

    std::vector<Open> open_;
};

} // namespace

std::optional<Value> valueFromJson(std::string_view text) {
    // The iterative parser keeps its state off the call stack, so deep nesting can't exhaust that.
    // Malformed UTF-8 fails the parse.
    constexpr unsigned flags = rapidjson::kParseIterativeFlag | rapidjson::kParseCommentsFlag
        | rapidjson::kParseValidateEncodingFlag;
    rapidjson::MemoryStream bytes(text.data(), text.size());
    // Skips a byte order mark at the start. The size given above means the text needs no closing
    // zero.
    rapidjson::EncodedInputStream<rapidjson::UTF8<>, rapidjson::MemoryStream> stream(bytes);
    rapidjson::Reader reader;
    Builder builder;
    if (!reader.Parse<flags>(stream, builder)) return std::nullopt;
    return std::move(builder.result);
}

} // namespace engine
