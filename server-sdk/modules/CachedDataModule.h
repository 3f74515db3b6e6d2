#pragma once

#include "server-sdk/device/Utils.h"
#include "server-sdk/modules/FactoryDataModule.h"

#include <string>

namespace VXN::Modules {

// A list that seldom changes. The client names the one it has in every request, and the server sends it only when
// there is another; after a restart it is there again at once.
template <class Kind> class CachedDataModule : public FactoryDataModule<Kind> {
public:
    using Base = FactoryDataModule<Kind>;

    CachedDataModule(Object* parent, const char* name, const char* section, typename Base::Entry entry,
                     const char* contentKey, const std::string& cacheKey)
        : Base(parent, name, section, std::move(entry)), contentKey_(contentKey),
          contentCacheKey_(cacheKey + "::CONTENT"), listCacheKey_(cacheKey + "::DATA") {}

    void Init() override {
        const std::string content = this->GetUtils()->LoadCache(contentCacheKey_);
        const std::string list = this->GetUtils()->LoadCache(listCacheKey_);
        if (content.empty() || list.empty()) return;
        contentIdentifier_ = content;
        this->RunOnMainThread([this, list](Object*) { this->LoadFromCache(FromText(list)); });
    }

    void OnBuildRequest(Json& data) override {
        if (!contentIdentifier_.empty()) data[contentKey_] = contentIdentifier_;
    }

    void OnResponse(Utils::ResponseData* response) override {
        Base::OnResponse(response);
        const Json& data = response->GetData();
        contentIdentifier_ = TextOf(data, contentKey_);
        if (data.contains(this->GetSection()))
            this->GetUtils()->SaveCache(listCacheKey_, ToText(data[this->GetSection()]));
        this->GetUtils()->SaveCache(contentCacheKey_, contentIdentifier_);
    }

    bool ShouldClear(Utils::ResponseData* response) override {
        const Json& data = response->GetData();
        return !data.contains(contentKey_) && !data.contains(this->GetSection());
    }

private:
    const char* contentKey_;
    std::string contentCacheKey_, listCacheKey_;
    std::string contentIdentifier_; // of the list we have
};

} // namespace VXN::Modules
