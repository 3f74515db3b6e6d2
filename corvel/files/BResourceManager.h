#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>
#include <vector>

// Numbered as callers know them.
enum eResourceType {
    RT_UNDEFINED, RT_TEX, RT_TEX_PACK, RT_BMFONT, RT_TTFFONT, RT_M_PARTICLE, RT_VAO, RT_VIDEO, RT_OGG_SOUND, RT_SP_SKEL, RT_SP_ATLAS,
    RT_SH_FRAG, RT_SH_VERT,
    RT_PTC_PLIST, // known by its path only; lists have no word for it
};

struct sResourceInfo {
    std::string path;
    eResourceType type = RT_UNDEFINED;
    BValue params;
};

class BResourceManagerEnumerator {
public:
    virtual ~BResourceManagerEnumerator() = default;
    // True to go on.
    virtual bool onResourceManagerEnumerate(const std::string& id, const sResourceInfo& info) = 0;
};

// Files by id, so that they can move without touching whoever uses them. Ids come from JSON lists, which may include
// others; what an included list says goes over what the including one said.
// While editing, the manager also remembers which list each id came from, and writes lists back.
class BResourceManager {
public:
    struct sResourceFileMeta {
        std::string path;
        std::vector<std::string> includes, resources; // only known while editing
    };

    // What look-ups answer when they find nothing.
    static const std::string sEmptyString;
    static const BValue sEmptyValue;

    virtual ~BResourceManager() = default;
    void init(bool editing) { editing_ = editing; }

    // --- Looking up
    const sResourceInfo* getResInfo(const std::string& id) const;
    const std::string& getResPath(const std::string& id) const;
    eResourceType getResType(const std::string& id) const;
    const BValue& getResParams(const std::string& id) const;
    bool isResIDExists(const std::string& id) const { return getResInfo(id); }
    bool isResIDFileExists(const std::string& id) const;
    // Walks through all of them.
    std::string getResIDByResPathSlow(const std::string& path) const;
    void enumerateResMap(BResourceManagerEnumerator* enumerator) const;
    void fillResIDVecForType(eResourceType type, std::vector<std::string>& ids) const;
    void fillResInfoVecForType(eResourceType type, std::vector<const sResourceInfo*>& infos) const;
    const std::map<std::string, sResourceFileMeta>& getResFilesMetaMap() const { return files_; }
    const sResourceFileMeta* getResFileMeta(const std::string& path) const;
    // Moves on whenever ids may have changed.
    unsigned getVersion() const { return version_; }

    static eResourceType getResourceTypeFromString(const std::string& text);
    static std::string getStringFromResourceType(eResourceType type);
    static eResourceType detecteResourceType(const std::string& path);

    // --- Lists. One that is loaded already isn't read again, but for those that another one includes.
    void loadResFile(const std::string& path);
    bool clearResMetaByPath(const std::string& path);
    void addRes(const std::string& id, const sResourceInfo& info, const std::string& owner);
    // Without an owner every list forgets the id.
    void delRes(const std::string& id, const std::string& owner);
    bool addIncludes(const std::string& list, const std::string& include);
    void setSaveFolderPath(const std::string& folder);
    const std::string& getSaveFolderPath();

    // --- Only while editing
    void createResFile(const std::string& path, bool keep);
    bool saveResFile(const std::string& path);
    void saveAllResFiles();
    bool removeResFile(const std::string& path, bool deleteFile, bool recursive, bool deleteIncludedFiles);
    void changeResOwner(const std::string& id, const std::string& newOwner, const std::string& oldOwner);

private:
    void load(const std::string& path, std::vector<std::string>& expanded);
    bool forget(const std::string& path);

    bool editing_ = false;
    std::string saveFolder_;
    std::map<std::string, sResourceFileMeta> files_;
    std::map<std::string, sResourceInfo> resources_;
    unsigned version_ = 0;
};
