/*
 * Steers the scene by recorded story points. Opening it brings the men, the errand, the glass and
 * the close-up in line with those points, and updateSceneDynamicState lists the steps, where the
 * first match wins. Handlers for dialogs, the curtain, texts, items and the camera open the next
 * piece of play or call continueStory. The chosen flags of the two drinks are shared by the room
 * view, the close-up and the photo step.
 */
#include "Classes/Locations/House/LC_Safari.h"
#include "Classes/Phone/PhoneTypes.h"
#include "Classes/Sessions/Scripts/Room.h"

// Radoz finds Janet's diary, looks at the bottle or the glass on the table, and sends Zivuz a photo of it.
class CH35_Safari : public LC_Safari {
    // Ties a choice to its tap area, its animated node and its photo template. The drinks are
    // constexpr and reached by const reference, so Flag::set must stay callable on a const object.
    struct Drink {
        Flag chosen;
        const char *catcher, *node, *photo;

        // For the bottle this asks for the point "CAMERA@TABLE_WITH_DRINKS_BOTTLE@END".
        bool isPhotographed() const { return after("CAMERA@" + std::string(photo) + "@END"); }
    };
    static constexpr Drink bottle{{"BOTTLE_CHOSEN"}, "cr_bottle", "anim_clipper/anim_bottle", "TABLE_WITH_DRINKS_BOTTLE"},
        glass{{"GLASS_CHOSEN"}, "cr_glass", "anim_clipper/anim_glass", "TABLE_WITH_DRINKS_GLASS"};
    static constexpr const char* men[]{"CHAR_ADMIRAL", "CHAR_ZIVUZ"};
    static constexpr const char* curtain = "ZIVUZ_AND_ADMIRAL_GONE";

    void onLCLogicOpened() override {
        setCUStateFunc("cu_drinks", [this] {
            updateCUDrinksCatchersState();
            updateCUDrinksState();
        });
        for (const char* man : men)
            if (between("CS_GARDEN_1@END", "DLG_CH35_D10@END") && !isHere(man)) placeHere(man);
        if (after("HO_SAFARI@TPL_3@COMPLETE")) closeErrand("HO_SAFARI", "cr_ho_safari");
        // The curtain also removes them; this covers an opening where the dialog has ended but the
        // curtain did not get that far.
        if (after("DLG_CH35_D10@END")) removeMen();
        reportMessagesRead();
        updateSceneStaticState();
        continueStory();
    }

    void removeMen() {
        for (const char* man : men) removeCharFromCurrentScene(man);
    }

    static void reportMessagesRead() {
        if (after("ZIVUZ@BLOCK_ID17@END")) reportOnce("GAME_AFTER_SAFARI");
    }

    void updateSceneStaticState() {
        setShown("cu_glass_1", !glass.chosen);
        setShown("cu_glass_2", glass.chosen);
    }

    void updateSceneDynamicState() override {
        if (between("CS_GARDEN_1@END", "DLG_CH35_D10@END")) return runStoryDialog("DLG_CH35_D10");
        if (between("DLG_CH35_D10@END", "BB_35_02@END")) return showStoryBBT("BB_35_02");
        // BB_35_03 leads on to BB_35_04 in onBlackBarFinish and only the second closes this
        // window, so a stop between the two starts the pair again.
        if (between("JANETS_DIARY@TAKEN", "BB_35_04@END")) return showIdleBBT("BB_35_03");
        if ((bottle.isPhotographed() || glass.isPhotographed()) && before("BB_35_06@END")) return announceMessage("BB_35_06");
        if (between("BB_35_06@END", "ZIVUZ@BLOCK_ID17@END")) return runAbonentPlayableBlock("ZIVUZ", "BLOCK_ID17");
    }

    void onIBItemAdded(Name item) override {
        LC_Safari::onIBItemAdded(item);
        if (item == "JANETS_DIARY") continueStory();
    }

    // --- The drinks, and the photo

    void updateCUDrinksCatchersState() {
        for (const char* catcher : {bottle.catcher, glass.catcher, "cr_dish"}) setEnabled(cu(catcher), !bottle.chosen && !glass.chosen);
    }

    // Runs once per stage. With the bottle chosen and BB_35_05 unseen, the bottle loops idle_2,
    // the glass idle_1, and the text is shown; when it ends, onBlackBarFinish calls this again and
    // the camera starts with the bottle's template.
    void updateCUDrinksState() {
        for (const Drink* drink : {&bottle, &glass}) {
            loop(cu(drink->node), drink->chosen ? "idle_2" : "idle_1");
            if (!drink->chosen) continue;
            if (before("BB_35_05@END")) showStoryBBT("BB_35_05");
            else if (!drink->isPhotographed()) runCameraWithTemplate(drink->photo);
        }
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        const Drink& drink = catcher == bottle.catcher ? bottle : glass;
        // Whatever is not the bottle was taken for the glass above, so a tap on "cr_dish" is
        // dropped here.
        if (catcher != drink.catcher) return;
        // Set before the animation, so that the catchers shut at once and the other drink cannot
        // be chosen while action_1 plays.
        drink.chosen.set();
        updateCUDrinksCatchersState();
        updateSceneStaticState();
        play(cu(drink.node), "action_1").then([this] {
            updateCUDrinksState();
            continueStory();
        });
    }

    void onPhoneFinishOpen(ePhoneGuiScreenType screen, const BValue&) override {
        if (screen == PGST_CAMERA) closeCU();
    }

    void onCameraTemplateFinish(Name) override {
        disable("cr_cu_drinks");
        continueStory();
    }

    void onPhoneFinishClose() override {
        LC_Safari::onPhoneFinishClose();
        reportMessagesRead();
    }

    // --- The dialog, the curtain and texts

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH35_D10") runCurtain(curtain);
    }

    void onSceneCurtainFadeInFinish(Name id) override {
        // The men go once the fade-in is done; the story waits for the fade-out.
        if (id == curtain) removeMen();
    }

    void onSceneCurtainFadeOutFinish(Name id) override {
        if (id == curtain) continueStory();
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_35_02") openErrand("HO_SAFARI", "cr_ho_safari");
        if (text == "BB_35_03") showStoryBBT("BB_35_04");
        if (text == "BB_35_04") enable("cr_cu_drinks");
        if (text == "BB_35_05") updateCUDrinksState();
        if (text != "BB_35_06") return;
        unlockMainGui();
        continueStory();
    }
};

const SceneLogic<CH35_Safari> ch35Safari{"SAFARI", {"CH35"}};
