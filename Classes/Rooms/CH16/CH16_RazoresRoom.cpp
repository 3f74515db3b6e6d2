// Razore's laptop wants her security key. Zod walks in just as Radoz has found her own file on it.

#include "Classes/Locations/House/LC_RazoresRoom.h"
#include "Classes/Rooms/CH16/CH16_CU_Laptop.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH16_RazoresRoom : public LC_RazoresRoom, public CH16_CU_LaptopListener {
    using Laptop = CH16_CU_Laptop;

    static constexpr Flag maySearch{"SCENE_LOGIC_INITED"}, fileRead{"CS_LAST_PAGE_SHOWN"}, zodGone{"ZOD_REMOVED"};
    static constexpr const char* comic = "CS_RAZORE_LAP_EXPOSED";

    void onLCLogicOpened() override {
        const bool isResolved = (after("AROUND_RAZORES_ROOM@CHOICE") && after("BB_16_05@END")) || (after("CONVINCE_THE_ADMIRAL@CHOICE") && after("BB_16_10@END"));
        if (isResolved && once(maySearch)) enable("cr_cu_laptop", "cr_usb_consumer");
        updateLaptopVisualState();
        loop("CHAR_ZOD", "idle");
        continueStory();
    }

    void updateLaptopVisualState() {
        if (!maySearch) return;
        using enum Laptop::eScreenState;
        const bool isExposed = after("CS_RAZORE_LAP_EXPOSED@END");
        const std::string mirrored = firstOf({{Laptop::screen == Lock, "cu_screen1"},
                                              {Laptop::screen == Desktop, "cu_screen2"},
                                              {Laptop::screen == Other, "cu_screen3"},
                                              {Laptop::screen == Read, Laptop::page == Laptop::ePage::None ? "cu_screen4" : "cu_screen5"},
                                              {Laptop::screen == Files, "cu_screen6"}});
        if (const Node* table = nodeOf("table"))
            for (const auto& child : table->getChildren())
                if (child->getName().find("cu_screen") != std::string::npos) child->setVisible(!isExposed && child->getName() == mirrored);
        setShown("table/laptop_1", !isExposed);
        setShown("table/laptop_2", isExposed);
    }

    void updateSceneDynamicState() override {
        if (!maySearch) return;
        if (between("BB_16_07@END", "BB_16_17@END")) return showStoryBBT("BB_16_17");
        // The comic asks for its energy in the room, not over the close-up.
        if (Laptop::completed && !fileRead) return getCU() && !inventory().isEnoughEnergyForCutscene() ? closeCU() : runCutscene(comic);
        if (between("CS_RAZORE_LAP_EXPOSED@END", "DLG_CH16_D03@END")) return runStoryDialog("DLG_CH16_D03");
        if (after("AROUND_RAZORES_ROOM@CHOICE") && between("DLG_CH16_D03@END", "BB_16_09@END")) return showStoryBBT("BB_16_09");
    }

    // --- Zod, the key and the laptop

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_ZOD" && after("DLG_CH16_D03@END")) runIdleDialog("DLG_CH16_IDLE_ZOD_01");
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_cu_laptop") openCloseupFrom("cu_laptop");
    }

    void onIBItemAdded(Name item) override {
        LC_RazoresRoom::onIBItemAdded(item);
        if (item != "USB_SECURITY_KEY") return;
        disable("cr_razores_room_ho");
        continueStory();
    }

    void onInvItemConsumed(Name item) override {
        if (item != "USB_SECURITY_KEY") return;
        Laptop::noteKeyUsed();
        disable("cr_usb_consumer");
        openCloseupFrom("cu_laptop");
    }

    void onCloseupStateChanged() override {
        updateLaptopVisualState();
        continueStory();
    }

    void onCloseupClosed(Name) override {
        if (between("BB_16_07@END", "BB_16_17@END")) return continueStory();
        if (Laptop::completed && !fileRead && before("CS_RAZORE_LAP_EXPOSED@START")) runCSPlayer(comic);
    }

    // --- Dialogs, texts, the comic and leaving

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH16_D03") continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_16_07" && !isRoomCUOpen()) return continueStory(); // a quick player has closed the laptop before
        if (text != "BB_16_17") return;
        openErrand("HO_RAZORES_ROOM", "cr_razores_room_ho");
        profile().setSceneMode("HO_RAZORES_ROOM", "TPL_2");
    }

    void onCSStartShowFirstPage(Name) override { closeAllCU(); }

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_RazoresRoom::onCSFinishShowLastPage(cutscene);
        fileRead.set();
        placeHere("CHAR_ZOD");
        loop("CHAR_ZOD", "idle");
        disable("cr_cu_laptop");
        updateLaptopVisualState();
        continueStory();
    }

    void onCSEnded(Name cutscene) override {
        LC_RazoresRoom::onCSEnded(cutscene);
        continueStory();
    }

    void onLeaveCurrentScene(Name) override {
        if (after("DLG_CH16_D03@END") && once(zodGone)) sendAway("CHAR_ZOD");
    }
};

const SceneLogic<CH16_RazoresRoom> ch16RazoresRoom{"RAZORES_ROOM", {"CH16"}};
