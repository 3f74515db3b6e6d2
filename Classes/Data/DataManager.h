#pragma once

#include "Classes/Data/CharacterInfo.h"
#include "Classes/Data/GameMainInfo.h"
#include "Classes/Data/HiddenInfo.h"
#include "Classes/Data/ItemInfo.h"
#include "Classes/Data/MinigameInfo.h"
#include "Classes/Data/PhoneInfo.h"
#include "Classes/Data/SceneInfo.h"
#include "Classes/Data/SlotMachineInfo.h"
#include "Classes/Data/StoryJumpInfo.h"
#include "Classes/Data/WindowInfo.h"
#include "Classes/Story/DialogsDataManager.h"

#include <nlohmann/json_fwd.hpp>
#include <rapidjson/fwd.h>

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

class DataSurroundings;

// Numbered as callers know them.
enum eZUQDeeplinkType { ZDT_EGI_DOWNLOAD = 1, ZDT_EGI_PLAY_REWARD, ZDT_EGI_PLAY_NO_REWARD, ZDT_EB_DOWNLOAD_REWARD, ZDT_EB_CLAIM };
enum eCrossPromoType { CPT_ENERGY_BANK = 1, CPT_END_GAME_INVITATION };

// Everything the game's files say about scenes, items, characters, windows and the story, by id.
// Files are read once, on the loading thread, while nobody looks anything up; records then stay where they are.
// A file that can't be read is skipped, and so is a value of another kind than expected. Files with the same id add up.
class DataManager {
public:
    DataManager();
    ~DataManager();

    // The game's one; tests make their own.
    static DataManager& getInstance();
    // Not owned; null for none.
    void setSurroundings(DataSurroundings* surroundings);

    // --- Loading: whole folders, or one file
    void setResourcePath(const std::string& path) { resourcePath_ = path; }
    void loadItemInfos(const std::string& folder, const std::string& root);
    void loadSingleItemInfo(const std::string& path);
    void loadCharacters(const std::string& folder, const std::string& root);
    void loadSingleCharInfo(const std::string& path);
    void loadDialogs(const std::string&) { dialogs_.loadForCurrentLanguage(); }
    void loadJournalNotes(const std::string& folder);
    void loadSingleDayJournalNotesInfo(const std::string& path);
    void loadWindows(const std::string& folder);
    // Takes effect on the main thread: at once there, from elsewhere with the next frame. So does the main configuration.
    // Both are in use while the rest loads.
    void loadSingleWindowInfo(const std::string& path);
    void loadPhoneCameraTemplates(const std::string& path);
    void loadCSDialogsIDs(const std::string& path);
    void loadPhoneMapConfig(const std::string& path);
    void loadScenesConfigs(const std::string& folder, const std::string& root);
    void loadSingleSceneInfo(const std::string& path);
    void loadTransitionEffectConfig(const std::string& path);
    void parseSlotMachineConfig(const std::string& path);
    void parseSlotMachineChancesConfig(const std::string& path);
    // Before the scenes and characters are known.
    void loadStoryJumpsConfig(const std::string& path);
    // After them.
    void parseChaptersSwitchersConfig(const std::string& path);
    void parseGameMainConfig(const std::string& path);

    // --- Scenes
    const ById<sSceneInfo>& getScenesInfos() const { return scenes_; }
    const ById<sSceneInfo>& getScenesInfoMap() const { return scenes_; }
    const sSceneInfo* getSceneInfo(std::string_view id) const { return findById(scenes_, id); }
    // For a scene and mode that the files know; others are dropped.
    void registerSceneLogic(std::string_view sceneID, std::string_view modeID, SceneLogicFactory factory);
    const sMinigameInfo* getMinigameInfo(std::string_view sceneID) const { return findById(minigames_, sceneID); }
    const sHiddenInfo* getHiddenInfo(std::string_view sceneID) const { return findById(hiddens_, sceneID); }
    static eSceneType convertStringToSceneType(std::string_view text);
    static std::string convertSceneTypeToString(eSceneType type);
    // The items that a catcher takes: "KEY|LANTERN".
    static std::vector<std::string> parseCatcherCustomIDs(std::string_view customID);

    // --- Items, characters, dialogs
    const sInvItemInfo* getItemInfo(std::string_view id) const { return findById(items_, id); }
    const ById<sInvItemInfo>& getItemInfosMap() const { return items_; }
    const sCharacterAvatarInfo* getCharacterAvatarInfo(std::string_view id) const { return findById(characters_, id); }
    const ById<sCharacterAvatarInfo>& getCharacterAvatarInfos() const { return characters_; }
    static eDialogSpeechCharacterEmotion convertStringToDialogSpeechCharacterEmotion(std::string_view text);
    static std::string convertDialogSpeechCharacterEmotionToString(eDialogSpeechCharacterEmotion emotion);
    const sDialogInfo* getDialogInfo(std::string_view id) const { return dialogs_.getDialogInfo(id); }
    const ById<sDialogInfo>& getDialogsInfos() const { return dialogs_.getDialogsInfos(); }
    DialogsDataManager& getDialogsDM() { return dialogs_; }

    // --- Windows, transitions, the phone
    const sWindowInfo* getWindowInfo(std::string_view id) const { return findById(windows_, id); }
    const ById<sWindowInfo>& getWindowsInfo() const { return windows_; }
    const sTransitionEffectInfo* getTransitionEffectInfo(std::string_view id) const { return findById(transitions_, id); }
    std::string getDialogIDByCSID(std::string_view cutsceneID) const;
    const std::map<uint32_t, sJournalDayInfo>& getJournalInvormation() const { return journal_; }
    const sPhoneMapParams& getPhoneMapParams() const { return phoneMap_; }
    const sPhoneCameraParams& getPhoneCameraParams() const { return phoneCamera_; }
    const sPhoneCameraTemplateInfo* getPhoneCameraTemplateInfo(std::string_view id) const { return findById(cameraTemplates_, id); }

    // --- The slot machine
    const sSlotMachineParams& getSlotMachineParams() const { return slotMachine_; }
    sSlotBarParams getSingleSlotParams(eSlotBarId bar) const;
    const ById<std::vector<sSlotWeight>>& getSlotElementWeights() const { return slotWeights_; }
    int getSlotBarElementWeight(std::string_view reel, std::string_view element) const;
    static std::string getModifierNameFromId(eHOGameplayModifier modifier);
    static std::string getStringFromModifiersVec(const std::vector<eHOGameplayModifier>& modifiers);
    static std::string getNodeNameFromRewardString(const std::string& reward);

    // --- The main configuration, and what the server adds to it
    const sGameMainInfo& getGameMainInfo() const { return mainInfo_; }
    const BValue& getMainConfigValueByID(const std::string& id) { return mainInfo_.otherInfo[id]; }
    static void parseServersInfo(const nlohmann::json& settings, sGameMainInfo& info);
    static eServerType getServerTypeFromString(std::string_view name);
    static std::string getServerStrFromEnum(eServerType type);
    // Kept until the configuration is read the next time.
    void cacheTempoParamsResponce(const BValue& response) { tempoParamsCache_ = response; }
    void parseTempoParamsResponce(const BValue& response);
    void applyTempoParamsResponce();
    void parseAutoPlayInfo(const nlohmann::json& info);
    bool getDialogAutoPlayEnable() const { return dialogAutoPlayEnabled_; }
    bool getComicsAutoPlayEnable() const { return comicsAutoPlayEnabled_; }
    void setDialogAutoPlayEnable(bool enabled) { dialogAutoPlayEnabled_ = enabled; }
    void setComicsAutoPlayEnable(bool enabled) { comicsAutoPlayEnabled_ = enabled; }
    void parseVXNOffersNames(const nlohmann::json& names);
    std::string getVXNOfferName(int index) const;

    // --- Links to the sibling game, and into the shop
    std::string getZUQDeeplink(eZUQDeeplinkType type) const;
    const sAdjSettings& getAdjSettings() const { return mainInfo_.adjSettings; }
    std::string getCrossPromoString(eCrossPromoType type) const;
    void setAdjustSettingsToDeeplink(std::string& link, eCrossPromoType type) const;
    void makeDeeplinkRedirectedToStore(std::string& link, eCrossPromoType type) const;
    BValue::Map parseIngameDeeplink(const std::string& link) const;

    // --- Story jumps; a chapter's start is the jump of that chapter's id
    sStoryJumpInfo* getStoryJumpInfo(std::string_view id) { return findById(storyJumps_, id); }
    const ById<sStoryJumpInfo>& getStoryJumpsInfos() const { return storyJumps_; }
    // Made where there is none yet.
    sStoryJumpInfo& pickupStoryJumpInfo(const std::string& id);
    const sWorldState* getWorldStateInfo(std::string_view id) const { return findById(worldStates_, id); }
    const sGamePartInfo* getGamePartInfo(std::string_view id) const { return findById(gameParts_, id); }
    const std::vector<std::string>& getChapters() const { return chapters_; }
    bool isStoryPointReached(const std::string& point) const;
    // The one of a scene's states that holds now, or null.
    const sSceneStoryJumpState* getActualStateForScene(const std::vector<sSceneStoryJumpState>& states) const;
    // Write the jumps back, into the writable folder.
    void unloadStoryJumpsConfig() const;
    void unloadSwitchChaptersConfig() const;

private:
    using Json = rapidjson::Value;

    void createHiddenInfo(const sSceneInfo& scene);
    void parseMinigameInfo(const std::string& sceneID, BValue::Map& params);
    void parseSingleSceneModeInfo(const Json& json, sSceneModeInfo& mode);
    void parseAttentionPoint(const Json& json, sSceneAttentionPoint& point);
    static void parseAttentionPointAction(const Json& json, sSceneAttentionPoint& point);
    void parseInvItemAdditionalActionInfo(const Json& json, sInvItemAdditionalAction& action);
    void applyGameMainConfig(const nlohmann::json& config);
    void runOnMainThread(std::function<void()> function) const;

    void parseStoryJumpInfo(const Json& json, sStoryJumpInfo& jump);
    void parseScenesStates(const Json& json, sStoryJumpInfo& jump) const;
    void fillDefaultSceneStateInfo(sSceneStoryJumpState& state, const sSceneInfo& scene, const sStoryJumpInfo& jump) const;
    void parseWorldStatesInfo(const Json& json);
    void parseScenesOpenedStatesSwitchersInfo(const Json& json);

    DataSurroundings* surroundings_;
    const std::thread::id mainThread_;
    DialogsDataManager dialogs_;
    std::string resourcePath_;

    ById<sInvItemInfo> items_;
    ById<sCharacterAvatarInfo> characters_;
    std::map<uint32_t, sJournalDayInfo> journal_;
    ById<sWindowInfo> windows_;
    ById<sMinigameInfo> minigames_;
    ById<sHiddenInfo> hiddens_;
    ById<sSceneInfo> scenes_;
    ById<sTransitionEffectInfo> transitions_;
    sPhoneCameraParams phoneCamera_;
    ById<sPhoneCameraTemplateInfo> cameraTemplates_;
    ById<std::string> cutsceneDialogs_; // dialog by cutscene
    sPhoneMapParams phoneMap_;

    sGameMainInfo mainInfo_;
    BValue tempoParamsCache_;
    std::map<int, std::string> offerNames_;
    bool dialogAutoPlayEnabled_ = false, comicsAutoPlayEnabled_ = false;

    sSlotMachineParams slotMachine_;
    ById<std::vector<sSlotWeight>> slotWeights_;

    ById<sStoryJumpInfo> storyJumps_;
    std::vector<std::string> chapters_;
    ById<sWorldState> worldStates_;
    ById<std::vector<sSceneOpenStateSwitcher>> openedStateSwitchers_; // by scene, in the order of their chapters
    ById<sGamePartInfo> gameParts_;
};
