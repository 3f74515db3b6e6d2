#pragma once

#include "corvel/files/BProfileManager.h"

// The device's own store: sounds, volumes, language ... Slots changed outside the program are taken all the same.
class LocalStorage : public BProfileManager {
public:
    using Json = rapidjson::Value;
    using Allocator = rapidjson::Document::AllocatorType;

    // For BGameManager::createProfileManager, which keeps it.
    static LocalStorage* create();

    // Gives a slot, as files have it, a new seed and digest. One without data stays as it is.
    void recalcSaveMetaData(Json& slot, Allocator& allocator) const;
    // Puts the slot in the place of "Player", and stores it. What has no data is refused, and the old slot stays.
    void applySave(const Json& slot);
    // The current slot.
    void getProfileSave(Json& slot, Allocator& allocator);
    // Of a slot; of the current one where there is no such slot.
    const Profile& getTagData(const std::string& slot);
    // Unless "DISABLE_FLUSH_DATA" forbids it.
    void parentSafelyFlushData();
};
