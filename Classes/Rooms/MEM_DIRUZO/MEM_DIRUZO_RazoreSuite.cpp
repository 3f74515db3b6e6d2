#include "Classes/Locations/House/LC_RazoresRoom.h"
#include "Classes/Rooms/MemoryScene.h"
#include "Classes/Sessions/GameSession.h"

// Diruzo is at Razore's laptop with the black key when Razore comes in.
class MEM_DIRUZO_RazoreSuite : public MemoryScene<LC_RazoresRoom> {
    static constexpr ActFlag laptopOpened{"CU_DIRUZO_LAPTOP_COMPLETED"};

    void updateSceneDynamicState() override {
        if (!isAct(5)) return;
        const bool isLaptopDue = after("GLOVES_USED") && !laptopOpened;
        for (const char* catcher : {"cr_cu_laptop", "cr_cu_laptop_consumer"}) setEnabled(catcher, isLaptopDue);
        if (isLaptopDue && before("BB_M_05_113@END")) showStoryBBT("BB_M_05_113");
        if (!laptopOpened) return;

        if (after("CS_MEM_RAZORE_MURDER@START")) {
            if (!isHere("CHAR_RAZORE")) placeHere("CHAR_RAZORE");
            show("razore_hand");
        }
        const bool isDead = after("CS_MEM_RAZORE_MURDER@END");
        for (const char* stain : {"c_razore/blood_razore_down", "c_razore/blood_razore_up"}) {
            setShown(stain, isDead);
            if (after("BB_M_05_24@END")) loop(stain, "idle");
            else if (isDead) play(stain, "action");
        }
        // The comic's first page closes the laptop, which asks for this step again.
        if (!isDead && !getCSPlayer()) return runCutscene("CS_MEM_RAZORE_MURDER");
        if (isDead && before("BB_M_05_24@END")) return showStoryBBT("BB_M_05_24");
    }

    void onInvItemConsumed(Name item) override {
        if (item == "BLACK_USB_KEY_M" && once(laptopOpened)) openCloseupFrom("cu_laptop_mem", "cr_cu_laptop");
    }

    void onCloseupInvItemConsumed(Name closeup, Name item) override {
        if (closeup == "cu_laptop_mem" && item == "BLACK_USB_KEY_M" && !laptopOpened) unlockLaptop();
    }

    void unlockLaptop() {
        laptopOpened.set();
        disable(cu("cr_all_cu"), cu("cr_usb"));
        play(cu("anim_clip/anim_laptop"), "action_1").hudLocked().thenLoop("idle_2").then([this] { continueStory(); });
    }

    void onCloseupOpened(Name closeup) override {
        if (closeup == "cu_laptop_mem") laptopOpened ? unlockLaptop() : enable(cu("cr_all_cu"), cu("cr_usb"));
    }

    void onCloseupCatcherClickUp(Name closeup, Name catcher) override {
        if (closeup == "cu_laptop_mem" && catcher == "cr_all_cu") after("BB_M_05_40@END") ? showIdleBBT("BB_M_05_40") : showStoryBBT("BB_M_05_40");
    }

    void onCloseupClosed(Name closeup) override {
        if (closeup != "cu_laptop_mem" || !laptopOpened) return;
        if (getSession()) getSession()->applyCurrentSceneModeSPAlignment();
        continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_M_05_40" || laptopOpened) return;
        if (after("BLACK_USB_KEY_M_USED")) return unlockLaptop();
        enable(cu("cr_all_cu"));
        continueStory();
    }

    void onCSStartShowFirstPage(Name cutscene) override {
        if (cutscene == "CS_MEM_RAZORE_MURDER") closeCU();
    }

    void onCSEnded(Name cutscene) override {
        MemoryScene::onCSEnded(cutscene);
        if (cutscene == "CS_MEM_RAZORE_MURDER") continueStory();
    }
};

const SceneLogic<MEM_DIRUZO_RazoreSuite> memDiruzoRazoreSuite{"RAZORES_ROOM", {"MEM_DIRUZO"}};
