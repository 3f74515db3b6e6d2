#include "corvel/files/Aes.h"

#include <array>
#include <bit>
#include <cstring>

#include <openssl/crypto.h>

// FIPS-197. A block is four columns of four bytes; two round keys are worked out at a time.

namespace {

constexpr int rounds = 14;

constexpr uint8_t doubled(uint8_t x) { return static_cast<uint8_t>((x << 1) ^ (x & 0x80 ? 0x1b : 0)); }

constexpr uint8_t product(uint8_t a, uint8_t b) {
    uint8_t sum = 0;
    for (; b; b >>= 1, a = doubled(a))
        if (b & 1) sum ^= a;
    return sum;
}

struct Boxes {
    std::array<uint8_t, 256> forward{}, back{};
};

constexpr Boxes makeBoxes() {
    Boxes boxes;
    // Through all numbers but 0 as powers of 3, with their inverses as powers of 1/3.
    uint8_t number = 1, inverse = 1;
    do {
        number = static_cast<uint8_t>(number ^ doubled(number));
        inverse = product(inverse, 0xf6);
        boxes.forward[number] = static_cast<uint8_t>(inverse ^ std::rotl(inverse, 1) ^ std::rotl(inverse, 2) ^ std::rotl(inverse, 3) ^ std::rotl(inverse, 4) ^ 0x63);
    } while (number != 1);
    boxes.forward[0] = 0x63;
    for (int i = 0; i < 256; ++i) boxes.back[boxes.forward[i]] = static_cast<uint8_t>(i);
    return boxes;
}

constexpr Boxes boxes = makeBoxes();

// Each word takes in the one before it, and the first one the last.
void mixWord(uint8_t* key, int word, uint8_t constant) {
    const uint8_t* previous = key + 4 * ((word + 7) % 8);
    for (int i = 0; i < 4; ++i) {
        const uint8_t byte = previous[word == 0 ? (i + 1) % 4 : i];
        key[4 * word + i] ^= word % 4 == 0 ? boxes.forward[byte] : byte;
    }
    if (word == 0) key[0] ^= constant;
}

void nextKeys(uint8_t* key, uint8_t constant) {
    for (int word = 0; word < 8; ++word) mixWord(key, word, constant);
}

void previousKeys(uint8_t* key, uint8_t constant) {
    for (int word = 7; word >= 0; --word) mixWord(key, word, constant);
}

void addKey(uint8_t* block, const uint8_t* key) {
    for (int i = 0; i < 16; ++i) block[i] ^= key[i];
}

// Row r moves r columns; the other way with 4 - r.
void substituteAndShift(uint8_t* block, const std::array<uint8_t, 256>& box, bool back) {
    uint8_t old[16];
    std::memcpy(old, block, 16);
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row) block[4 * column + row] = box[old[4 * ((column + (back ? 4 - row : row)) % 4) + row]];
}

void mixColumns(uint8_t* block, const std::array<uint8_t, 4>& factors) {
    for (int column = 0; column < 4; ++column) {
        uint8_t old[4];
        std::memcpy(old, block + 4 * column, 4);
        for (int row = 0; row < 4; ++row) {
            uint8_t sum = 0;
            for (int i = 0; i < 4; ++i) sum ^= product(old[(row + i) % 4], factors[i]);
            block[4 * column + row] = sum;
        }
    }
}

} // namespace

void aes256_init(aes256_context* context, const uint8_t* key) {
    std::memcpy(context->key, key, 32);
    std::memcpy(context->enckey, key, 32);
    std::memcpy(context->deckey, key, 32);
    for (uint8_t constant = 1; constant < 0x80; constant = doubled(constant)) nextKeys(context->deckey, constant);
}

void aes256_encrypt_ecb(aes256_context* context, uint8_t* block) {
    uint8_t* key = context->key;
    std::memcpy(key, context->enckey, 32);
    uint8_t constant = 1;
    addKey(block, key);
    for (int round = 1; round <= rounds; ++round) {
        substituteAndShift(block, boxes.forward, false);
        if (round < rounds) mixColumns(block, {2, 3, 1, 1});
        if (round % 2 == 0) {
            nextKeys(key, constant);
            constant = doubled(constant);
        }
        addKey(block, key + 16 * (round % 2));
    }
}

void aes256_decrypt_ecb(aes256_context* context, uint8_t* block) {
    uint8_t* key = context->key;
    std::memcpy(key, context->deckey, 32);
    uint8_t constant = 0x40;
    for (int round = rounds; round > 0; --round) {
        addKey(block, key + 16 * (round % 2));
        if (round < rounds) mixColumns(block, {14, 11, 13, 9});
        substituteAndShift(block, boxes.back, true);
        if (round % 2 == 0) {
            previousKeys(key, constant);
            constant >>= 1;
        }
    }
    addKey(block, key);
}

void aes256_done(aes256_context* context) { OPENSSL_cleanse(context, sizeof *context); }
