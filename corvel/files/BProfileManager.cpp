/*
 * Keeps named slots of values in memory and stores them all in one JSON file. A slot has its
 * values in profiles_ and its seed and digest in metas_, under the same name. init reads the file
 * and then makes sure of the default slot; after that, getters and setters work on the current
 * slot, and flushData renews the digests and writes everything. Loading works each digest out
 * again from the deciphered seed and drops a slot that doesn't match, while errors_ collects what
 * went wrong.
 */
#include "corvel/files/BProfileManager.h"

#include "corvel/files/AppSettings.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/value/BJsonHelper.h"
#include "corvel/view/BGDManagerHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/files/Files.h"

#include <xxhash.h>

#include <memory>

namespace {

constexpr int highestSeed = 65536;
constexpr size_t keyLength = 32;

// What a value is once it has been written and read: digests are compared after that.
BValue asReadBack(const BValue& value) {
    // Values in memory and values from the file both pass through here before they are digested,
    // so a change of form caused by the conversion to JSON affects both sides alike. The document
    // only lends its allocator, and a value that can't be converted counts as an empty BValue.
    rapidjson::Document document;
    rapidjson::Value json;
    BValue read;
    if (BJsonHelper::saveBValueToJsonValue(json, value, document.GetAllocator())) BJsonHelper::parseBValueFromJsonValue(json, read);
    return read;
}

} // namespace

// The key has to be there before init, because loadData deciphers the seeds with it.
BProfileManager::BProfileManager() { setAesKey(appSetting("profile_key")); }

bool BProfileManager::init(const std::string& path) {
    path_ = path;
    loadData();
    // Adds an empty default slot if the file brought none, and leaves a loaded one as it is.
    profiles_[defaultSlot_];
    sSaveSlotMeta& meta = metas_[defaultSlot_];
    // A cid of 0 means that no digest was loaded: on a first run, after the stored slot was
    // dropped, or when it was saved without ever having had a digest. The slot then gets a new
    // seed.
    if (meta.cid == 0) meta = generateSaveSlotMeta();
    return true;
}

void BProfileManager::setAesKey(const std::string& key) {
    if (key.size() == keyLength) key_ = key;
    else engine::logError("[BProfileManager::setAesKey] a key must have %zu bytes, this one has %zu", keyLength, key.size());
}

// --- The current slot

const BValue& BProfileManager::getValue(const std::string& key, const BValue& otherwise) {
    // The result refers either to the stored value or to the caller's own fallback, so a temporary
    // passed as fallback must not be used beyond the full expression. Looking with find keeps a
    // question from adding the key.
    const Profile& profile = getCurrentSaveSlotProfile();
    const auto found = profile.find(key);
    return found == profile.end() ? otherwise : found->second;
}

const BValue* BProfileManager::simple(const std::string& key) {
    const Profile& profile = getCurrentSaveSlotProfile();
    const auto found = profile.find(key);
    // Null for a missing key and for a value that isn't simple; the typed getters answer both with
    // their fallback.
    return found != profile.end() && found->second.isSimpleType() ? &found->second : nullptr;
}

void BProfileManager::clearDataFromCurrentSaveSlot() {
    // The slot and its seed remain, and unlike the setters this writes the file at once.
    getCurrentSaveSlotProfile().clear();
    flushData();
}

// --- Slots

bool BProfileManager::addSaveSlot(const std::string& name) {
    if (isSaveSlotExists(name)) return false;
    profiles_[name].clear();
    metas_[name] = generateSaveSlotMeta();
    return true;
}

bool BProfileManager::delSaveSlot(const std::string& name) {
    // The default name is tested first, so its meta is never erased. The erased count then tells
    // whether the slot existed.
    if (name == defaultSlot_ || metas_.erase(name) == 0) return false;
    profiles_.erase(name);
    // Else the next look at a value would bring the slot back.
    if (name == currentSlot_) resetSaveSlot();
    return true;
}

std::vector<std::string> BProfileManager::getSaveSlotsVec() const {
    std::vector<std::string> names;
    for (const auto& [name, meta] : metas_) names.push_back(name);
    return names;
}

bool BProfileManager::setCurrentSaveSlot(const std::string& name) {
    if (!isSaveSlotExists(name)) return false;
    currentSlot_ = name;
    return true;
}

// --- Digests

BProfileManager::sSaveSlotMeta BProfileManager::generateSaveSlotMeta() const {
    sSaveSlotMeta meta;
    meta.seed = engine::randomInt(0, highestSeed);
    // The seed is enciphered as text. Loading goes the other way: decipher, wrap the text in a
    // BValue, take the int.
    meta.sese = BCommonHelper::aesEncrypt(BValue(meta.seed).getString(), key_);
    if (meta.sese.empty()) meta.seed = 0; // it couldn't be stored, and 0 is what is read then
    return meta;
}

uint32_t BProfileManager::calculateProfileCid(int seed, const Profile& profile) {
    const std::unique_ptr<XXH32_state_t, XXH_errorcode (*)(XXH32_state_t*)> state(XXH32_createState(), XXH32_freeState);
    // The map hands out its keys sorted, so neither the order of setting nor the order in the file
    // changes the digest. The seed makes equal values in two slots give different digests as a
    // rule.
    XXH32_reset(state.get(), static_cast<uint32_t>(seed));
    for (const auto& [key, value] : profile) {
        const std::string fed = key + asReadBack(value).getDescription();
        XXH32_update(state.get(), fed.data(), fed.size());
    }
    return XXH32_digest(state.get());
}

void BProfileManager::calculateSaveSlotsCid() {
    for (const auto& [name, profile] : profiles_) {
        sSaveSlotMeta& meta = metas_[name];
        meta.cid = calculateProfileCid(meta.seed, profile);
    }
}

// --- The file

void BProfileManager::pushBackError(BProfileManagerError error) {
    // Indexed by the error's number, so the order must follow BProfileManagerError: PE_META is 3
    // and finds the text about "sese" and "cid".
    static constexpr const char* messages[] = {"", "Wrong profile structure.", "No \"meta\" or \"data\" object in profile.",
                                               "No \"sese\" or \"cid\" object in meta.", "Wrong CID check, dont try to trick me"};
    if (error == PE_NONE) return;
    errors_.push_back(error);
    const auto index = static_cast<size_t>(error);
    engine::logError("BProfileManager ERROR: %s", index < std::size(messages) ? messages[index] : "");
}

void BProfileManager::loadData() {
    const engine::Files& files = engine::Files::get();
    const std::string content = files.readText(path_);
    // A missing or empty file is a normal first start and no error.
    if (content.empty()) return;
    // errors_ may still hold entries from an earlier init. Only growth counts: 2 before and 3
    // after means that this file is damaged.
    const size_t errorsBefore = errors_.size();
    rapidjson::Document document;
    if (!BGDManagerHelper::parseText(content, document)) {
        pushBackError(PE_STRUCTURE);
    } else {
        // A bad slot reports its own error, and the others are still loaded.
        for (const auto& slot : document.GetObject()) loadSaveSlotFromJson(BJsonHelper::getText(slot.name), slot.value);
    }
    if (errors_.size() == errorsBefore) return;
    // The next write leaves out what couldn't be read, and somebody may want to mend it.
    const std::string aside = path_ + ".broken";
    engine::logError("[BProfileManager::loadData] \"%s\" is damaged; it is kept as \"%s\"", path_.c_str(), aside.c_str());
    files.write(content, aside);
}

void BProfileManager::loadSaveSlotFromJson(const std::string& name, const rapidjson::Value& json) {
    if (!json.IsObject()) return pushBackError(PE_STRUCTURE);
    const auto *meta = BGDManagerHelper::find(json, "meta"), *data = BGDManagerHelper::find(json, "data");
    if (!meta || !data) return pushBackError(PE_PARTS);
    const auto *sese = BGDManagerHelper::find(*meta, "sese"), *cid = BGDManagerHelper::find(*meta, "cid");
    if (!sese || !cid || !sese->IsString() || !cid->IsUint()) return pushBackError(PE_META);
    if (!data->IsObject()) return pushBackError(PE_STRUCTURE);

    sSaveSlotMeta read{cid->GetUint(), 0, BJsonHelper::getText(*sese)};
    // With a different key the seed comes out different too, as a rule, and the digest check below
    // then refuses the slot.
    read.seed = BValue(BCommonHelper::aesDecrypt(read.sese, key_)).getInt();
    Profile& profile = profiles_[name];
    for (const auto& entry : data->GetObject()) {
        BValue& value = profile[BJsonHelper::getText(entry.name)];
        // The key may be there already, from an earlier init or twice in the file; the last value
        // wins and nothing of the former one is left.
        value.clear();
        BJsonHelper::parseBValueFromJsonValue(entry.value, value);
    }
    if (checksCid_ && calculateProfileCid(read.seed, profile) != read.cid) {
        // Ends the reference profile as well, so nothing may touch it from here on. The meta is
        // stored after this check, so a refused slot leaves none behind.
        profiles_.erase(name);
        return pushBackError(PE_CID);
    }
    metas_[name] = read;
}

void BProfileManager::saveSaveSlotToJsonValue(rapidjson::Value& json, const Profile& profile, const sSaveSlotMeta& meta,
                                              rapidjson::Document::AllocatorType& allocator) const {
    rapidjson::Value about(rapidjson::kObjectType), data(rapidjson::kObjectType);
    about.AddMember("sese", BJsonHelper::makeText(meta.sese, allocator), allocator);
    about.AddMember("cid", meta.cid, allocator);
    for (const auto& [key, value] : profile) {
        // AddMember moves the value out and leaves null, so each round needs its own. The
        // allocator must be that of the document which json ends up in.
        rapidjson::Value stored;
        BJsonHelper::saveBValueToJsonValue(stored, value, allocator);
        data.AddMember(BJsonHelper::makeText(key, allocator), stored, allocator);
    }
    json.SetObject();
    json.AddMember("meta", about, allocator);
    json.AddMember("data", data, allocator);
}

void BProfileManager::flushData() {
    // Without checking, the digests are written as they stand, so values changed meanwhile won't
    // fit them when a later load does check.
    if (checksCid_) calculateSaveSlotsCid();
    rapidjson::Document document;
    document.SetObject();
    auto& allocator = document.GetAllocator();
    for (const auto& [name, profile] : profiles_) {
        rapidjson::Value slot;
        saveSaveSlotToJsonValue(slot, profile, metas_[name], allocator);
        document.AddMember(BJsonHelper::makeText(name, allocator), slot, allocator);
    }
    engine::Files::get().write(BGDManagerHelper::fileTextOf(document), path_);
}
