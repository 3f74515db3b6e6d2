#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/ui/Widget.h"
#include "tests/game/GameTest.h"

namespace {

class TestHall : public LCSessionLogic {
    void onLCLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override {
        LCSessionLogic::onLCLogicOpened(sceneID, params, session);
        for (const char* catcher : {"cr_bell", "cr_cu_chest"}) setCatcherEnabled(catcher, true);
        setCUStateFunc("cu_chest", [this] { setCUAllCatchersEnabled(true); });
    }
};

const SceneLogic<TestHall> hall{"TEST_HALL", {"DEFAULT"}};

class HudOverlays : public GameTest {
protected:
    static MainSessionGui& hud() { return *sight::hud(); }
    static DialogElementsContainer& dialogs() { return *sight::session()->getDialogElementsContainer(); }

    bool enter() {
        options.draw = false;
        options.energy = 9000;
        if (!start("TEST_HALL")) return false;
        reach({"INVENTORY_BAR_UNLOCK", "QUESTS_BTN_UNLOCK", "HINT_BTN_UNLOCK", "PHONE_BTN_UNLOCK", "TEST_OLD"});
        TutorialsSystem::getInstance().terminateTutorial("NO_ENERGY"); // its window can't be closed
        return did(player().settle());
    }

    // False where the player can't.
    bool press(const char* name, double heldFor = 0) {
        engine::Node* node = sight::find(name);
        if (!node || !sight::takesTouches(*node) || !player().tapNode(*node, heldFor)) return false;
        game().passUntil([] { return sight::locks().empty(); }, 5);
        pass(1); // the phone slides from list to conversation
        return true;
    }

    // A message that can't be paid for leads from the phone to the store.
    bool runOutOfEnergyInThePhone() {
        if (!press("btn_messages")) return false;
        press("chats_list/TEST_MUM"); // unless they are being written to already
        if (!press("text_field")) return false;
        InventorySystem& inventory = InventorySystem::getInstance();
        inventory.useEnergy(inventory.getEnergy(), eEnergyOperationType::SET_BY_DEBUG);
        const bool isRefused = press("variant_tmp_btn", 0.6);
        inventory.addEnergy(9000, eEnergyOperationType::SET_BY_DEBUG);
        return isRefused && press("btn_add_energy");
    }

    // As a script may at any moment, though not while the scene is paused.
    bool receive(const char* item) {
        if (!hud().getPauseReasons().empty() || dialogs().isDialogActive()) return false;
        InventorySystem::getInstance().addReceivedItemID(item);
        hud().showPickUpReceivedItemAnim();
        pass(1.5);
        return true;
    }

    // The player's reflexes see to all but these two.
    void closeAll() {
        const auto isMoreOpen = [] { return sight::isInCloseup() || dialogs().getDialogHistoryViewer()->getViewerState() != DHVS_CLOSED; };
        for (int i = 0; i == 0 || (isMoreOpen() && i < 5); ++i) {
            if (isMoreOpen()) player().pressBackKey();
            EXPECT_TRUE(did(player().settle()));
        }
    }

    // What shows, in brackets where it is locked, and what pauses the scene.
    static std::vector<std::string> atHand() {
        std::vector<std::string> names;
        for (int id = MGE_BAR_INVENTORY; id <= MGE_BTN_PAUSE; ++id) {
            const auto element = static_cast<eMainGuiElementID>(id);
            const engine::Node* node = hud().getGuiElement(element);
            if (!node || !node->isVisible() || node->getOpacity() < 255) continue;
            const auto* widget = dynamic_cast<const engine::Widget*>(node);
            const bool isLocked = !hud().getGuiElementLockNames(element).empty() || (widget && !widget->isTouchEnabled());
            names.push_back(isLocked ? "(" + node->getName() + ")" : node->getName());
        }
        for (const std::string& reason : hud().getPauseReasons()) names.push_back("paused by " + reason);
        return names;
    }
};

TEST_F(HudOverlays, anyThreeThatLieOnEachOtherLeaveTheScenesHudBehind) {
    ASSERT_TRUE(enter());
    const struct { const char* name; std::function<bool()> open; } overlays[] = {
        {"phone", [&] { return press("btn_phone"); }},
        {"menu", [&] { return press("btn_menu"); }},
        {"store", [&] { return press("btn_energy"); }}, // which also closes it, and the menu with it
        {"store from the phone", [&] { return runOutOfEnergyInThePhone(); }},
        {"close-up", [&] { return press("cr_cu_chest"); }},
        {"dialog", [&] { return press("cr_bell") || press("cr_parrot"); }},
        {"history", [&] { return press("dialog_box/btn_dialog_history") || press("btn_dialog_history"); }},
        {"gift", [&] { return receive("INV_KEY"); }},
        {"another gift", [&] { return receive("INV_CANDLE"); }},
    };
    const auto whole = atHand();
    ASSERT_THAT(whole, testing::IsSupersetOf({"bar_inventory", "quests", "btn_phone", "btn_energy", "btn_hint", "btn_menu"}));

    std::set<size_t> seen;
    std::vector<std::vector<size_t>> orders = {{}};
    for (size_t next = 0; next < orders.size(); ++next) {
        for (size_t last = 0; last < std::size(overlays); ++last) {
            std::string opened;
            for (const size_t overlay : orders[next]) {
                overlays[overlay].open();
                opened += overlays[overlay].name + std::string(", ");
            }
            const bool isPossible = overlays[last].open();
            closeAll();
            ASSERT_EQ(atHand(), whole) << "after " << opened << overlays[last].name;
            if (isPossible) seen.insert(last);
            if (!isPossible || orders[next].size() == 2) continue;
            orders.push_back(orders[next]);
            orders.back().push_back(last);
        }
    }
    EXPECT_EQ(seen.size(), std::size(overlays));
}

} // namespace
