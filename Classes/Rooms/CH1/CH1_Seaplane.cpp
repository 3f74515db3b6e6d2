// The flight to the island. The plane is shaken, Diruzo feels sick, and what helps her is in the player's luggage.

#include "Classes/Data/DataManager.h"
#include "Classes/Director/GameDirector.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Locations/Island/LC_Seaplane.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Server/ServerCommunicator.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "Classes/Tutorials/TutorialsSystem.h"
#include "engine/ui/Layout.h"

class CH1_Seaplane : public LC_Seaplane {
    static constexpr Flag luggageSearched{"HO_FINISH"}, stormSet{"CS_STORMHITS_SET_FOR_TRANSITION"}, remedyInBar{"INVENTORY_BAR_TUTORIAL_STARTED"};
    static constexpr Deed hidingHand{"HAND_START_HIDE", "HAND_FINISH_HIDE"}, turbulence{"TURBULENCE_START", "TURBULENCE_END"},
        openingLuggage{"BOX_START_OPEN", "BOX_FINISH_OPEN", "CH01_SEAPLANE", {"OPEN_LUGGAGE"}};
    static constexpr const char* cabinProps[]{"anim_door", "anim_item", "anim_pilot", "anim_shutter_left", "anim_shutter_right"};

    static bool isRemedy(Name item) { return item == "CHEWING_GUM" || item == "WATER_BOTTLE"; }
    bool isRemedyGiven() const { return isItemUsed("CHEWING_GUM") || isItemUsed("WATER_BOTTLE"); }

    bool luggageFalls_ = false;

    void onLCLogicOpened() override {
        for (const char* name : {"cr_ho_seaplane_swiper", "cr_hide_hand"}) {
            enableGestures(name);
            if (Node* catcher = nodeOf(name)) catcher->setLocalZ(100'000'000);
        }
        if ((after("RADOZ_BAGGAGE_HO@TPL_1@COMPLETE") || after("RADOZ_BAGGAGE_HO@TPL_2@COMPLETE")) && once(luggageSearched))
            closeErrand("RADOZ_BAGGAGE_HO", "cr_ho_seaplane");
        if (once(stormSet)) addTransitionCS("TERRACE", "CH1", "CS_STORMHITS", OnTheWay::Mandatory);
        repair(hidingHand, openingLuggage, turbulence);
        updateCharIdleStates();
        updateSceneStaticState();
        setupConsumerItem();
        continueStory();
        if (after("BB_1_45@END") && !luggageSearched) runTutorial("SEAPLANE");
        else if ((holds("CHEWING_GUM") || holds("WATER_BOTTLE")) && remedyInBar) runTutorial("INVENTORY_ITEM_USE");
    }

    void updateSceneStaticState() {
        if (turbulence.finished || before("DLG_CH1_D1@END")) {
            loop("anim_box", {{!turbulence.finished, "idle1"}, {!openingLuggage.finished, "idle2"}, {true, "idle3"}});
            for (const char* prop : cabinProps) loop(prop, "idle");
        }
        setShown("hp_patch", before("HO_SEAPLANE_BAG_OPENED"));
        setShown("hand_with_invitation", !hidingHand.finished);
    }

    // Diruzo takes only what she has asked for.
    void setupConsumerItem() {
        const std::string remedy = firstOf({{after("CHEWING_GUM@TAKEN"), "CHEWING_GUM"}, {after("WATER_BOTTLE@TAKEN"), "WATER_BOTTLE"}});
        if (Node* target = nodeOf("cr_consumer"); target && !remedy.empty() && !isRemedyGiven()) target->setCustomID(remedy);
    }

    void updateSceneDynamicState() override {
        if (before("CS_SEAPLANE_INTRO@END")) return beginIntro();
        if (hidingHand.finished && before("DLG_CH1_D1@END")) return runStoryDialog("DLG_CH1_D1");
        if (turbulence.finished && before("DLG_CH1_D12@END")) return runStoryDialog("DLG_CH1_D12");
        if ((after("CHEWING_GUM@USED") || after("WATER_BOTTLE@USED")) && before("DLG_CH1_D2@END")) return runStoryDialog("DLG_CH1_D2");
        if (between("DLG_CH1_D2@END", "CS_STORMHITS@END")) return teleportToScene("TERRACE", "CH1");
    }

    // --- The advice to wear earphones, before the first comic

    void beginIntro() {
        if (nodeOf("headphones")) return;
        ServerCommunicator* server = GameDirector::getInstance().getServerCommunicator();
        if (!server || !server->isNeedToShowCSBeforeComics() || !showHeadphonesWindow()) runCSPlayer("CS_SEAPLANE_INTRO", false);
    }

    bool showHeadphonesWindow() {
        DataManager::getInstance().loadSingleWindowInfo("data/windows/wnd_use_earphones.json");
        const auto window = ViewsLoader::getInstance().createView("WND_USE_EARPHONES", GuiManager::getUISkinAdaptive());
        GameSession* session = getSession();
        if (!window || !window->getChildByName("background") || !session) return false;
        window->setAnchorPoint(sessions::middle);
        window->setPosition(sessions::middleOf(session->getContentSize()));
        window->setVisible(true);
        window->setCascadeOpacity(true);
        session->addChild(window, INT_MAX, "headphones");

        const auto black = engine::Layout::create();
        black->setContentSize(session->getContentSize());
        black->setBackground(engine::Layout::Background::Solid);
        session->addChild(black, INT_MAX - 1, "blackscreen");

        if (MainSessionGui* gui = GuiManager::getInstance().getMainSessionGui()) {
            gui->switchGuiViewToCustomState({});
            gui->getViewStateSwitcher().lockStateSwitch();
        }
        act("headphones/background", "action").then([this] { removeHeadphonesWindow(); });
        return true;
    }

    void removeHeadphonesWindow() {
        removeNode("headphones");
        if (MainSessionGui* gui = GuiManager::getInstance().getMainSessionGui()) {
            gui->getViewStateSwitcher().unlockStateSwitch();
            gui->switchGuiViewFromCustomState();
        }
        runCSPlayer("CS_SEAPLANE_INTRO", false);
        removeNode("blackscreen", engine::fadeOut(0.2));
    }

    // --- Diruzo

    void updateCharIdleStates() {
        const std::string unwanted = firstOf({{after("GUM@CHOICE"), "bottle"}, {after("WATER@CHOICE"), "gum"}});
        if (!unwanted.empty())
            for (const char* number : {"1", "2"}) setSlotShown("CHAR_DIRUZO", unwanted + number, false);
        loop("CHAR_DIRUZO", {{isRemedyGiven(), "idle_4"}, {after("DLG_CH1_D12@END"), "idle_3"}});
    }

    void onQVCharSATouched(Name character, Name) override {
        if (character == "CHAR_DIRUZO" && after("BB_1_45@END"))
            chat({{after("WATER@CHOICE"), "DLG_CH1_IDLE_DIRUZO_01"}, {after("GUM@CHOICE"), "DLG_CH1_IDLE_DIRUZO_02"}});
    }

    // --- Taps

    void onCatcherClickUp(Name catcher) override {
        if (catcher == "cr_pilot") showIdleBBT("BB_1_27");
        if (catcher == "cr_window") showIdleBBT("BB_1_28");
        if (catcher == "cr_ho_seaplane_swiper") onHOBoxTapped();
        if (catcher != "cr_hide_hand") return;
        playSound("INVITATION_DOWN");
        hideHand();
    }

    void onCatcherGestureCompleted(Name catcher, Name gesture) override {
        if (catcher == "cr_ho_seaplane_swiper" && gesture == "GE_SWIPE") onHOBoxTapped();
        if (catcher == "cr_hide_hand") hideHand();
    }

    void onSceneTeleportDisabledClick(QVSceneTeleport* teleport) override {
        if (teleport && teleport->checkTeleportSceneID("RADOZ_BAGGAGE_HO")) onHOBoxTapped();
    }

    void hideHand() {
        disable("cr_hide_hand");
        begin(hidingHand);
        act("hand_with_invitation", "hide").then([this] {
            finish(hidingHand);
            continueStory();
        });
    }

    void onHOBoxTapped() {
        if (!inventory().payForLocationInteraction()) return;
        playSound("LUGGAGE_OPEN");
        begin(openingLuggage);
        play("anim_box", "tap").thenLoop("idle3").then([] { finish(openingLuggage); });
        disable("cr_ho_seaplane_swiper");
        openErrand("RADOZ_BAGGAGE_HO", "cr_ho_seaplane");
        if (after("GUM@CHOICE") || after("WATER@CHOICE")) profile().setSceneMode("RADOZ_BAGGAGE_HO", after("GUM@CHOICE") ? "TPL_1" : "TPL_2");
    }

    void onHintButtonPressed() override {
        const std::string tutorial = "SCENE_HINT_PRIMARY";
        if (isTutorialCompleted(tutorial)) return;
        for (const eMetricType event : {eMetricType::TUTORIAL_STEP, eMetricType::TUTORIAL_END})
            MetricEventsManager::getInstance().reportEvent(event, {{"tutorial_id", tutorial}, {"step", 0}});
        TutorialsSystem::getInstance().terminateTutorial(tutorial);
    }

    // --- Items

    void onInventorySystemAddItem(Name item) override {
        if (!isRemedy(item)) return;
        enable("cr_consumer");
        updateSceneStaticState();
        setupConsumerItem();
    }

    void onIBItemAdded(Name item) override {
        LC_Seaplane::onIBItemAdded(item);
        if (!isRemedy(item)) return;
        remedyInBar.set();
        runTutorial("INVENTORY_ITEM_USE");
    }

    void onInvItemConsumed(Name item) override {
        if (!isRemedy(item)) return;
        disable("cr_consumer");
        updateSceneStaticState();
        act("CHAR_DIRUZO", "take_item").then([this] { continueStory(); });
        if (after("WATER@CHOICE")) playSound("DIRUZO_TAKES_WATER");
        else if (after("GUM@CHOICE")) playSound("CHEWING_GUM_TAKE");
    }

    // --- Dialogs, texts and comics

    void onCSFinishShowLastPage(Name cutscene) override {
        LC_Seaplane::onCSFinishShowLastPage(cutscene);
        if (cutscene != "CS_SEAPLANE_INTRO") return;
        placeHere("CHAR_DIRUZO");
        enable("cr_hide_hand");
    }

    void onDialogChoiceSelected(Name dialog, Name) override {
        if (dialog == "DLG_CH1_D12") updateCharIdleStates();
    }

    void onDialogStartCompleting(Name dialog) override {
        if (dialog != "DLG_CH1_D12") return;
        report("HINT_BTN_UNLOCK");
        report("QUESTS_BTN_UNLOCK");
    }

    void onDialogCompleted(Name dialog) override {
        if (dialog == "DLG_CH1_D1") turbulenceStart();
        if (dialog == "DLG_CH1_D2") continueStory();
        if (dialog != "DLG_CH1_D12") return;
        act("CHAR_DIRUZO", "ask_item");
        playSound("DIRUZO_HAND_OUT");
    }

    // The story goes on when the cabin is still and the luggage has landed, whichever is later.
    void turbulenceStart() {
        placeHere("CHAR_DIRUZO", "State2");
        act("CHAR_DIRUZO", "turbulence");
        begin(turbulence);
        playSound("TURBULENCE");
        for (const char* prop : cabinProps) play(prop, "action");

        lockTouches();
        luggageFalls_ = true;
        runAfter(0.5f, [this] {
            play("anim_box", "action").thenLoop("idle2").then([this] {
                luggageFalls_ = false;
                unlockTouches();
                continueStory();
            });
        });
        act(getContainer()->getContainerNode(), "turbulence").then([this] {
            finish(turbulence);
            play("anim_pilot", "off").thenLoop("idle");
            if (!luggageFalls_) continueStory();
        });
    }

    void onBlackBarFinish(Name text) override {
        if (text != "BB_1_45") return;
        enable("cr_ho_seaplane_swiper", "cr_window", "cr_pilot");
        setupConsumerItem();
    }

    void onStoryPointReached(Name point) override {
        if (point == "BB_1_45@END") runTutorial("SEAPLANE");
        if (point == "WATER_BOTTLE@USED" || point == "CHEWING_GUM@USED") continueStory();
    }
};

const SceneLogic<CH1_Seaplane> ch1Seaplane{"SEAPLANE", {"CH1"}};
