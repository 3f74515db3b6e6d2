#include "Classes/Director/GameDirector.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Director/LoadingTasks.h"
#include "Classes/Director/Scenes/GameScene.h"
#include "Classes/Director/TasksPool.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/SOffersManager.h"
#include "Classes/Phone/Journal/PhoneJournalScreen.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Sessions/CharactersManager.h"
#include "Classes/Settings/PushNotificationsManager.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/audio/BSoundManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace {

// "-X" takes X away; "+X" and "X" add it.
template <class Remove, class Add> void applyEdits(const std::vector<std::string>& edits, Remove&& remove, Add&& add) {
    for (const std::string& edit : edits) {
        if (edit.starts_with('-')) remove(edit.substr(1));
        else if (!edit.empty()) add(edit.substr(edit.starts_with('+')));
    }
}

bool wasAnswerGiven(const sChapterDebugChoiceInfo& answer) {
    const auto point = std::ranges::find_if(answer.storyPoints, [](const std::string& p) { return p.find("CHOICE") != std::string::npos; });
    return point != answer.storyPoints.end() && StoryLine::getInstance().isPointReached(std::string_view(*point).substr(point->starts_with('+')));
}

// 0 for a name that doesn't end in "BLOCK_ID" and a number.
int numberOfBlock(std::string_view name) {
    constexpr std::string_view mark = "BLOCK_ID";
    const size_t place = name.find(mark);
    if (place == std::string_view::npos) return 0;
    const std::string_view digits = name.substr(place + mark.size());
    return digits.find_first_not_of("0123456789") == std::string_view::npos ? engine::toInt(digits) : 0;
}

void finishConversations(const CompletedBlocks& completed) {
    MessagesManager& messages = MessagesManager::getInstance();
    for (const auto& [contact, conversation] : messages.getConversations()) messages.finishAbonentQuietBlocks(contact);
    for (const auto& [contact, blocks] : completed) {
        std::map<int, std::string> inOrder;
        for (const std::string& block : blocks)
            if (const int number = numberOfBlock(block)) inOrder.emplace(number, block);
        for (const auto& [number, block] : inOrder) messages.finishAbonentPlayableBlock(contact, block);
    }
}

void saveSceneState(const std::string& sceneID, const std::vector<sSceneStoryJumpState>& states) {
    const DataManager& data = DataManager::getInstance();
    const sSceneStoryJumpState* state = data.getActualStateForScene(states);
    const sSceneInfo* scene = data.getSceneInfo(sceneID);
    const sSceneModeInfo* mode = state && scene ? findById(scene->modes, state->mode) : nullptr;
    if (!mode) return;
    PlayerProfile& profile = PlayerProfile::getInstance();
    profile.setSessionSavesPrefix(mode->saveKey);
    for (const std::string& catcher : state->enabledCatchers) profile.setSessionBool(catcher + "_E", true);
    for (const auto& [name, value] : state->savedValues) profile.setSessionValue(name, value);
}

// As a player would have left it who had played up to there.
void writeProgress(const sStoryJumpInfo& jump) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    InventorySystem& inventory = InventorySystem::getInstance();
    if (jump.gamePart == "MEMORIES") MemoriesManager::getInstance().debugMemoriesAct(jump.id, "ACT_1");
    else profile.switchChapter(jump, false, false, false, true);
    profile.determineCurrentLoadingScreenType();

    StoryLine::getInstance().addStoryPoints(jump.storyPointsToAdd);
    PhoneJournalScreen::markDueNotesAsRead();
    for (const std::string& item : jump.items) inventory.addItemForStoryJump(item, {}, false);
    for (const auto& [character, at] : jump.charactersStates) CharactersManager::getInstance().switchCharScene(character, at.sceneID, at.modeID, at.state);
    finishConversations(jump.completedBlocksToApply);
    for (const auto& [scene, states] : jump.scenesStates) saveSceneState(scene, states);
    if (jump.resetResources) {
        inventory.setEnergy(inventory.getMaxEnergyAmount(), eEnergyOperationType::SETUP_START_VALUE_FOR_STORY_JUMP);
        inventory.setHintsAmount(inventory.getStartingHintsAmount(), eHintsOperationType::SETUP_START_VALUE_FOR_STORY_JUMP);
    }

    DlcGroupsManager& packs = DlcGroupsManager::getInstance();
    packs.resetProgress();
    for (const std::string& group : jump.requiredGroups) packs.saveDLCGroupAsRequired(group);
    for (const std::string& group : jump.backgroundGroups) packs.saveDLCGroupAsBackground(group);
    for (const char letter : jump.chosenVariants) profile.addNewSignificantForStoryChoiceVariant(std::string(1, letter));
    profile.setSJStringForProgressRestore("");
}

// What the server keeps through a jump, and the player is to meet again.
void forgetMapAndMemories() {
    PlayerProfile& profile = PlayerProfile::getInstance();
    BValue tutorials = profile.getValueFromTag("STATIC_VAR", "COMPLETED_TUTORIALS", BValue::Null);
    if (tutorials.checkType(BValue::VECTOR)) {
        std::erase_if(tutorials.getValueVector(), [](const BValue& id) { return id == BValue("MAP_EXPLANATION") || id.getString().starts_with("COLLECTIBLES_"); });
        profile.setValueToTag("STATIC_VAR", "COMPLETED_TUTORIALS", tutorials);
    }

    profile.setValueToTag("MEMORIES", "MEM_PROGRESS", BValue::Map());
    BValue popups = profile.getValueFromTag("MEMORIES", "POPUP_SHOWED", BValue::Null);
    if (!popups.isStringMap()) return;
    for (auto& [popup, shown] : popups.getValueMap()) shown = false;
    profile.setValueToTag("MEMORIES", "POPUP_SHOWED", popups);
}

} // namespace

bool GameDirector::isStoryJumpStringValid(const std::string& text) {
    const size_t separator = text.find('@');
    const sStoryJumpInfo* jump = separator == std::string::npos ? nullptr : DataManager::getInstance().getStoryJumpInfo(text.substr(0, separator));
    if (!jump) return false;
    size_t choices = 0;
    for (const auto& group : jump->earlierChoices) choices += group.size();
    return text.size() - separator - 1 >= choices;
}

sStoryJumpInfo GameDirector::getStoryJumpInfoFromString(const std::string& text, char separator, bool restore) {
    const size_t end = text.find(separator);
    const sStoryJumpInfo* known = end == std::string::npos ? nullptr : DataManager::getInstance().getStoryJumpInfo(text.substr(0, end));
    if (!known) return {};
    sStoryJumpInfo jump = *known;
    jump.id = text.substr(0, end);

    size_t place = end + 1;
    bool skipped = false;
    for (const auto& group : known->earlierChoices) {
        for (const sChapterChoicesInfo& choice : group) {
            std::optional<char> letter = place < text.size() ? std::optional(text[place++]) : std::nullopt;
            if (std::exchange(skipped, false)) {
                jump.chosenVariants.push_back('S');
                continue;
            }
            if (restore && choice.autoRestore) letter = wasAnswerGiven(choice.variantA) ? 'A' : 'B';
            if (letter) jump.chosenVariants.push_back(*letter);
            const sChapterDebugChoiceInfo& answer = letter.value_or('A') == 'A' ? choice.variantA : choice.variantB;
            skipped = choice.choicesID + 1 < answer.nextChoicesID;
            applyChoiceToStoryJump(jump, answer);
        }
    }
    return jump;
}

void GameDirector::applyChoiceToStoryJump(sStoryJumpInfo& jump, const sChapterDebugChoiceInfo& answer) {
    auto& points = jump.storyPointsToAdd;
    applyEdits(answer.storyPoints, [&](const std::string& point) { points.erase(point); }, [&](const std::string& point) { points.insert(point); });

    const auto takeOne = [&](const std::string& item) {
        if (const auto held = std::ranges::find(jump.items, item); held != jump.items.end()) jump.items.erase(held);
    };
    applyEdits(answer.items, takeOne, [&](const std::string& item) { jump.items.push_back(item); });
}

void GameDirector::applyStoryJump(const sStoryJumpInfo& jump) {
    TasksPool::getInstance().waitFor(LoadingTasks::chapterViews);
    forgetProgress();
    BGameManager::getInstance()->getSoundManager()->stopAllSounds();
    AudioManager::getInstance()->resetAudioManagerState();
    writeProgress(jump);
    forgetMapAndMemories();

    if (!DlcGroupsManager::getInstance().isPlayerRequiredGroupsLoadedAndProcessed()) {
        PushNotificationsManager::getInstance().enableNotifications(false);
        return runLoadingLogic();
    }
    loadProgress(true, false);
    ViewsLoader::getInstance().preloadScenesViews();
    ViewsLoader::getInstance().reloadCutscenesViews();
    if (loadingScene_) return;
    SOffersManager::getInstance().restoreOffersState();
    openLastVisitedStoryScene();
    GameScene::runActiveMusicTrigger();
}
