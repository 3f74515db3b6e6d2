#pragma once

#include "corvel/files/BResourceManager.h"

#include <map>
#include <optional>
#include <string>

namespace engine {
class Program;
}

// Programs by the names of their two shaders: resources of the shader types, and the built-in vertex shaders
// "PTC", which applies the node's place, and "PTC_nMVP", for corners placed in the world already.
// It reads the sources itself when a program is asked for and resources have changed.
class BShaderManager : public BResourceManagerEnumerator {
public:
    using Sources = std::map<std::string, std::string>;

    bool onResourceManagerEnumerate(const std::string& id, const sResourceInfo& info) override;

    void reloadManager();
    void fillDefaultValues();
    // Reads the sources of all known shaders anew.
    void updateStrCaches();
    const Sources& getVertStrCache() const { return vertexSources_; }
    const Sources& getFragStrCache() const { return fragmentSources_; }

    // Null where one of the two is unknown or doesn't compile. The variant only tells programs apart that have
    // the same shaders.
    engine::Program* getProgram(const std::string& vertex, const std::string& fragment, const std::string& variant);
    // After the files have changed: all that use the program see the new one.
    engine::Program* reloadProgram(const std::string& vertex, const std::string& fragment, const std::string& variant);

private:
    static std::string fillStrCacheForResPath(const sResourceInfo& info);
    static void update(std::string& source, const std::string& name);

    Sources vertexSources_, fragmentSources_;
    std::optional<unsigned> readVersion_; // of the resource database
};
