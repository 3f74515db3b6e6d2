#include "server-sdk/context/Blob.h"

#include "server-sdk/context/Session.h"
#include "server-sdk/context/Settings.h"
#include "server-sdk/device/Utils.h"
#include "server-sdk/formats/Base64.h"
#include "server-sdk/requests/Codec.h"
#include "server-sdk/requests/RequestBuilder.h"

namespace VXN::Context {

Blob::Blob(const Object* parent, std::string name, bool compressed, bool cached)
    : BaseData(parent), name_(std::move(name)), compressed_(compressed), cached_(cached) {}

bool Blob::Update(std::string_view bytes) {
    LogInfo("Blob::Update('<green>%s</>':'<green>%dBytes</>')", name_.c_str(), static_cast<int>(bytes.size()));
    std::string packed;
    if (compressed_) {
        if (const int error = Utils::Compress(bytes, packed)) {
            LogError("Blob::Update Failed %s:%d.", name_.c_str(), error);
            return false;
        }
        bytes = packed;
    }
    buffer_ = Utils::Base64::Encode(bytes);
    if (cached_) GetUtils()->SaveCache("VXN::BLOB~" + name_, buffer_);
    Queue();
    return true;
}

bool Blob::Update() {
    LogInfo("Blob::Update('<green>%s</>')", name_.c_str());
    return Update(data_);
}

bool Blob::Remove() {
    data_.clear();
    buffer_.clear();
    Queue();
    return true;
}

bool Blob::Parse(const Json& value, bool fromCache) {
    std::string bytes;
    if (value.is_string()) {
        bytes = Utils::Base64::Decode(value.get_ref<const std::string&>());
        if (const int error = compressed_ ? Utils::Uncompress(bytes, bytes) : 0) {
            LogError("Blob::Uncompress failed %s:%d.", name_.c_str(), error);
            return false;
        }
    }
    data_ = std::move(bytes);
    onDataUpdate_.Invoke(this, fromCache);
    return true;
}

void Blob::Queue() {
    if (!GetSettings() || !GetSettings()->IsBlobRegistered(this)) return;
    GetSession()->GetRequestBuilder()->AddBlobUpdate(this, Utils::StateSaver::SaveType::Deferred);
}

} // namespace VXN::Context
