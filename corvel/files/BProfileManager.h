#pragma once

#include "corvel/value/BValue.h"

#include <rapidjson/document.h>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

enum BProfileManagerError {
    PE_NONE = 0,
    PE_STRUCTURE = 1, // the file, a slot or its data is no object
    PE_PARTS = 2,     // a slot lacks "meta" or "data"
    PE_META = 3,      // "sese" or "cid" is missing or of the wrong kind
    PE_CID = 4,       // the data was changed outside the program
};

// Values by name, in slots, kept in one file. What is set lasts once flushData has written it.
// A slot is stored with a digest of its values, so that one edited by hand is noticed and dropped.
class BProfileManager {
public:
    using Profile = std::map<std::string, BValue>;

    struct sSaveSlotMeta {
        uint32_t cid = 0; // the digest; 0 until it is worked out
        int seed = 0;     // what the digest begins with
        std::string sese; // the seed as it is stored, enciphered
    };

    BProfileManager();
    virtual ~BProfileManager() = default;

    bool init(const std::string& path);

    // --- The current slot
    virtual void setFloat(const std::string& key, float value) { setValue(key, value); }
    virtual void setInt(const std::string& key, int value) { setValue(key, value); }
    virtual void setString(const std::string& key, const std::string& value) { setValue(key, value); }
    virtual void setBool(const std::string& key, bool value) { setValue(key, value); }
    virtual void setValue(const std::string& key, const BValue& value) { getCurrentSaveSlotProfile()[key] = value; }
    // Whatever simple value is there, converted.
    virtual float getFloat(const std::string& key, float otherwise) { return simple(key) ? simple(key)->getFloat() : otherwise; }
    virtual int getInt(const std::string& key, int otherwise) { return simple(key) ? simple(key)->getInt() : otherwise; }
    virtual std::string getString(const std::string& key, const std::string& otherwise) { return simple(key) ? simple(key)->getString() : otherwise; }
    virtual bool getBool(const std::string& key, bool otherwise) { return simple(key) ? simple(key)->getBool() : otherwise; }
    virtual const BValue& getValue(const std::string& key, const BValue& otherwise);
    // Whether slots must fit their digests.
    virtual void setSaveSlotCidState(bool checked) { checksCid_ = checked; }
    // Whenever the program ends, the file holds either what was written last or what was written before.
    virtual void flushData();

    // --- Slots. The default one is always there.
    bool addSaveSlot(const std::string& name);
    bool isSaveSlotExists(const std::string& name) const { return name == defaultSlot_ || metas_.contains(name); }
    bool delSaveSlot(const std::string& name);
    std::vector<std::string> getSaveSlotsVec() const;
    bool setCurrentSaveSlot(const std::string& name);
    const std::string& getCurrentSaveSlot() const { return currentSlot_; }
    void resetSaveSlot() { currentSlot_ = defaultSlot_; }
    void clearDataFromCurrentSaveSlot();

    // 32 bytes; "profile_key" of the settings unless set. Other keys are refused.
    void setAesKey(const std::string& key);

    const std::vector<BProfileManagerError>& getErrors() const { return errors_; }
    BProfileManagerError getLastError() const { return errors_.empty() ? PE_NONE : errors_.back(); }
    void cleanErrors() { errors_.clear(); }

protected:
    Profile& getCurrentSaveSlotProfile() { return profiles_[currentSlot_]; }
    sSaveSlotMeta generateSaveSlotMeta() const;
    static uint32_t calculateProfileCid(int seed, const Profile& profile);
    void calculateSaveSlotsCid();
    void saveSaveSlotToJsonValue(rapidjson::Value& json, const Profile& profile, const sSaveSlotMeta& meta,
                                 rapidjson::Document::AllocatorType& allocator) const;
    void loadSaveSlotFromJson(const std::string& name, const rapidjson::Value& json);
    void pushBackError(BProfileManagerError error);

private:
    void loadData();
    const BValue* simple(const std::string& key);

    bool checksCid_ = true;
    std::map<std::string, Profile> profiles_;
    std::string path_;
    std::map<std::string, sSaveSlotMeta> metas_;
    std::string currentSlot_ = "Default", defaultSlot_ = "Default";
    std::string key_;
    std::vector<BProfileManagerError> errors_;
};
