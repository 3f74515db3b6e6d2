#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Sessions/CharactersManagerListener.h"
#include "engine/core/ListenerList.h"

#include <string>

// Scene and mode are empty while the character is nowhere.
struct sCharacterGameState {
    std::string charID, sceneID, modeID, state;
};

// Where each character of the story stands, and how. Every change is saved at once; unknown characters are ignored.
class CharactersManager {
public:
    static CharactersManager& getInstance();

    void addCharactersManagerListener(CharactersManagerListener* listener) { listeners_.add(listener); }
    void delCharactersManagerListener(CharactersManagerListener* listener) { listeners_.remove(listener); }

    // From the game's characters and the player's progress.
    void initChars();
    void loadCharsStates();
    void saveCharsStates();
    void clearCharsStates();

    const sCharacterGameState* getCharState(std::string_view charID) const { return findById(states_, charID); }
    bool checkCharState(std::string_view charID, std::string_view sceneID, std::string_view modeID, std::string_view state) const;
    // Their states, by character.
    ById<std::string> enumerateCharsForScene(std::string_view sceneID, std::string_view modeID) const;

    // An empty state keeps the one the character has.
    void switchCharScene(const std::string& charID, const std::string& sceneID, const std::string& modeID, const std::string& state);
    void switchCharState(const std::string& charID, const std::string& state);
    void moveCharToVoid(const std::string& charID) { switchCharScene(charID, {}, {}, {}); }

private:
    engine::ListenerList<CharactersManagerListener> listeners_;
    ById<sCharacterGameState> states_;
};
