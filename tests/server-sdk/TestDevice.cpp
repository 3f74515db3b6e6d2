#include "tests/server-sdk/TestDevice.h"

#include <openssl/sha.h>

#include <cstdlib>
#include <fstream>
#include <sstream>

Phone::Phone() {
    std::string name = std::filesystem::temp_directory_path() / "vxn-XXXXXX";
    folder = std::string(mkdtemp(name.data())) + '/';
}

Phone::~Phone() {
    std::filesystem::remove_all(folder);
}

std::string Phone::Load(const std::string& key) {
    const std::lock_guard locked(lock);
    const auto found = cache.find(key);
    return found == cache.end() ? std::string() : found->second;
}

void Phone::Save(const std::string& key, const std::string& value) {
    const std::lock_guard locked(lock);
    if (value.empty())
        cache.erase(key);
    else
        cache[key] = value;
}

std::string Sha1(std::string_view bytes) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    std::string text;
    for (const unsigned char byte : digest) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

TestDevice::~TestDevice() {
    if (runnable_.joinable()) runnable_.join();
}

std::string TestDevice::GetDataHash(std::string_view bytes) {
    return Sha1(bytes);
}

std::string TestDevice::GetFileHash(const std::string& path) {
    std::ifstream file(phone_.folder + path, std::ios::binary);
    if (!file) return {};
    std::ostringstream content;
    content << file.rdbuf();
    return Sha1(content.str());
}

void TestDevice::GetFileHashAsync(const std::string& path, std::function<void(const std::string&)> callback) {
    std::thread([hash = GetFileHash(path), callback = std::move(callback)] { callback(hash); }).join();
}

void TestDevice::PostRunnable(std::uint32_t, std::function<void()> task) {
    if (runnable_.joinable()) runnable_.join();
    runnable_ = std::thread(std::move(task));
}
