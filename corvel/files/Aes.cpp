/*
 * Enciphers or deciphers one 16-byte block in place with AES-256 in ECB mode, through OpenSSL. A
 * context holds the bare key and nothing more, so each call sets the cipher up anew and no state
 * passes from block to block.
 */
#include "corvel/files/Aes.h"

#include <cstring>
#include <memory>

#include <openssl/evp.h>

namespace {

void cipher(const aes256_context& context, uint8_t* block, bool enciphers) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> work(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int length = 0;
    EVP_CipherInit_ex(work.get(), EVP_aes_256_ecb(), nullptr, context.key, nullptr, enciphers);
    // With padding on, deciphering would hold the block back for a final call.
    EVP_CIPHER_CTX_set_padding(work.get(), 0);
    EVP_CipherUpdate(work.get(), block, &length, block, 16);
}

} // namespace

void aes256_init(aes256_context* context, const uint8_t* key) { std::memcpy(context->key, key, sizeof context->key); }
void aes256_encrypt_ecb(aes256_context* context, uint8_t* block) { cipher(*context, block, true); }
void aes256_decrypt_ecb(aes256_context* context, uint8_t* block) { cipher(*context, block, false); }
void aes256_done(aes256_context* context) { OPENSSL_cleanse(context, sizeof *context); }
