#include "engine/skeleton/PackedValue.h"

#include <bit>
#include <cstdint>

namespace engine {
namespace {

constexpr int deepest = 16;

// Whatever runs past the end, or is nested without end, leaves the reader failed.
class Unpacker {
public:
    explicit Unpacker(std::string_view bytes) : rest_(bytes) {}

    Value value(int depth = 0) {
        if (depth > deepest) return fail();
        switch (byte()) {
        case 'N': return static_cast<double>(number());
        case 'F': return list(4, [&] { return Value(static_cast<double>(number())); });
        case 'L': return list(1, [&] { return value(depth + 1); });
        case 'T': return std::string(text());
        case 'M': return map(depth);
        default: return fail();
        }
    }

    bool hasRead() const { return !failed_ && rest_.empty(); }

private:
    Value fail() {
        failed_ = true;
        rest_ = {};
        return {};
    }

    std::string_view take(size_t count) {
        if (count > rest_.size()) {
            fail();
            return {};
        }
        const auto taken = rest_.substr(0, count);
        rest_.remove_prefix(count);
        return taken;
    }

    uint8_t byte() {
        const auto taken = take(1);
        return taken.empty() ? 0 : static_cast<uint8_t>(taken[0]);
    }

    float number() {
        uint32_t bits = 0;
        int shift = 0;
        for (const char c : take(4)) {
            bits |= static_cast<uint32_t>(static_cast<uint8_t>(c)) << shift;
            shift += 8;
        }
        return std::bit_cast<float>(bits);
    }

    // Of things that take at least so many bytes each: no more than can follow.
    size_t count(size_t smallest) {
        size_t result = 0;
        for (int shift = 0; shift < 28; shift += 7) {
            const uint8_t next = byte();
            result |= static_cast<size_t>(next & 0x7F) << shift;
            if (next < 0x80) break;
        }
        if (result > rest_.size() / smallest) fail();
        return failed_ ? 0 : result;
    }

    std::string_view text() { return take(count(1)); }

    template <class Read> Value list(size_t smallest, Read read) {
        Value::List result(count(smallest));
        for (Value& item : result) {
            if (failed_) break;
            item = read();
        }
        return result;
    }

    Value map(int depth) {
        Value::Map result;
        for (size_t left = count(2); left > 0 && !failed_; --left) {
            std::string key(text());
            result.insert_or_assign(std::move(key), value(depth + 1));
        }
        return result;
    }

    std::string_view rest_;
    bool failed_ = false;
};

} // namespace

std::optional<Value> valueFromPacked(std::string_view bytes) {
    Unpacker unpacker(bytes);
    Value result = unpacker.value();
    if (!unpacker.hasRead()) return std::nullopt;
    return result;
}

} // namespace engine
