#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Hints/HighlightInvItemComp.h"
#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Locations/House/LC_CastleSuite.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz finds an empty sheath among the Admiral's things, and tries the knife from the beach in it.
class CH19_CastleSuite : public LC_CastleSuite, private GuiManagerListener {
public:
    CH19_CastleSuite() { GuiManager::getInstance().addGuiManagerListener(this); }

private:
    enum class Knife { Unseen, SheathHeld = 2, Awaited, Used, Sheathed, Offered, Received };
    static constexpr Saved<Knife> knifeState{"KNIFE_STATE"};
    static constexpr Flag searchDue{"LOGIC_INITED"};

    bool pendingGuiSwitch_ = false; // until the pause window closes

    void onLCLogicOpened() override {
        holdUp({"anim_knife", "cr_small_knife_consumer"}, 0.9f);
        if (after("KAT_LATER@CHOICE") ? after("DLG_CH19_04@END") : after("KAT_NOW@CHOICE") && after("DLG_CH19_06@END")) searchDue.set();
        restoreKnife();
        continueStory();
    }

    void restoreKnife() {
        const Knife state = knifeState;
        if (state == Knife::Unseen) return;
        if (state == Knife::Received) return loop("anim_knife", "idle_1");
        if (state == Knife::Offered) return offerKnife();
        switchGuiToCustomState();
        if (state == Knife::Used) return sheatheKnife();
        loop("anim_knife", state == Knife::Sheathed ? "idle_3" : "idle_2");
        state == Knife::Awaited ? awaitKnife() : lockTouches();
    }

    void updateSceneDynamicState() override {
        if (searchDue && before("BB_19_32@END")) return showStoryBBT("BB_19_32");
        if (between("BB_19_32@END", "BB_19_33@END")) return showStoryBBT("BB_19_33");
        if (between("BB_19_33@END", "BB_19_34@END")) return showStoryBBT("BB_19_34");
        if (between("BB_19_34@END", "HO_CASTLE_SUITE@TPL_2@COMPLETE")) return openErrand("HO_CASTLE_SUITE", "cr_castle_suite_ho");
        if (between("KNIFE_SHEATH@USED", "BB_19_05@END")) return showStoryBBT("BB_19_05");
        if (after("BB_19_05@END") && knifeState == Knife::SheathHeld) return awaitKnife();
        if (knifeState == Knife::Sheathed) return before("BB_19_16@END") ? showStoryBBT("BB_19_16") : offerKnife();
        if (before("ADMIRALS_KNIFE@TAKEN")) return;
        const std::string text = after("KAT_LATER@CHOICE") ? "BB_19_07" : after("CH19_WORKSHOP_CLOSED") ? "BB_19_09" : "BB_19_08";
        if (before(text + "@END")) showStoryBBT(text);
    }

    void onBlackBarFinish(Name text) override {
        if (isOneOf(text, {"BB_19_05", "BB_19_16", "BB_19_06", "BB_19_32", "BB_19_33", "BB_19_34"})) continueStory();
    }

    // --- The sheath and the knife

    void onIBItemAdded(Name item) override {
        LC_CastleSuite::onIBItemAdded(item);
        if (item == "KNIFE_SHEATH") holdSheath();
        if (item == "ADMIRALS_KNIFE") showIdleBBT("BB_19_06");
    }

    void holdSheath() {
        disable("cr_castle_suite_ho");
        switchGuiToCustomState();
        knifeState.set(Knife::SheathHeld);
        inventory().removeItem("KNIFE_SHEATH");
        play("anim_knife", "action_1").locked().thenLoop("idle_2").then([this] {
            if (hud()) hud()->cancelInventoryItemDragging();
            continueStory();
        });
    }

    void awaitKnife() {
        knifeState.set(Knife::Awaited);
        enable("cr_sneath_bbt", "cr_small_knife_consumer");
        unlockTouches();
    }

    void onInvItemConsumed(Name item) override {
        if (item == "SMALL_KNIFE") sheatheKnife();
    }

    // The scene stays locked from here until the knife is handed over.
    void sheatheKnife() {
        knifeState.set(Knife::Sheathed);
        disable("cr_sneath_bbt", "cr_small_knife_consumer");
        lockTouches();
        play("anim_knife", "action_2").hudLocked().thenLoop("idle_3").then([this] { continueStory(); });
    }

    void offerKnife() {
        knifeState.set(Knife::Offered);
        pendingGuiSwitch_ = false;
        if (hud()) hud()->switchGuiViewFromCustomState();
        play("anim_knife", "action_3").locked().thenLoop("idle_1").then([this] {
            knifeState.set(Knife::Received);
            lockMainGui();
            receive("ADMIRALS_KNIFE");
            checkReceivedItems();
        });
    }

    void onItemReceivedWndOpening() override {
        unlockTouches();
        unlockMainGui();
    }

    // --- The HUD and the hint

    void switchGuiToCustomState() {
        pendingGuiSwitch_ = GuiManager::getInstance().isWindowOpen("WND_PAUSE");
        if (!pendingGuiSwitch_) reduceHud();
    }

    static void reduceHud() {
        if (hud()) hud()->switchGuiViewToCustomState({MGE_BAR_INVENTORY, MGE_BTN_MENU, MGE_BTN_ENERGY, MGE_BTN_HINT});
    }

    void onWindowStartClose(Name window) override {
        if (window == "WND_PAUSE" && std::exchange(pendingGuiSwitch_, false)) reduceHud();
    }

    void generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) override {
        if (hint != "CH19_CASTLE_KNIFE_HT_IN_CASTLE") return;
        components.push_back(HighlightInvItemComp::create("SMALL_KNIFE"));
        components.push_back(heldZoneHint(*getContainer(), "anim_knife", "hint_knife"));
    }
};

const SceneLogic<CH19_CastleSuite> ch19CastleSuite{"CASTLE_SUITE", {"CH19"}};
