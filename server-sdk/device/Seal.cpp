/*
 * Encrypts short texts with AES-256-GCM under a key that stays in a file on the device. Seal
 * writes the mark, then the Base64 form of nonce, ciphertext and tag in that order, and Unseal
 * takes the same layout apart and checks the tag before it gives out the text. Both get the key
 * from DeviceKey, so losing or replacing the key file makes earlier sealed texts unreadable.
 */
#include "server-sdk/device/Seal.h"

#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Base64.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <fcntl.h>
#include <memory>
#include <optional>
#include <sys/stat.h>
#include <unistd.h>

namespace VXN::Utils {

namespace {

// Tells sealed texts from plain ones. Changing it would make Unseal return older sealed texts as
// if they were plain.
constexpr std::string_view Mark = "#1#";
constexpr size_t NonceSize = 12, TagSize = 16;
using Key = std::array<unsigned char, 32>;

// A file shorter than 32 bytes counts as no key, so a half-written one is replaced by DeviceKey.
std::optional<Key> ReadKey(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    Key key;
    const ssize_t size = read(file, key.data(), key.size());
    close(file);
    if (size != static_cast<ssize_t>(key.size())) return {};
    return key;
}

// Unseal can also end up creating the key here. The tag check then fails for texts sealed under an
// earlier key, and they come back empty.
std::optional<Key> DeviceKey(const Utils& utils) {
    const std::string path = utils.GetPathToRootFolder() + "vxn.key";
    if (const auto key = ReadKey(path)) return key;

    Key key;
    if (RAND_bytes(key.data(), static_cast<int>(key.size())) != 1) return {};
    // The mode lets only the owner read and write, but it applies only when the file is created.
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) return {};
    const ssize_t size = write(file, key.data(), key.size());
    close(file);
    if (size != static_cast<ssize_t>(key.size())) return {};
    return key;
}

struct Cipher {
    explicit Cipher(const Key& key, const unsigned char* nonce, bool encrypt) : context(EVP_CIPHER_CTX_new()) {
        EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce, encrypt);
    }
    struct Free {
        void operator()(EVP_CIPHER_CTX* c) const { EVP_CIPHER_CTX_free(c); }
    };
    std::unique_ptr<EVP_CIPHER_CTX, Free> context;
};

unsigned char* Bytes(std::string& text, size_t offset = 0) {
    return reinterpret_cast<unsigned char*>(text.data()) + offset;
}

} // namespace

std::string Seal(const Utils& utils, const std::string& text) {
    if (text.empty()) return {};
    const auto key = DeviceKey(utils);
    if (!key) return {};

    // A text of 5 bytes takes 12 + 5 + 16 = 33 bytes, since GCM doesn't pad the ciphertext.
    std::string sealed(NonceSize + text.size() + TagSize, '\0');
    RAND_bytes(Bytes(sealed), NonceSize);
    const Cipher cipher(*key, Bytes(sealed), true);
    int size = 0;
    std::string plain = text;
    EVP_EncryptUpdate(cipher.context.get(), Bytes(sealed, NonceSize), &size, Bytes(plain), static_cast<int>(text.size()));
    EVP_EncryptFinal_ex(cipher.context.get(), Bytes(sealed, NonceSize + text.size()), &size);
    // The tag exists only after the final step, so it has to be fetched last.
    EVP_CIPHER_CTX_ctrl(cipher.context.get(), EVP_CTRL_GCM_GET_TAG, TagSize, Bytes(sealed, NonceSize + text.size()));
    return std::string(Mark) + Base64::Encode(sealed);
}

std::string Unseal(const Utils& utils, const std::string& sealed) {
    if (!sealed.starts_with(Mark)) return sealed;
    std::string bytes = Base64::Decode(std::string_view(sealed).substr(Mark.size()));
    const auto key = DeviceKey(utils);
    // Seal never encrypts an empty text, so 28 bytes or fewer can't hold a sealed one. The check
    // also keeps the subtraction below from wrapping.
    if (!key || bytes.size() <= NonceSize + TagSize) return {};

    std::string text(bytes.size() - NonceSize - TagSize, '\0');
    const Cipher cipher(*key, Bytes(bytes), false);
    int size = 0;
    EVP_DecryptUpdate(cipher.context.get(), Bytes(text), &size, Bytes(bytes, NonceSize), static_cast<int>(text.size()));
    EVP_CIPHER_CTX_ctrl(cipher.context.get(), EVP_CTRL_GCM_SET_TAG, TagSize, Bytes(bytes, bytes.size() - TagSize));
    // The decrypted bytes count only once the tag has matched. A wrong key or a changed byte gives
    // an empty text instead.
    return EVP_DecryptFinal_ex(cipher.context.get(), Bytes(text, text.size()), &size) == 1 ? text : std::string();
}

} // namespace VXN::Utils
