#pragma once

#include <string>

class CharactersManagerListener {
public:
    virtual ~CharactersManagerListener() = default;
    // Scene and mode are empty for a character that has left every scene.
    virtual void onCharactersManagerCharChangeScene(const std::string& charID, const std::string& sceneID, const std::string& modeID) {}
    virtual void onCharactersManagerCharChangeState(const std::string& charID, const std::string& sceneID, const std::string& modeID,
                                                    const std::string& state) {}
};
