#pragma once

#include <string>
#include <vector>

class TexturesReserverProvider;

struct sTexturesGroupRequest {
    int id = -1;         // -1: there was nothing to load
    bool loaded = false; // all of it is there already, and no word of it will come
};

// Loads textures ahead of need, in numbered groups, and keeps each as long as some group wants it.
// Unknown ids are ignored, and count as loaded.
class ITexturesReserverNotifyer {
public:
    virtual void addProvide(TexturesReserverProvider* provider) = 0;
    virtual void delProvide(TexturesReserverProvider* provider) = 0;

    virtual sTexturesGroupRequest addTexturesGroupForLoad(const std::vector<std::string>& files) = 0;
    virtual void removeTexturesGroup(int id) = 0;
    virtual void stopTexturesGroupLoad(int id) = 0;
    virtual void continueTexturesGroupLoad(int id) = 0;
    virtual bool isTexturesGroupLoaded(int id) const = 0;
    virtual void removeAllGroups() = 0;

    virtual ~ITexturesReserverNotifyer() = default;
};
