#include "Classes/Settings/SystemAlert.h"

#include "corvel/game/BGameManager.h"
#include "corvel/game/BSystem.h"
#include "corvel/text/BStringManager.h"

void showSystemAlert(int tag, const std::string& titleID, const std::string& messageID, const std::vector<std::string>& buttonIDs) {
    const BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    BSystem::AlertParams alert = {{"tag", std::to_string(tag)}};
    if (!titleID.empty()) alert["title"] = strings.getString(titleID);
    if (!messageID.empty()) alert["message"] = strings.getString(messageID);
    for (size_t i = 0; i < buttonIDs.size(); ++i) alert["btn" + std::to_string(i)] = strings.getString(buttonIDs[i]);
    BSystem::getInstance()->showSystemAlertWindow(alert);
}
