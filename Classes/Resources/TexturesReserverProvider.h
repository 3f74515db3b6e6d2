#pragma once

#include "Classes/Resources/ITexturesReserverNotifyer.h"

// How the textures reserver is used: it remembers the groups its owner asked for, touches and hears of no others,
// and gives them back when the owner goes.
class TexturesReserverProvider {
public:
    // With the game's one reserver.
    TexturesReserverProvider();
    // Without one nothing is loaded.
    explicit TexturesReserverProvider(ITexturesReserverNotifyer* reserver);
    TexturesReserverProvider(const TexturesReserverProvider&) = delete;
    TexturesReserverProvider& operator=(const TexturesReserverProvider&) = delete;
    virtual ~TexturesReserverProvider();

    virtual void onGroupLoaded(int id) {}
    virtual void onAsyncTextureLoadFail(const std::string& file, const std::vector<int>& groups) {}

    sTexturesGroupRequest addTexturesGroupForLoad(const std::vector<std::string>& files);
    void removeTexturesGroup(int id);
    void stopTexturesGroupLoad(int id);
    void continueTexturesGroupLoad(int id);
    // True for a group that isn't this provider's.
    bool isTexturesGroupLoaded(int id) const;
    bool isGroupExist(int id) const;
    void removeAllProviderGroups();

    // From the reserver, about anybody's groups.
    void notifyGroupLoaded(int id);
    void notifyAsyncTextureLoadFail(const std::string& file, const std::vector<int>& groups);
    void notifyReserverDestructed();

private:
    ITexturesReserverNotifyer* reserver_;
    std::vector<int> groups_;
};
