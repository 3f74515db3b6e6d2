/*
 * Holds one record per character with its scene, mode and state, and mirrors the records to the
 * player's profile. Starting up makes blank records from the game's data and lays the saved
 * progress over them. A switch updates the record first, then tells the listeners, and saves last,
 * so listeners that ask the manager see the new values. The queries only read the records.
 */
#include "Classes/Sessions/CharactersManager.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Profile/PlayerProfile.h"

CharactersManager& CharactersManager::getInstance() {
    static CharactersManager instance;
    return instance;
}

// The blank records come first because switching works only on characters that have one; without
// them, a character absent from the saved progress could never be moved.
void CharactersManager::initChars() {
    states_.clear();
    for (const auto& [id, character] : DataManager::getInstance().getCharacterAvatarInfos()) states_[id].charID = id;
    loadCharsStates();
}

void CharactersManager::loadCharsStates() {
    const BValue saved = PlayerProfile::getInstance().getCharacterssStates();
    // With no usable saved progress the records stay as they are, which after initChars means
    // blank.
    if (!saved.isStringMap()) return;
    for (const auto& [id, entry] : saved.getValueMap()) {
        if (!entry.isStringMap()) continue;
        // This creates the record if needed, so a saved character gets one even when the game's
        // data doesn't list it.
        sCharacterGameState& character = states_[id];
        character.charID = id;
        readValue(entry.getValueMap(), "sid", character.sceneID);
        readValue(entry.getValueMap(), "sm", character.modeID);
        readValue(entry.getValueMap(), "cs", character.state);
    }
}

void CharactersManager::saveCharsStates() {
    BValue::Map saved;
    // The short keys must match those that loadCharsStates reads, or saved progress is lost on the
    // next load.
    for (const auto& [id, character] : states_) saved[id] = BValue::Map{{"sid", character.sceneID}, {"sm", character.modeID}, {"cs", character.state}};
    PlayerProfile::getInstance().saveCharactersStates(saved);
}

void CharactersManager::clearCharsStates() {
    // The records stay, emptied of all but their id, so the characters can still be switched
    // afterwards. Listeners aren't told.
    for (auto& [id, character] : states_) character = {id, {}, {}, {}};
    saveCharsStates();
}

bool CharactersManager::checkCharState(std::string_view charID, std::string_view sceneID, std::string_view modeID, std::string_view state) const {
    const sCharacterGameState* character = getCharState(charID);
    return character && character->sceneID == sceneID && character->modeID == modeID && character->state == state;
}

// Empty ids are compared like any others, so asking with both empty gives the characters that are
// nowhere.
ById<std::string> CharactersManager::enumerateCharsForScene(std::string_view sceneID, std::string_view modeID) const {
    ById<std::string> found;
    for (const auto& [id, character] : states_)
        if (character.sceneID == sceneID && character.modeID == modeID) found[id] = character.state;
    return found;
}

void CharactersManager::switchCharScene(const std::string& charID, const std::string& sceneID, const std::string& modeID, const std::string& state) {
    sCharacterGameState* character = findById(states_, charID);
    if (!character) return;
    // The arguments may be the record's own texts, or those of an avatar that goes with this move.
    const sCharacterGameState moved{charID, sceneID, modeID, state.empty() ? character->state : state};
    *character = moved;
    // The state goes out before the scene, and only if one was given. Moving "anna" with state
    // "sit" makes both calls; moveCharToVoid passes an empty state and makes just the scene call.
    if (!state.empty())
        listeners_.each([&](auto& listener) { listener.onCharactersManagerCharChangeState(moved.charID, moved.sceneID, moved.modeID, moved.state); });
    listeners_.each([&](auto& listener) { listener.onCharactersManagerCharChangeScene(moved.charID, moved.sceneID, moved.modeID); });
    saveCharsStates();
}

void CharactersManager::switchCharState(const std::string& charID, const std::string& state) {
    sCharacterGameState* character = findById(states_, charID);
    if (!character) return;
    character->state = state;
    // Listeners get references to this copy, so one that switches the same character again doesn't
    // alter the texts that the remaining listeners receive.
    const sCharacterGameState changed = *character;
    listeners_.each([&](auto& listener) { listener.onCharactersManagerCharChangeState(changed.charID, changed.sceneID, changed.modeID, changed.state); });
    saveCharsStates();
}
