#include "Classes/MiniGames/ChapterEnd.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Profile/PlayerProfile.h"

void endChapterWith(const std::string& cutsceneID, const std::string& chapterID, const std::string& sceneID, const std::string& modeID) {
    TranstionCSManager::getInstance().addTransitionCS(sceneID, modeID, cutsceneID, TranstionCSManager::TT_MANDATORY);
    if (!InventorySystem::getInstance().isEnoughEnergyForCutscene()) return;
    PlayerProfile::getInstance().switchChapter(chapterID, true, false, false, true);
    PlayerProfile::getInstance().saveLastVisitScene(sceneID);
}

void enterChapterOnce(const std::string& chapterID) {
    PlayerProfile& profile = PlayerProfile::getInstance();
    if (profile.getCurrentChapterID() != chapterID) profile.switchChapter(chapterID, false, false, false, true);
}
