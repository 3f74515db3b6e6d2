// The newspaper is among the records. Spread out on the table, it shows the page that the note was cut from.

#include "Classes/Locations/House/LC_Parlor.h"
#include "Classes/Sessions/Scripts/Room.h"

class CH22_Parlor : public LC_Parlor {
    enum class Newspaper { Absent, Closed, Open, PageTaken };
    static constexpr Saved<Newspaper> newspaper{"NEWSPAPER_STATE"};
    static constexpr const char* pages = "clipping/anim_newspaper";

    bool isJustPlaced_ = false; // its text follows its track, not the close-up's opening

    void onLCLogicOpened() override {
        if (after("PARLOR_HO@TPL_3@COMPLETE")) closeErrand("PARLOR_HO", "cr_vinyl_shelf_ho");
        else if (after("DLG_CH22_14@END")) openErrand("PARLOR_HO", "cr_vinyl_shelf_ho");
        updateSceneStaticState();
        continueStory();
    }

    void updateSceneStaticState() {
        setShown("newspaper", newspaper == Newspaper::Closed);
        setShown("newspaper_op", newspaper == Newspaper::Open);
    }

    void updateSceneDynamicState() override {
        if (between("NEWSPAPER@TAKEN", "BB_22_22@END")) return showStoryBBT("BB_22_22");
        if (between("NEWSPAPER_NEW@TAKEN", "BB_22_11@END")) return showStoryBBT("BB_22_11");
        if (between("BB_22_11@END", "BB_22_35@END")) return showStoryBBT("BB_22_35");
    }

    void onIBItemAdded(Name item) override {
        LC_Parlor::onIBItemAdded(item);
        continueStory();
    }

    // --- The table

    void onInvItemConsumed(Name item) override {
        if (item != "NEWSPAPER") return;
        isJustPlaced_ = true;
        openCloseupFrom("cu_newspaper_on_table");
        putNewspaper();
    }

    void onCloseupInvItemConsumed(Name, Name item) override {
        if (item == "NEWSPAPER") putNewspaper();
    }

    void onCloseupBeforeOpened(Name) override { updateCUNewspaperState(); }

    void onCloseupOpened(Name) override {
        if (std::exchange(isJustPlaced_, false)) return;
        if (newspaper == Newspaper::Closed && before("BB_22_09@END")) showStoryBBT("BB_22_09");
        if (newspaper == Newspaper::Open && before("BB_22_10@END")) showStoryBBT("BB_22_10");
    }

    void updateCUNewspaperState() {
        loop(cu(pages), {{newspaper == Newspaper::Absent, "idle_1"}, {newspaper == Newspaper::Closed, "idle_2"}, {newspaper == Newspaper::Open, "idle_3"}});
        if (newspaper == Newspaper::Closed) setSwipeable(cu("cr_cover"), true);
        if (newspaper == Newspaper::Open) setSwipeable(cu("cr_take_newspaper"), true);
    }

    void onCloseupCatcherClickUp(Name, Name catcher) override {
        if (catcher == "cr_cover") openNewspaper();
        if (catcher == "cr_take_newspaper") takeNewspaper();
    }

    void putNewspaper() {
        newspaper.set(Newspaper::Closed);
        updateCUNewspaperState();
        updateSceneStaticState();
        disable(cu("cr_newspaper_consumer"), cu("cr_all_bbt"), "cr_newspaper_consumer");
        play(cu(pages), "action_1").locked().then([this] { showStoryBBT("BB_22_09"); });
    }

    void openNewspaper() {
        newspaper.set(Newspaper::Open);
        disable(cu("cr_cover"));
        play(cu(pages), "action_2").locked().then([this] {
            updateCUNewspaperState();
            updateSceneStaticState();
            showStoryBBT("BB_22_10");
        });
    }

    void takeNewspaper() {
        newspaper.set(Newspaper::PageTaken);
        disable(cu("cr_take_newspaper"), "cr_cu_newspaper_on_table");
        updateSceneStaticState();
        receive("NEWSPAPER_NEW");
        play(cu(pages), "action_3").locked().then([this] { closeCU(); });
    }

    void onBlackBarFinish(Name text) override {
        if (text == "BB_22_22") enable("cr_cu_newspaper_on_table", "cr_newspaper_consumer");
        if (text == "BB_22_11") continueStory();
    }
};

const SceneLogic<CH22_Parlor> ch22Parlor{"PARLOR", {"CH22"}};
