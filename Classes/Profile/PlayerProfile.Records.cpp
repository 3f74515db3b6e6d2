#include "Classes/Profile/PlayerProfile.h"

#include "Classes/Data/ValueFields.h"

#include <algorithm>

namespace {

std::string speechKey(const std::string& dialogID, int speech) { return dialogID + "_" + std::to_string(speech); }

bool containsText(const BValue::Vector& elements, const std::string& text) {
    return std::ranges::any_of(elements, [&](const BValue& element) { return element.getString() == text; });
}

std::string textOrEmpty(const BValue& value) { return value.checkType(BValue::STRING) ? value.getString() : std::string(); }

} // namespace

// --- What the player left unfinished

sLastNotPaidCSInfo PlayerProfile::loadLastNotPaidCSInfo() const {
    const BValue info = playerOrActValue("NOT_PAID_CS_INFO");
    return {textOrEmpty(info.at("id")), textOrEmpty(info.at("scene_id")), textOrEmpty(info.at("scene_mode"))};
}

void PlayerProfile::saveLastNotPaidCSInfo(const sLastNotPaidCSInfo& info) {
    setPlayerOrActValue("NOT_PAID_CS_INFO", BValue::Map{{"id", info.id}, {"scene_id", info.sceneID}, {"scene_mode", info.modeID}});
}

// --- Dialogs and the phone's messages

int PlayerProfile::getSpeechChoiceNextID(const std::string& dialogID, int speech) const {
    if (!isCurrentlyInMemories()) return getIntFromTag("DIALOG_HISTORY", speechKey(dialogID, speech), -1);
    const BValue next = surroundings_->getMemDialogHistory(speechKey(dialogID, speech), BValue::Null);
    return next.checkType(BValue::INT) ? next.getInt() : -1;
}

void PlayerProfile::saveSpeechChoiceNextID(const std::string& dialogID, int speech, int nextID) {
    if (isCurrentlyInMemories()) surroundings_->setMemDialogHistory(speechKey(dialogID, speech), nextID);
    else setIntToTag("DIALOG_HISTORY", speechKey(dialogID, speech), nextID);
}

BValue PlayerProfile::getCompletedDialogsID(const BValue& otherwise) const {
    return isCurrentlyInMemories() ? surroundings_->getMemDialogHistory("DIALOGS_ID", otherwise)
                                   : getValueFromTag("DIALOG_HISTORY", "DIALOGS_ID", otherwise);
}

void PlayerProfile::saveCompletedDialogsID(const BValue& dialogs) {
    if (isCurrentlyInMemories()) surroundings_->setMemDialogHistory("DIALOGS_ID", dialogs);
    else setValueToTag("DIALOG_HISTORY", "DIALOGS_ID", dialogs);
}

std::vector<std::string> PlayerProfile::getSignificantForStoryChoicesVariants() const {
    std::vector<std::string> variants;
    for (const BValue& variant : elementsOf(getValueFromTag("PLAYER", "SEGNIFICANT_VARS", BValue::Null))) variants.push_back(textOrEmpty(variant));
    return variants;
}

void PlayerProfile::addNewSignificantForStoryChoiceVariant(const std::string& variant) {
    BValue variants = getValueFromTag("PLAYER", "SEGNIFICANT_VARS", BValue::Vector());
    if (!variants.checkType(BValue::VECTOR)) return;
    variants.getValueVector().emplace_back(variant);
    setValueToTag("PLAYER", "SEGNIFICANT_VARS", variants);
}

BValue PlayerProfile::getMsgAbonentSaveParam(const std::string& contact, const std::string& parameter) const {
    return getValueFromTag("MESSAGES", contact, BValue::Null).at(parameter);
}

void PlayerProfile::saveMsgAbonentParam(const std::string& contact, const std::string& parameter, const BValue& value) {
    BValue parameters = getValueFromTag("MESSAGES", contact, BValue::Null);
    if (!parameters.isStringMap()) parameters = BValue::Map();
    parameters.getValueMap()[parameter] = value;
    setValueToTag("MESSAGES", contact, parameters);
}

// --- Hints

bool PlayerProfile::getHintCompleteProgress(const std::string& key, const std::string& item) {
    const BValue hints = getValueFromTag("HINTS", key, BValue::Null);
    if (hints.checkType(BValue::NONE)) setValueToTag("HINTS", key, BValue::Vector()); // an empty list: somebody has asked
    return containsText(elementsOf(hints), item);
}

void PlayerProfile::saveHintCompleteProgress(const std::string& key, const std::string& item) {
    BValue::Vector hints = elementsOf(getValueFromTag("HINTS", key, BValue::Null));
    if (containsText(hints, item)) return;
    hints.emplace_back(item);
    setValueToTag("HINTS", key, hints);
}
