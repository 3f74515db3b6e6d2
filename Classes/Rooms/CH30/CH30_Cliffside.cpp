#include "Classes/Locations/Island/LC_Cliffside.h"
#include "Classes/Sessions/Scripts/Room.h"

// There are voices behind the locked door of the starship suite.
class CH30_Cliffside : public LC_Cliffside {
    void onLCLogicOpened() override {
        sideScenesDependencies();
        continueStory();
    }

    void sideScenesDependencies() {
        if (between("DLG_CH30_D06@END", "DLG_CH30_D07@END") && !isHere("CHAR_ZIVUZ")) {
            placeHere("CHAR_ZIVUZ");
            enable("cr_starship_suite_fake");
            disable("cr_starship_suite");
        }
        if (before("DLG_CH30_D08@END")) return;
        removeCharFromCurrentScene("CHAR_ZIVUZ");
        if (before("DLG_CH30_D17@END")) return;
        disable("cr_starship_suite_fake", "cr_starship_suite_bbt");
        enable("cr_starship_suite");
    }

    void updateSceneDynamicState() override {
        if (between("DLG_CH30_D06@END", "DLG_CH30_D07@END")) return runStoryDialog("DLG_CH30_D07");
        if (between("CS_BEHIND_LOCKED_DOOR@END", "DLG_CH30_D08@END")) return runStoryDialog("DLG_CH30_D08");
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character != "CHAR_ZIVUZ") return;
        chat({{between("DLG_CH30_D07@END", "CS_BEHIND_LOCKED_DOOR@END"), "DLG_CH30_IDLE_ZIVUZ_07"}, {after("DLG_CH30_D08@END"), "DLG_CH30_IDLE_ZIVUZ_08"}});
    }

    void onCatcherClickUp(Name catcher) override {
        if (catcher != "cr_starship_suite_fake") return;
        const bool isPaid = inventory().isCutSceneViewPayed("CS_BEHIND_LOCKED_DOOR");
        if (isPaid || inventory().checkEnergy({eEnergyOperationType::PAY_FOR_CUTSCENE})) runCSPlayer("CS_BEHIND_LOCKED_DOOR");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog != "DLG_CH30_D08") return;
        placeHere("CHAR_ZIVUZ");
        disable("cr_starship_suite_fake");
        enable("cr_starship_suite_bbt", "cr_starship_suite");
        lockScene("STARSHIP");
    }

    void onCSEnded(Name cutscene) override {
        LC_Cliffside::onCSEnded(cutscene);
        continueStory();
    }
};

const SceneLogic<CH30_Cliffside> ch30Cliffside{"CLIFFSIDE", {"CH30"}};
