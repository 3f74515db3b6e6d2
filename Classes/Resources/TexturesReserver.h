#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Resources/ITexturesReserverNotifyer.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"

#include <map>

namespace engine {
class Texture;
}

// Each file is loaded once, however many groups want it. Those that none wants any more go together, a frame later.
class TexturesReserver : public ITexturesReserverNotifyer {
public:
    TexturesReserver();
    ~TexturesReserver() override;

    void addProvide(TexturesReserverProvider* provider) override;
    void delProvide(TexturesReserverProvider* provider) override { providers_.remove(provider); }

    sTexturesGroupRequest addTexturesGroupForLoad(const std::vector<std::string>& files) override;
    void removeTexturesGroup(int id) override;
    void stopTexturesGroupLoad(int id) override;
    void continueTexturesGroupLoad(int id) override;
    bool isTexturesGroupLoaded(int id) const override;
    void removeAllGroups() override;

    // Frees the texture packs and the textures that nobody holds, at once.
    static void removeUnusedTextures();

private:
    struct sLoadedTextureInfo {
        enum class State { Idle, Loaded, Failed, Loading };
        State state = State::Idle;
        engine::RefPtr<engine::Texture> texture;
        std::vector<int> groups;
    };
    struct sGroupTextureInfo {
        enum class State { Stopped, Loading, Loaded };
        State state = State::Loaded;
        std::vector<std::string> files;
    };
    using FileState = sLoadedTextureInfo::State;
    using GroupState = sGroupTextureInfo::State;

    void loadTexture(const std::string& file);
    // Unless a group is still loading it.
    void cancelUnwantedLoad(const std::string& file);
    void asyncTextureLoaded(const std::string& file, engine::Texture* texture);
    bool isComplete(const sGroupTextureInfo& group) const;
    void checkUnusedTextures(float seconds);

    ById<sLoadedTextureInfo> files_;
    std::map<int, sGroupTextureInfo> groups_;
    engine::ListenerList<TexturesReserverProvider> providers_;
    int nextGroupID_ = 0;
    float untilRelease_ = 20;
    bool releaseRequested_ = false;
};
