#include "Classes/Phone/PhotoStorage.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"

#include <ranges>

PhotoStorage& PhotoStorage::getInstance() {
    static PhotoStorage instance;
    return instance;
}

PhotoStorage::PhotoStorage() { loadStoredPhotos(); }

void PhotoStorage::loadPhotoStorageConfig(const std::string& path) {
    if (path.empty()) return;
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* pairs = memberOf(file, "content");
    if (!pairs || !pairs->IsArray()) return;
    for (const rapidjson::Value& pair : pairs->GetArray()) {
        const char *small = textOf(pair, "small_photo_str_id"), *big = textOf(pair, "big_photo_str_id");
        if (small && big && *small && *big) bigBySmall_[small] = big;
    }
}

void PhotoStorage::loadStoredPhotos() {
    // Not with the making: a reset may come before the resources are known.
    if (const BResourceManager* resources = BGameManager::getInstance()->getResourceManager(); resources && bigBySmall_.empty())
        loadPhotoStorageConfig(resources->getResPath("PHOTO_STORAGE_CONFIG"));

    const auto take = [this](const auto& values) {
        photos_.resize(values.size());
        auto photo = photos_.begin();
        for (const BValue& value : values) readText(value, *photo++);
    };
    const BValue saved = PlayerProfile::getInstance().getValueFromTag("PHOTOS", "PH_STORE", {});
    if (saved.checkType(BValue::VECTOR)) take(saved.getValueVector());
    if (saved.checkType(BValue::MAP)) take(std::views::values(saved.getValueMap()));
}

void PhotoStorage::saveStoredPhotos() const { PlayerProfile::getInstance().setValueToTag("PHOTOS", "PH_STORE", BValue::Vector(photos_.begin(), photos_.end())); }

void PhotoStorage::addNewPhotoIDToStore(const std::string& id) {
    photos_.push_front(id);
    saveStoredPhotos();
}

std::string PhotoStorage::getSmallPhotoID(const std::string& id) const {
    const auto found = std::ranges::find_if(bigBySmall_, [&](const auto& pair) { return pair.second == id; });
    return found == bigBySmall_.end() ? id : found->first;
}

std::string PhotoStorage::getBigPhotoID(const std::string& id) const {
    const std::string* big = findById(bigBySmall_, id);
    return big ? *big : id;
}
