#pragma once

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Offers/OfferServices.h"
#include "Classes/Gui/Views.h"
#include "Classes/Tutorials/TutorialsSystem.h"

#include <algorithm>

// What the windows of the memories know of each other, and short ways to those whom they talk to. For their source files only.
namespace memoryWindows {

using offerServices::hud, offerServices::inventory, offerServices::profile, offerServices::report, offerServices::windows;
using gui::after, gui::playTrack, gui::setNumber, gui::setText, gui::setTouchable, gui::show, gui::stopTrack;

inline MemoriesManager& memories() { return MemoriesManager::getInstance(); }
inline MemoriesProgress& progress() { return memories().getMemoriesProgress(); }
inline TutorialsSystem& tutorials() { return TutorialsSystem::getInstance(); }
inline bool isTutorialRunning() { return tutorials().getRunningTutorial(); }
inline bool isTutorialRunning(std::string_view id) { return tutorials().getRunningTutorialID() == id; }

inline const std::string menuWindow = "WND_MEMORIES_MENU", mapWindow = "WND_MEMORIES_MAP", infoWindow = "WND_MEM_INFO",
                         slotMachineWindow = "MEM_HO_POPUP_SLOT_MACHINE", storeWindow = "WND_STORE";

inline const std::string menuTutorial = "MEMORIES_BEFORE_HO", roundTutorial = "MEMORIES_HO_OPEN", actsTutorial = "MEMORIES_AFTER_HO",
                         ticketsTutorial = "MEMORIES_TICKETS", zoneTutorial = "MEMORIES_HO_NEW_ZONE", infoTutorial = "MEMORIES_INFO";

// Where a popup lies: as a rule over all else, or out of the way of the rules, of a curtain, or of the store.
constexpr int topZ = INT_MAX - 1, underInfoZ = 500, underCurtainZ = 499, underStoreZ = 411;

// The eight popups that end a round.
struct ResultPopup {
    bool won = false, lucky = false, afterAd = false;

    std::string id() const { return std::string("MEM_HO_POPUP_") + (won ? "COMPLETED" : "LOST") + (afterAd ? "_AFTER_AD" : "") + (lucky ? "_BONUS" : ""); }

    static std::optional<ResultPopup> named(const std::string& id) {
        const ResultPopup popup{id.starts_with("MEM_HO_POPUP_COMPLETED"), id.ends_with("_BONUS"), id.find("_AFTER_AD") != std::string::npos};
        return popup.id() == id ? std::optional(popup) : std::nullopt;
    }
};

// The five popups of a new level; but for the last, by the highest of its rewards.
inline const std::string plainLevelPopup = "MEM_HO_POPUP_LEVEL_UP_REWARDS", modeLevelPopup = plainLevelPopup + "_MOD",
                         modifierLevelPopup = plainLevelPopup + "_MODIF", combinationLevelPopup = plainLevelPopup + "_COMB",
                         maxLevelPopup = "MEM_HO_POPUP_LEVEL_UP_MAX_LEVEL";
inline bool isLevelUpPopup(const std::string& id) { return id.starts_with("MEM_HO_POPUP_LEVEL_UP"); }

// What has no such child has nothing to show.
inline void setShown(engine::Node* node, bool shown) {
    if (node) node->setVisible(shown);
}

inline void setTouchable(engine::Node* node, bool touchable) {
    if (auto* widget = dynamic_cast<engine::Widget*>(node)) widget->setTouchEnabled(touchable);
}

inline engine::Vec2 worldMiddleOf(const engine::Node* node) { return node ? node->convertToWorldSpace(node->getContentSize().toVec() / 2) : engine::Vec2(); }

// On a button itself, and on each of its pictures that has such a label.
void setButtonNumber(engine::Node* button, const std::string& label, int number);

} // namespace memoryWindows
