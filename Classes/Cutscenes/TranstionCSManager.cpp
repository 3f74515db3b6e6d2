/*
 * Decides whether the player may enter a scene in a given mode, or must first pay for a cutscene
 * attached to that move. Attachments lie in the player profile under a key made of scene and mode,
 * and the getters read them from there on each call. A cutscene stops counting once the story has
 * reached its end point. The move that was refused last is kept beside the attachments, and a
 * successful payment empties it.
 */
#include "Classes/Cutscenes/TranstionCSManager.h"

#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"

namespace {

const std::string transitionsTag = "GLOBAL", refusedSceneKey = "CS_FAIL_TRN_SCENE", refusedModeKey = "CS_FAIL_TRN_MODE";

// Scene "HALL" in mode "DEFAULT" gives "HALLDEFAULTTRN". Saved progress holds these keys, so
// another spelling would lose the attachments in it.
std::string attachmentKey(const std::string& sceneID, const std::string& modeID) { return sceneID + modeID + "TRN"; }

BValue attachmentOf(const std::string& sceneID, const std::string& modeID) {
    return PlayerProfile::getInstance().getValueFromTag(transitionsTag, attachmentKey(sceneID, modeID), BValue::Null);
}

// Nothing is refused in a memory, where all is free, and a move that the story owes must wait for the story.
bool isInMemory() { return MemoriesManager::getInstance().isCurrentlyInMemories(); }

void saveRefusedMove(const std::string& sceneID, const std::string& modeID) {
    if (isInMemory()) return;
    PlayerProfile::getInstance().setStringToTag(transitionsTag, refusedSceneKey, sceneID);
    PlayerProfile::getInstance().setStringToTag(transitionsTag, refusedModeKey, modeID);
}

} // namespace

TranstionCSManager& TranstionCSManager::getInstance() {
    static TranstionCSManager instance;
    return instance;
}

void TranstionCSManager::addTransitionCS(const std::string& sceneID, const std::string& modeID, const std::string& cutsceneID, eTransitionType type) {
    const BValue::Map attachment{{"cs_id", cutsceneID}, {"transtion_type", static_cast<int>(type)}};
    PlayerProfile::getInstance().setValueToTag(transitionsTag, attachmentKey(sceneID, modeID), attachment);
}

// The point "<id>@END" marks a cutscene as seen. The attachment itself stays in the profile and is
// merely hidden from then on; an empty id comes out empty either way.
std::string TranstionCSManager::getCSForTrasition(const std::string& sceneID, const std::string& modeID) const {
    const BValue id = attachmentOf(sceneID, modeID).at("cs_id");
    return id.checkType(BValue::STRING) && !StoryLine::getInstance().isPointReached(id.getString() + "@END") ? id.getString() : std::string();
}

// The stored type counts as long as the cutscene is still to be seen; after that the answer is
// TT_NONE, though the number is still in the profile.
TranstionCSManager::eTransitionType TranstionCSManager::getTransitionType(const std::string& sceneID, const std::string& modeID) const {
    const BValue type = attachmentOf(sceneID, modeID).at("transtion_type");
    return type.checkType(BValue::INT) && !getCSForTrasition(sceneID, modeID).empty() ? eTransitionType(type.getInt()) : TT_NONE;
}

// A move without an attachment counts as paid. Whether the cutscene has been seen plays no part
// here, unlike in getCSForTrasition.
bool TranstionCSManager::isTransitionCSPayed(const std::string& sceneID, const std::string& modeID) const {
    const BValue id = attachmentOf(sceneID, modeID).at("cs_id");
    return !id.checkType(BValue::STRING) || InventorySystem::getInstance().isCutSceneViewPayed(id.getString());
}

TranstionCSManager::sTransitionTarget TranstionCSManager::getLastNotCompleteTransition() const {
    if (isInMemory()) return {};
    const PlayerProfile& profile = PlayerProfile::getInstance();
    return {profile.getStringFromTag(transitionsTag, refusedSceneKey, ""), profile.getStringFromTag(transitionsTag, refusedModeKey, "")};
}

bool TranstionCSManager::transitionTo(const std::string& sceneID, const std::string& modeID) {
    const std::string cutsceneID = getCSForTrasition(sceneID, modeID);
    if (cutsceneID.empty() || InventorySystem::getInstance().isCutSceneViewPayed(cutsceneID)) return true;

    // Written before the payment is tried, so that a listener told of the failure can already read
    // the move from getLastNotCompleteTransition.
    saveRefusedMove(sceneID, modeID);
    const eTransitionType type = getTransitionType(sceneID, modeID);
    // With neither of the two types nothing is charged and no listener is told, but the move stays
    // recorded as refused.
    if (type != TT_OPTIONAL && type != TT_MANDATORY) return false;
    if (!InventorySystem::getInstance().payforTransitionCS(cutsceneID)) {
        listeners_.each([&](auto& listener) { listener.onTransitionCSNotPaied(sceneID, modeID, cutsceneID); });
        return false;
    }
    // Two empty texts mean that no move is waiting.
    saveRefusedMove("", "");
    return true;
}
