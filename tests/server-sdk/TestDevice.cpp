#include "tests/server-sdk/TestDevice.h"

#include "server-sdk/context/DLC.h"
#include "server-sdk/device/Utils.h"

#include <httplib.h>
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
    if (IsKilled()) return;
    if (writesLeft > 0) --writesLeft;
    everSaved.push_back(value);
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

struct TestDevice::Download {
    ~Download() {
        client.stop();
        thread.join();
    }
    httplib::Client client;
    std::thread thread;
};

TestDevice::TestDevice(Phone& phone) : phone_(phone) {}

TestDevice::~TestDevice() {
    if (runnable_.joinable()) runnable_.join();
}

void TestDevice::DownloadFile(VXN::Utils::DownloadListenerI* listener, const std::string& url,
                              const std::string& localPath, const std::string& player, std::uint32_t size,
                              std::int32_t download) {
    using VXN::Utils::Utils;
    const size_t path = url.find('/', std::string_view("http://").size());
    auto& client = downloads_.emplace_back(new Download{httplib::Client(url.substr(0, path)), {}})->client;
    downloads_.back()->thread = std::thread([=, this, &client] {
        const std::filesystem::path file = phone_.folder + localPath;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream out(file, std::ios::binary | std::ios::app);
        std::int64_t present = out.tellp();
        const httplib::Headers headers = {{"Player", player}, {"Range", "bytes=" + std::to_string(present) + '-'}};
        const auto begin = [](const httplib::Response& response) { return response.status < 300; };
        const auto receive = [&](const char* data, size_t length) {
            out.write(data, static_cast<std::streamsize>(length));
            present += static_cast<std::int64_t>(length);
            Utils::WithCurrent([&](Utils& utils) { utils.GetDLC()->OnRegisterProgress(download, present, size); });
            return true;
        };
        const bool complete = present >= size || client.Get(url.substr(path), headers, begin, receive);
        out.close();
        Utils::WithCurrent([&](Utils&) {
            if (complete)
                listener->OnFinish(download);
            else
                listener->OnFail(download, VXN::Utils::DownloadListener::Error::Unknown);
        });
    });
}

std::string TestDevice::GetDataHash(std::string_view bytes) {
    return phone_.IsKilled() ? std::string() : Sha1(bytes);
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
