#pragma once

#include "Classes/Data/ById.h"
#include "corvel/view/BGDInfo.h"

class GameSession;
class QVCharSceneAvatar;

// Knows from a scene's view how each character looks there in each of its states, and builds the avatar when it is needed.
class CharactersCreator {
public:
    explicit CharactersCreator(GameSession& session) : session_(session) {}

    // A later description of the same character and state replaces the earlier one.
    void saveCharCreateInfo(const sBGDNodeInfo& info, const std::vector<std::string>& parentPath);
    // The scene holds it. Null where the view has none for that state.
    QVCharSceneAvatar* createCharSceneAvatar(const std::string& charID, const std::string& state);

private:
    struct sCharCreateInfo {
        sBGDNodeInfo nodeInfo;
        std::vector<std::string> parentPath;
    };

    QVCharSceneAvatar* createAvatar(const std::string& charID, const std::string& state);
    void setupAvatar(QVCharSceneAvatar& avatar) const;

    GameSession& session_;
    ById<sCharCreateInfo> createInfos_; // by the character's id followed by the state
};
