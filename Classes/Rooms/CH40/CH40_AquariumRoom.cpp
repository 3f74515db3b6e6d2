// Radoz packs: her hairbrush and her purse go into the suitcase, and the suitcase goes with her.

#include "Classes/Locations/House/LC_AquariumRoom.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH40_AquariumRoom : public LC_AquariumRoom {
    struct Belonging {
        const char *item, *name, *closeup, *pocket;
        Flag packingDue; // dropped on the bed; the close-up has yet to show it

        std::string consumer() const { return std::string("cr_") + name + "_consumer"; }
        Thing side() const { return cu(std::string("anim_clipper/") + pocket); }
        bool isTaken() const { return after(item + std::string("@TAKEN")); }
        bool isPacked() const { return after(item + std::string("@USED")); }
    };
    static constexpr Belonging belongings[]{
        {"HAIRBRUSH_NEW", "hairbrush", "cu_hairbrush", "anim_zip", {"HAIRBRUSH_NEW_ANIM"}},
        {"PURSE", "purse", "cu_purse_ch40", "anim_bag", {"PURSE_ANIM"}},
    };
    static constexpr Flag packingOffered{"CH40_AQUA_ROOM_INITED"}, pocketsShut{"CU_LUGGAGE_COMPLETED"}, suitcaseShut{"CLOSE_LUGGAGE_COMPLETED"},
        suitcaseTaken{"LUGGAGE_TAKE"};
    static constexpr const char* suitcase = "bed/suitcase_container";

    static std::string part(Name name) { return suitcase + ("/" + name); }
    static bool isAllPacked() { return std::ranges::all_of(belongings, &Belonging::isPacked); }

    void onLCLogicOpened() override {
        for (const Belonging& thing : belongings)
            setCUStateFunc(thing.closeup, [this, &thing] { setEnabled(cu(std::string("cr_") + thing.name), !thing.isTaken()); });
        setCUStateFunc("cu_luggage", [this] { updateCULuggageState(); });
        if (after("DLG_CH40_D03@END") && once(packingOffered)) enable("cr_cu_hairbrush", "cr_cu_purse_ch40", "cr_cu_luggage");
        restoreNoneFinishStates();
        updateSceneStaticState();
        continueStory();
    }

    void restoreNoneFinishStates() {
        if (isAllPacked()) {
            endCULuggage();
            endCloseLuggage();
        }
        for (const Belonging& thing : belongings)
            if (holds(thing.item) && inventory().getItemCount(thing.item) == 0) inventory().addItem(thing.item, {});
    }

    void updateSceneStaticState() {
        for (const Belonging& thing : belongings) setShown(thing.name, !thing.isTaken());
        setShown(part("hairbrush"), after("HAIRBRUSH_NEW@USED") && !suitcaseShut);
        setShown(part("purse"), after("PURSE@USED") && !pocketsShut);
        setShown(part("opened_bag"), !pocketsShut);
        setShown(part("closed_bag"), pocketsShut);
        setShown(part("suitcase"), !suitcaseShut);
        setShown(part("suitcase_shadow"), !suitcaseShut);
        setShown(part("suitcase_closed"), suitcaseShut);
        setShown(suitcase, !suitcaseTaken);
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH40_D03@END", "BB_40_01@END")) return showStoryBBT("BB_40_01");
        if (after("BB_40_01@END") && between("CARLAS_LUGGAGE@TAKEN", "BB_40_02@END")) return showStoryBBT("BB_40_02");
    }

    void onBlackBarFinish(Name) override { continueStory(); }

    // --- Taps and items

    void onCatcherClickUp(Name catcher) override {
        LC_AquariumRoom::onCatcherClickUp(catcher);
        if (catcher != "cr_luggage_take") return;
        suitcaseTaken.set();
        disable(catcher);
        receive("CARLAS_LUGGAGE");
        act(suitcase, "take").locked().hudLocked().then([this] { endTake(suitcase); });
    }

    void onCloseupCatcherClickUp(Name closeup, Name) override {
        for (const Belonging& thing : belongings)
            if (closeup == thing.closeup) return take(thing);
        if (closeup != "cu_luggage" || isAllPacked()) return;
        const bool isOneMissing = between("PURSE@USED", "HAIRBRUSH_NEW@TAKEN") || between("HAIRBRUSH_NEW@USED", "PURSE@TAKEN");
        showIdleBBT(isOneMissing ? "BB_40_11" : "BB_40_08");
    }

    void take(const Belonging& thing) {
        receive(thing.item);
        act(cu(thing.name + ("_" + std::string(thing.name))), "take").locked().hudLocked().then([this, &thing] {
            closeCU();
            endTake(thing.name);
        });
    }

    void endTake(Name node) {
        hide(node);
        checkReceivedItems();
        continueStory();
    }

    void onIBItemAdded(Name item) override {
        LC_AquariumRoom::onIBItemAdded(item);
        for (const Belonging& thing : belongings) {
            if (item != thing.item) continue;
            disable(std::string("cr_") + thing.closeup);
            enable(thing.consumer());
        }
        continueStory();
        updateSceneStaticState();
    }

    void onInvItemConsumed(Name item) override {
        for (const Belonging& thing : belongings) {
            if (item != thing.item) continue;
            disable(thing.consumer());
            thing.packingDue.set();
        }
        openCloseupFrom("cu_luggage");
        updateSceneStaticState();
        continueStory();
    }

    // --- The suitcase

    void updateCULuggageState() {
        updateCULuggageCatchers();
        for (const Belonging& thing : belongings) {
            loop(thing.side(), thing.isPacked() ? "idle_2" : "idle_1");
            if (thing.packingDue) pack(thing);
        }
    }

    void updateCULuggageCatchers() {
        for (const Belonging& thing : belongings) setEnabled(cu(thing.consumer()), !thing.isPacked());
        setEnabled(cu("cr_bbt"), !isAllPacked());
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        for (const Belonging& thing : belongings) {
            if (item != thing.item) continue;
            disable(thing.consumer());
            pack(thing);
        }
    }

    void pack(const Belonging& thing) {
        thing.packingDue.set(false);
        play(thing.side(), "action_1").then([this, &thing] {
            play(thing.side(), "idle_2");
            updateCULuggageCatchers();
            updateSceneStaticState();
            if (isAllPacked() && !pocketsShut) shutPockets();
        });
    }

    void shutPockets() {
        play(belongings[0].side(), "action_2").locked().then([this] { play(belongings[0].side(), "idle_3"); });
        play(belongings[1].side(), "action_2").locked().then([this] {
            play(belongings[1].side(), "idle_3");
            endCULuggage();
            if (checkCUName("cu_luggage")) closeCU(1);
        });
    }

    void endCULuggage() {
        pocketsShut.set();
        disable("cr_cu_luggage");
        updateSceneStaticState();
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_luggage" || !isAllPacked()) return;
        endCULuggage();
        play(part("suitcase/anim_radoz_baggage"), "close").then([this] {
            endCloseLuggage();
            continueStory();
        });
    }

    void endCloseLuggage() {
        suitcaseShut.set();
        setEnabled("cr_luggage_take", !suitcaseTaken);
        updateSceneStaticState();
    }
};

const SceneLogic<CH40_AquariumRoom> ch40AquariumRoom{"AQUA_ROOM", {"CH40"}};
