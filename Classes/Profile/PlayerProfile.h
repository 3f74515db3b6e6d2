#pragma once

#include "Classes/Inventory/GivenResourceType.h"
#include "Classes/Profile/PlayerProfileListener.h"
#include "Classes/Profile/ProfileSurroundings.h"
#include "corvel/value/BValue.h"
#include "engine/core/ListenerList.h"

#include <cstdint>
#include <string>
#include <vector>

class DataManager;
class ServerCommunicator;
struct sMidChapterSwitchInfo;
struct sSceneStoryJumpState;
struct sStoryJumpInfo;

// A cutscene that waits for its energy.
struct sLastNotPaidCSInfo {
    std::string id, sceneID, modeID;
};

// For the loading screen.
enum eLoadingScreenType { LST_STORY, LST_EXPLORATION };

// The one door to the player's progress and to the settings of the device. It keeps nothing itself: progress lies with
// the server communicator in use, by tag and key, and settings with the device's own store.
// What isn't there, or is of another kind, reads as the default. Writes wait for nothing: before the progress has
// arrived they are lost.
// Main thread only, also while the game reloads: what lies behind sends the progress from there at any time.
class PlayerProfile {
public:
    PlayerProfile();
    explicit PlayerProfile(DataManager& data);
    virtual ~PlayerProfile() = default;

    // The game's one; tests make their own.
    static PlayerProfile& getInstance();
    // Not owned; null for none.
    void setSurroundings(ProfileSurroundings* surroundings);

    void addPlayerProfileListener(PlayerProfileListener* listener) { listeners_.add(listener); }
    void delPlayerProfileListener(PlayerProfileListener* listener) { listeners_.remove(listener); }

    // --- Values by tag and key
    bool isProgressLoaded() const;
    void setFloatToTag(const std::string& tag, const std::string& key, float value);
    void setIntToTag(const std::string& tag, const std::string& key, int value);
    void setStringToTag(const std::string& tag, const std::string& key, const std::string& value);
    void setBoolToTag(const std::string& tag, const std::string& key, bool value);
    void setValueToTag(const std::string& tag, const std::string& key, const BValue& value);
    float getFloatFromTag(const std::string& tag, const std::string& key, float otherwise) const;
    int getIntFromTag(const std::string& tag, const std::string& key, int otherwise) const;
    std::string getStringFromTag(const std::string& tag, const std::string& key, const std::string& otherwise) const;
    bool getBoolFromTag(const std::string& tag, const std::string& key, bool otherwise) const;
    BValue getValueFromTag(const std::string& tag, const std::string& key, const BValue& otherwise) const;
    // Whole tags go by the names they are stored under: "SESSION" is the story's, also within a memory.
    // A map of the whole tag; the empty value where there is no such tag.
    BValue getValueTag(const std::string& tag) const;
    void clearTag(const std::string& tag);
    // The server only ever adds to what it has: to be rid of something, it gets the whole tag anew.
    void replaceTagOnServer(const std::string& tag);
    void setMonitoringVariable(const std::string& name, const BValue& value, const BValue& operation);
    BValue getMonitoringVariable(const std::string& name, const BValue& otherwise) const;

    // --- Values of the scene that is open, which sets the prefix
    void setSessionSavesPrefix(const std::string& prefix) { sessionSavesPrefix_ = prefix; }
    void setSessionFloat(const std::string& name, float value) { setFloatToTag("SESSION", sessionKey(name), value); }
    void setSessionInt(const std::string& name, int value) { setIntToTag("SESSION", sessionKey(name), value); }
    void setSessionString(const std::string& name, const std::string& value) { setStringToTag("SESSION", sessionKey(name), value); }
    void setSessionBool(const std::string& name, bool value) { setBoolToTag("SESSION", sessionKey(name), value); }
    void setSessionValue(const std::string& name, const BValue& value) { setValueToTag("SESSION", sessionKey(name), value); }
    float getSessionFloat(const std::string& name, float otherwise) const { return getFloatFromTag("SESSION", sessionKey(name), otherwise); }
    int getSessionInt(const std::string& name, int otherwise) const { return getIntFromTag("SESSION", sessionKey(name), otherwise); }
    std::string getSessionString(const std::string& name, const std::string& otherwise) const { return getStringFromTag("SESSION", sessionKey(name), otherwise); }
    bool getSessionBool(const std::string& name, bool otherwise) const { return getBoolFromTag("SESSION", sessionKey(name), otherwise); }
    BValue getSessionValue(const std::string& name, const BValue& otherwise) const { return getValueFromTag("SESSION", sessionKey(name), otherwise); }

    // A text for whoever wants to leave one here.
    void setProfileTag(const std::string& tag) { profileTag_ = tag; }
    const std::string& getProfileTag() const { return profileTag_; }
    void clearProfileTag() { profileTag_.clear(); }

    // --- Where the player stands in the story
    std::string getCurrentChapterID() const { return playerText("CURRENT_CHAPTER"); }
    void setCurrentChapter(const std::string& id) { setStringToTag("PLAYER", "CURRENT_CHAPTER", id); }
    std::string getCurrentGamePart() const { return playerText("CURRENT_GAME_PART"); }
    void setCurrentGamePart(const std::string& id) { setStringToTag("PLAYER", "CURRENT_GAME_PART", id); }
    std::string getCurrentWorldState() const { return playerText("WORLD_STATE"); }
    std::string getCurrentLocationID() const { return playerText("CURRENT_LOCATION"); }
    void setCurrentLocationID(const std::string& sceneID) { setStringToTag("PLAYER", "CURRENT_LOCATION", sceneID); }
    std::string getPreviousLocationID() const { return playerText("previous_scene_id"); }
    void savePreviousLocationID(const std::string& sceneID) { setStringToTag("PLAYER", "previous_scene_id", sceneID); }
    std::string loadLastVisitScene() const { return playerOrActText("last_visit_scene"); }
    void saveLastVisitScene(const std::string& sceneID) { setPlayerOrActValue("last_visit_scene", sceneID); }
    // Where the player stood when the game part last changed.
    std::string getPreviousGamePart() const { return playerText("PREV_GAME_PART"); }
    void setPreviousGamePart(const std::string& id) { setStringToTag("PLAYER", "PREV_GAME_PART", id); }
    std::string getPreviousGamePartChapterID() const { return playerText("PREV_CHAPTER"); }
    void setPreviousGamePartChapter(const std::string& id) { setStringToTag("PLAYER", "PREV_CHAPTER", id); }
    std::string getPreviousGamePartLocation() const { return playerText("PREV_LOCATION"); }
    void setPreviousGamePartLocation(const std::string& sceneID) { setStringToTag("PLAYER", "PREV_LOCATION", sceneID); }
    void savePreviousState();

    // --- Moving on in the story. Each does nothing where the game's data doesn't know the id.
    // The scene opens later, never inside the call. With a transition of the memories the last visited scene stays.
    void switchChapter(const std::string& chapterID, bool closeAnimated, bool openScene, bool memoriesTransition, bool applyScenesStates);
    void switchChapter(const sStoryJumpInfo& jump, bool closeAnimated, bool openScene, bool memoriesTransition, bool applyScenesStates);
    void switchGamePart(const std::string& gamePartID, bool closeAnimated, bool openScene);
    void switchWorldState(const std::string& worldStateID, bool applyDefaultModes);
    void applyWorldStateDefaultModes(const std::string& worldStateID);
    void applyMidChapterSwitchByTrigger();
    void applyMidChapterSwitchByName(const std::string& name);

    // --- Scenes
    bool isSceneUnlock(const std::string& sceneID) const { return getBoolFromTag("LOC_INFO", sceneID + "|LOCKED", false); }
    void setSceneUnlock(const std::string& sceneID, bool unlocked);
    void setSceneUnlockWithoutSendingMetric(const std::string& sceneID, bool unlocked);
    std::string getSceneMode(const std::string& sceneID) const;
    void setSceneMode(const std::string& sceneID, const std::string& modeID);
    bool isSceneTeleportArrowVisible(const std::string& sceneID) const { return getBoolFromTag("TELEPORTS", "SHOW_ARROW|" + sceneID, false); }
    void setSceneTeleportArrowVisible(const std::string& sceneID, bool visible) { setBoolToTag("TELEPORTS", "SHOW_ARROW|" + sceneID, visible); }
    bool isTeleportLockAnimTriggerComplete(const std::string& sceneID, const std::string& modeID, const std::string& triggerID) const;
    void setTeleportLockAnimTriggerComplete(const std::string& sceneID, const std::string& modeID, const std::string& triggerID);
    bool isTeleportArrowActionComplete(const std::string& sceneID, const std::string& modeID, const std::string& switcherID) const;
    void setTeleportArrowActionComplete(const std::string& sceneID, const std::string& modeID, const std::string& switcherID);

    // --- The end of the story, and progress of versions that this one can't read
    bool isNarrativeFinish() const { return getBoolFromTag("PLAYER", "CH12_FINISH", false); }
    void narrativeFinish();
    void restoreNarrativeFinishProgress();
    bool isNeedToRestoreIncompatibleProgress() const;
    std::string getSJStringForProgressRestore() const { return getStringFromTag("MONITOR_DATA", "RESTORE_SJ", ""); }
    void setSJStringForProgressRestore(const std::string& storyJump) { setStringToTag("MONITOR_DATA", "RESTORE_SJ", storyJump); }
    void setIsNeedToReceiveRestoreCompensation(bool needed) { setBoolToTag("MONITOR_DATA", "NEED_COMPENSATION", needed); }

    // --- What the player left unfinished; each act of a memory has its own
    sLastNotPaidCSInfo loadLastNotPaidCSInfo() const;
    void saveLastNotPaidCSInfo(const sLastNotPaidCSInfo& info);
    std::string loadLastNotPayedMGID() const { return playerOrActText("NOT_FINISH_MG_ID"); }
    void saveLastNotPaidMGID(const std::string& id) { setPlayerOrActValue("NOT_FINISH_MG_ID", id); }
    std::string loadLastNotFinishDialogID() const { return playerOrActText("NOT_FINISH_DLG_ID"); }
    void saveLastNotFinishDialogID(const std::string& id) { setPlayerOrActValue("NOT_FINISH_DLG_ID", id); }

    // --- Dialogs, characters and the phone's messages
    // -1 for a speech that was never answered.
    int getSpeechChoiceNextID(const std::string& dialogID, int speech) const;
    void saveSpeechChoiceNextID(const std::string& dialogID, int speech, int nextID);
    BValue getCompletedDialogsID(const BValue& otherwise) const;
    void saveCompletedDialogsID(const BValue& dialogs);
    std::vector<std::string> getSignificantForStoryChoicesVariants() const;
    void addNewSignificantForStoryChoiceVariant(const std::string& variant);
    BValue getCharacterssStates() const { return getValueFromTag("CHARS", "CHARS_STATES", BValue::Null); }
    void saveCharactersStates(const BValue::Map& states) { setValueToTag("CHARS", "CHARS_STATES", states); }
    BValue getMsgAbonentSaveParam(const std::string& contact, const std::string& parameter) const;
    void saveMsgAbonentParam(const std::string& contact, const std::string& parameter, const BValue& value);
    bool isChatsScreenNoSignalLogicFinish() const { return getBoolFromTag("MESSAGES", "CHATS_SCREEN_NO_SIGNAL_FINISH", false); }
    void setChatsScreenNodSigalLogicFinish(bool finished) { setBoolToTag("MESSAGES", "CHATS_SCREEN_NO_SIGNAL_FINISH", finished); }

    // --- Hints, tutorials, close-ups
    bool getHintCompleteProgress(const std::string& key, const std::string& item);
    void saveHintCompleteProgress(const std::string& key, const std::string& item);
    bool isTutorialCompleted(const std::string& name) const { return getBoolFromTag("TUTORIAL", name, false); }
    void setToturialCompleted(const std::string& name) { setBoolToTag("TUTORIAL", name, true); }
    bool isCloseupFirstEnterPayed(const std::string& closeup) const { return getBoolFromTag("PLAYER", closeup + "_first_enter", false); }
    void setCloseupFirstEnterPayed(const std::string& closeup, bool payed) { setBoolToTag("PLAYER", closeup + "_first_enter", payed); }

    // --- Collections
    std::string getCurrentCollectionsPack() const { return playerText("CURRENT_COLLECTIONS_PACK"); }
    void setCurrentCollectionsPack(const std::string& pack) { setStringToTag("PLAYER", "CURRENT_COLLECTIONS_PACK", pack); }
    BValue getCollectionState(const std::string& collectionID) const { return getValueFromTag("COLLECTIBLES", collectionID, BValue::Null); }
    void saveCollectionState(const std::string& collectionID, const BValue& state) { setValueToTag("COLLECTIBLES", collectionID, state); }
    int getTakenCollectionsCount() const { return playerNumber("COLLECTIONS_TAKEN"); }
    void incrementTakenCollectionsCount() { incrementPlayerNumber("COLLECTIONS_TAKEN"); }
    int getClaimedCollectionsCount() const { return playerNumber("COLLECTIONS_CLAIMED"); }
    void incrementClaimedCollectionsCount() { incrementPlayerNumber("COLLECTIONS_CLAIMED"); }
    int getTakenCollectiblesCount() const { return playerNumber("COLLECTIBLES_TAKEN"); }
    void incrementTakenCollectiblesCount() { incrementPlayerNumber("COLLECTIBLES_TAKEN"); }

    // --- The store: the card that was bought last, from which its contents fly to their counters; empty for none
    std::string getLastBoughtOfferPanelName() const { return playerText("LAST_BOUGHT_OFFER_PANEL"); }
    void saveLastBoughtOfferPanelName(const std::string& name) { setStringToTag("PLAYER", "LAST_BOUGHT_OFFER_PANEL", name); }

    // --- The first play, and times in seconds. These are only written once the progress has arrived.
    // Puts a new player at the beginning of the story.
    void firstPlayInit();
    int64_t getFirstPlayedTime() const; // 0 before it
    int getCurrentPlayedDay() const;    // from 1
    int64_t getLastEnergyRestoreTime() const { return playerTime("LAST_ENERGY_RESTORE_TIME"); }
    void saveLastEnergyRestoreTime(int64_t time) { savePlayerTime("LAST_ENERGY_RESTORE_TIME", time); }
    int64_t getPlayerLastSessionStartTime() const { return playerTime("LAST_SESSION_START_TIME"); }
    int64_t getSessionStartTimeBefore() const { return sessionStartBefore_; } // of the session before; 0: unknown
    void savePlayerLastSessionStartTime(int64_t time);
    int64_t getPlayerLastSessionFinishTime() const { return playerTime("LAST_SESSION_FINISH_TIME"); }
    void savePlayerLastSessionFinishTime(int64_t time);
    // When the player last took a pack from the store; written as a text by whoever grants packs.
    int64_t getPlayerLastPurchaseTime() const { return playerTime("LAST_PURCHASE_TIME"); }
    int getSessionNum() const { return playerNumber("SESSION_NUM"); }
    void incrementSessionNum();
    int getTakenBonusEnergyPeriod() const { return playerNumber("TAKEN_BONUS_ENERGY_PERIOD"); }
    void setTakenBonusEnergyPeriod(int period);
    int getPushNotificationMessageIndex(const std::string& notificationID) const { return playerNumber(notificationID + "_MESSAGE_INDEX"); }
    void savePushNotificationMessageIndex(const std::string& notificationID, int index);

    bool isEnergyStartValueInited() const { return getBoolFromTag("MONITOR_DATA", "ENERGY_START_VAL_INITED", false); }
    void setIsEnergyStartValueInited(bool inited) { setBoolToTag("MONITOR_DATA", "ENERGY_START_VAL_INITED", inited); }
    bool isHintsStartValueInited() const { return getBoolFromTag("MONITOR_DATA", "HINTS_START_VAL_INITED", false); }
    void setIsHintsStartValueInited(bool inited) { setBoolToTag("MONITOR_DATA", "HINTS_START_VAL_INITED", inited); }
    int getEndGamePopupSavedDay() const { return playerNumber("END_GAME_POPUP_SAVED_DAY"); }
    void saveEndGamePopupDay() { setIntToTag("PLAYER", "END_GAME_POPUP_SAVED_DAY", getCurrentPlayedDay()); }

    // --- The sibling game, and who the player is elsewhere
    void saveZUQLastPlayedDay() { setIntToTag("PLAYER", "ZUQ_LAST_PLAYED_DAY", getCurrentPlayedDay()); }
    uint64_t getZUQLastPlayedTs() const;
    // Fills the first "{pid}" in.
    void setPlayerIDToDeeplink(std::string& link) const;
    void setPlayerIdForCrashlytics(const std::string& playerID) { surroundings_->setPlayerIdForFirebase(playerID); }

    // --- Ads that were watched and wait for their reward
    static std::string getStringFromAdResourceType(eGivenResourceType type);
    static eGivenResourceType getAdResourceTypeFromString(const std::string& name);
    eGivenResourceType getLastViewedAdResourceType() const;
    void saveLastViewedAdResourceType(eGivenResourceType type);
    void removeFirstFromAdQueue();

    // --- Settings of the device. Switches are written to its file at once, volumes with the next of them.
    bool loadAMSoundsEnable() const { return deviceSwitch("AM_SOUNDS_ENABLE", true); }
    void saveAMSoundsEnable(bool enabled) { saveDeviceSwitch("AM_SOUNDS_ENABLE", enabled); }
    bool loadAMMusicEnable() const { return deviceSwitch("AM_MUSIC_ENABLE", true); }
    void saveAMMusicEnable(bool enabled) { saveDeviceSwitch("AM_MUSIC_ENABLE", enabled); }
    bool loadAMVoiceoversEnable() const { return deviceSwitch("AM_VOICEOVERS_ENABLE", true); }
    void saveAMVoiceoversEnable(bool enabled) { saveDeviceSwitch("AM_VOICEOVERS_ENABLE", enabled); }
    int loadAmbientVolume() const { return deviceNumber("AM_AMBIENT_VOL", 100); }
    void saveAmbientVolume(int percent) { saveDeviceNumber("AM_AMBIENT_VOL", percent); }
    int loadSoundVolume() const { return deviceNumber("AM_SOUND_VOL", 100); }
    void saveSoundVolume(int percent) { saveDeviceNumber("AM_SOUND_VOL", percent); }
    int loadMusicVolume() const { return deviceNumber("AM_MUSIC_VOL", 100); }
    void saveMusicVolume(int percent) { saveDeviceNumber("AM_MUSIC_VOL", percent); }
    int loadVoiceVolume() const { return deviceNumber("AM_VOICE_VOL", 100); }
    void saveVoiceVolume(int percent) { saveDeviceNumber("AM_VOICE_VOL", percent); }
    bool loadAutoPlayDialogEnable() const;
    void saveAutoPlayDialogEnable(bool enabled);
    bool loadAutoPlayComicsEnable() const;
    void saveAutoPlayComicsEnable(bool enabled);
    void saveAutoPlayEnable(bool comics, bool dialogs);

    bool isCurrentLanguageKorean() const;
    void saveCurrentLanguage(const std::string& name) { setStringToTag("PLAYER", "current_language", name); }
    int getCurrentLoadingScreenTypeLocal() const { return deviceNumber("LOADING_SCREEN_TYPE", LST_STORY); }
    int getCurrentLoadingScreenTypeInPlayerSave() const { return playerNumber("LOADING_SCREEN_TYPE"); }
    void setCurrentLoadingScreenType(int type);
    // By the game part.
    void determineCurrentLoadingScreenType();

private:
    ServerCommunicator& communicator() const;
    std::string sessionKey(const std::string& name) const { return sessionSavesPrefix_ + "|" + name; }

    std::string playerText(const std::string& key) const { return getStringFromTag("PLAYER", key, ""); }
    int playerNumber(const std::string& key) const { return getIntFromTag("PLAYER", key, 0); }
    void incrementPlayerNumber(const std::string& key) { setIntToTag("PLAYER", key, playerNumber(key) + 1); }
    int64_t sessionStartBefore_ = 0;
    int64_t playerTime(const std::string& key) const;
    void savePlayerTime(const std::string& key, int64_t time);

    // In a memory, of its act.
    bool isCurrentlyInMemories() const { return getCurrentGamePart() == "MEMORIES"; }
    BValue playerOrActValue(const std::string& key) const;
    std::string playerOrActText(const std::string& key) const;
    void setPlayerOrActValue(const std::string& key, const BValue& value);

    // How the current chapter leaves a scene; null where it says nothing.
    const sSceneStoryJumpState* currentStateOf(const std::string& sceneID) const;
    void applyMidChapterSwitch(const sMidChapterSwitchInfo& change);

    bool deviceSwitch(const std::string& key, bool otherwise) const;
    void saveDeviceSwitch(const std::string& key, bool enabled);
    int deviceNumber(const std::string& key, int otherwise) const;
    void saveDeviceNumber(const std::string& key, int number);

    DataManager& data_;
    ProfileSurroundings* surroundings_;
    engine::ListenerList<PlayerProfileListener> listeners_;
    std::string profileTag_, sessionSavesPrefix_;
};
