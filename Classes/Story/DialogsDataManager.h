#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Data/CharacterInfo.h"
#include "corvel/text/BStringManager.h"
#include "engine/core/Geometry.h"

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
};

struct sDialogInfo {
    std::string id, path, chapter;
    int maxSpeechID = 0, firstSpeechID = -1;
    std::map<int, sDialogSpeechInfo> speeches;
    engine::Size editorSize;
    std::string soundGroup;
    bool scrollDisabled = false;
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

private:
    void onBStringManagerLanguageChanged(LanguageType, const std::string&) override { loadForCurrentLanguage(); }
    void loadSingleDialogInfo(const std::string& path);

    ById<sDialogInfo> dialogs_;
};
