#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Data/CharacterInfo.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Geometry.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

struct sDialogSpeechChoiceInfo {
    std::string id;
    std::string text;
    std::string dependent; // reaches this story point, "@CHOICE"
    std::string significantVariant, branchID;
    int next = -1;
};

struct sDialogSpeechInfo {
    int id = 0;
    std::string characterID;
    eDialogSpeechCharacterEmotion emotion = DSCE_DEFAULT;
    std::string text;
    std::string avatarSide = "left", speechMark;
    float showTime = 0.1f;
    int next = -1; // no such speech: the dialog ends
    bool significantForStoryChoice = false;
    std::string branchID;
    int dialogLineID = -1;
    float localDelay = 0;
    engine::Vec2 editorPos;
    bool wide = false;
    std::string gamePartID; // a picture in place of the character's avatar
    std::vector<sDialogSpeechChoiceInfo> choices;

    bool isOnRight() const { return avatarSide == "right"; }
    // Null where there is none.
    const sDialogSpeechChoiceInfo* findChoice(std::string_view choiceID) const;
};

struct sDialogInfo {
    std::string id, path, chapter;
    int maxSpeechID = 0, firstSpeechID = -1;
    std::map<int, sDialogSpeechInfo> speeches;
    engine::Size editorSize;
    std::string soundGroup;
    bool scrollDisabled = false;

    // Null where there is none.
    const sDialogSpeechInfo* findSpeech(int speechID) const;
    // From one speech on, each followed by the one that is named for it; none comes twice.
    std::vector<const sDialogSpeechInfo*> walkSpeeches(int firstID, const std::function<int(const sDialogSpeechInfo&)>& nextOf) const;
};

// All dialogs in the player's language. They are read anew, and records from before are gone, when the language changes.
class DialogsDataManager : private BStringManagerListener {
public:
    DialogsDataManager();
    ~DialogsDataManager() override;
    DialogsDataManager(const DialogsDataManager&) = delete;

    void loadForCurrentLanguage();
    const sDialogInfo* getDialogInfo(std::string_view id) const { return findById(dialogs_, id); }
    const ById<sDialogInfo>& getDialogsInfos() const { return dialogs_; }
    // The name of the folder that a dialog's file lies in.
    static std::string getChapterFromPath(const std::string& path);

    // --- For editing tools. False, with a line in the log, where a file can't be written; other dialogs in a file stay.
    // Before the paths of all files that are written.
    void setResourcesRootPath(const std::string& path);
    bool isDialogExists(std::string_view id) const { return dialogs_.contains(id); }
    sDialogInfo* getDialogInfoEditable(std::string_view id) { return findById(dialogs_, id); }
    ById<sDialogInfo>& getDialogsInfosEditable() { return dialogs_; }
    // "DLG_CH3_12" lies in "ch3_12.json". Any other kind of id gives the language's folder, and can't be added or taken on.
    std::string generateDialogPathFromID(std::string_view id) const;
    // Both refuse an id that is in use.
    bool addNewDialog(const std::string& id);
    bool changeDialogNameAndFile(const std::string& oldID, const std::string& newID);
    bool delDialog(const std::string& id);
    bool saveDialog(const std::string& id) const;
    bool saveAllDialogs() const;
    // Only texts and emotions, where the files have them already.
    bool saveAllStrIDs() const;

private:
    void onBStringManagerLanguageChanged(LanguageType, const std::string&) override { loadForCurrentLanguage(); }
    void loadSingleDialogInfo(const std::string& path);
    bool addDialogAs(sDialogInfo dialog, const std::string& id);

    ById<sDialogInfo> dialogs_;
    std::string languageFolder_ = "data/dialogs/en/", rootPath_;
};
