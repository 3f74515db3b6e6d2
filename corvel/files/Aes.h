#pragma once

#include <cstdint>

// AES with a key of 32 bytes, block by block.
extern "C" {

struct aes256_context {
    uint8_t key[32];
};

void aes256_init(aes256_context* context, const uint8_t* key);
// In place, 16 bytes.
void aes256_encrypt_ecb(aes256_context* context, uint8_t* block);
void aes256_decrypt_ecb(aes256_context* context, uint8_t* block);
void aes256_done(aes256_context* context);
}
