#pragma once

#include <zlib.h>

#include <cstdint>
#include <string_view>

// The cipher that zip files have always had. Each byte is combined with the pad, and then the pad moves on
// with the plain byte.
class ZipCipher {
public:
    explicit ZipCipher(std::string_view password) {
        for (const char letter : password) moveOn(static_cast<uint8_t>(letter));
    }

    uint8_t pad() const {
        const uint32_t low = (keys_[2] & 0xffff) | 2;
        return static_cast<uint8_t>(low * (low ^ 1) >> 8);
    }
    void moveOn(uint8_t plain) {
        keys_[0] = mixed(keys_[0], plain);
        keys_[1] = (keys_[1] + (keys_[0] & 0xff)) * 134775813 + 1;
        keys_[2] = mixed(keys_[2], keys_[1] >> 24);
    }
    void decipher(char* bytes, size_t length) {
        for (char* byte = bytes; byte != bytes + length; ++byte) {
            const auto plain = static_cast<uint8_t>(static_cast<uint8_t>(*byte) ^ pad());
            moveOn(plain);
            *byte = static_cast<char>(plain);
        }
    }

private:
    uint32_t mixed(uint32_t key, uint32_t byte) const { return static_cast<uint32_t>(table_[(key ^ byte) & 0xff]) ^ (key >> 8); }

    const z_crc_t* table_ = get_crc_table();
    uint32_t keys_[3] = {0x12345678, 0x23456789, 0x34567890};
};
