// The player's own suitcase, and the first search of all. Six things in it open, each once, by a tap or a swipe.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Tutorials/TutorialsSystem.h"

class HORadozBaggage : public HORoom {
    // In the aquarium room the suitcase has been used; what is opened there shows in the room too.
    static constexpr Flag rearranged{"STATES_REINITED"}, passportOut{"POCKET_ANIM_FINISHED"};

    const Lid::Tracks tracks{.shutOnce = true, .openOnce = true};
    const Lid net{.saved = {"NET_OPENED"}, .skeletons = {"anim_net_zip"}, .tracks = tracks, .opener = "cr_net", .price = Price::Interaction,
                  .openSound = "BIG_ZIPPER", .holds = {"hair_dryer", "flip_flops"}, .atOnce = true, .interaction = "UNZIPINNERAREA"};
    const Lid makeupCase{.saved = {"RADOZ_SUITCASE_HO_CASE_OPENED"}, .skeletons = {"anim_case_a", "anim_case_b"}, .tracks = tracks,
                         .opener = "cr_case_closed", .price = Price::Interaction, .openSound = "MAKEUP_OPEN", .liesOver = "cu_case", .hint = "OPEN_MAKEUP_CASE",
                         .interaction = "OPENMAKEUPBOX", .onMove = [this](bool) { tellRoom(makeupCase); }, .show = [this] { cover(makeupCase); }};
    const Lid purse{.saved = {"PURSE_OPENED"}, .skeletons = {"anim_purse"}, .tracks = tracks, .opener = "cr_purse_closed", .price = Price::Interaction,
                    .openSound = "ZIPPER_WALLET", .liesOver = "cu_purse", .hint = "OPEN_PURSE", .interaction = "OPENPURSE",
                    .show = [this] { cover(purse); }};
    const Lid pocket{.saved = {"POCKET_OPENED"}, .skeletons = {"anim_pocket"}, .tracks = tracks, .opener = "cr_pocket_closed", .price = Price::Interaction,
                     .openSound = "ZIPPER_LINE", .liesOver = "cu_pocket", .hint = "OPEN_POCKET_IN_BAGGAGE", .interaction = "OPENPOCKET"};
    const Lid bag{.saved = {"RADOZ_SUITCASE_HO_BAG_OPENED"}, .skeletons = {"anim_bag_a", "anim_bag_b"}, .tracks = tracks,
                  .opener = "cr_bag", .price = Price::Interaction, .openSound = "HANDBAG_OPEN", .holds = {"file", "headphones", "family_photo"}, .interaction = "OPENBAG",
                  .onMove = [this](bool) { onBagOpens(); }, .show = [this] { update(sidePocket); }};
    const Lid sidePocket{.saved = {"BAG_POCKET_OPENED"}, .skeletons = {"anim_passport"}, .tracks = tracks, .opener = "cr_bag_pocket",
                         .price = Price::Interaction, .holds = {"passport"}, .interaction = "OPENPOCKET", .works = [this] { return isOpen(bag) && isHOCanBeTaken("passport"); },
                         .show = [this] { showSidePocket(); }};

    bool teachesSearching() const { return templateNumber() == 1 || templateNumber() == 2; }
    bool teachesHints() const { return templateNumber() == 3 || templateNumber() == 4; }

    // The tutorial must be there to hear the list being filled.
    void onSessionLogicOpened(Name sceneID, const BValue::Map& params, GameSession* session) override {
        if (teachesSearching()) runTutorial("HO_SEAPLANE");
        if (teachesHints()) {
            lockDialogHistoryButton();
            lockMainGui();
        }
        HORoom::onSessionLogicOpened(sceneID, params, session);
    }

    void onRoomOpened() override {
        if (getSessionSkinID() == "AQUA_ROOM" && once(rearranged)) {
            net.saved.set();
            pocket.saved.set(isHOCanBeTaken("tweezers"));
            for (const Lid* lid : {&purse, &bag, &makeupCase}) lid->saved.set(false);
        }
        reportOnce("CH1_SPLN_HO_OPENED");
        add(makeupCase, purse, pocket, bag, net, sidePocket);
        addSlots("passport", "anim_passport", {"shadow_passport"});
    }

    void onAnimateSceneAppearanceEnded() override {
        HORoom::onAnimateSceneAppearanceEnded();
        if (!teachesHints()) return;
        unlockMainGui();
        runTutorial("HO_HINT_SECONDARY");
    }

    // Else a second tap would get through to the close-up before the lid is open.
    void cover(const Lid& lid) {
        if (isMoving(&lid)) enable(lid.opener);
    }

    void showSidePocket() {
        passportOut.set(isOpen(sidePocket));
        setShown("bag_zipper_1", !passportOut);
        setShown("bag_zipper_2", passportOut);
        if (isHOCanBeTaken("passport")) setShown("passport", passportOut);
    }

    void tellRoom(const Lid& lid) {
        if (rearranged) Flag{lid.saved.name, false, "GLOBAL"}.set();
    }

    void onBagOpens() {
        if (teachesSearching()) report("HO_SEAPLANE_BAG_OPENED");
        tellRoom(bag);
    }

    void onSpineAnimTrackEvent(Name node, Name track, Name event) override {
        if (node == "anim_bag_a" && event == "open") setGatherable({"file", "headphones"}, true);
        if (node == "anim_passport" && event == "passport") setGatherable({"passport"}, true);
    }

    HintRules sceneHints() override {
        return {{isAnyLeft(net.holds), {"cr_net"}, "UNZIP_THE_BUGGAGE_NET"},
                {isAnyLeft(bag.holds) || isAnyLeft(sidePocket.holds), {"cr_bag"}, "OPEN_CARLAS_BAG"},
                {isAnyLeft(sidePocket.holds), {"cr_bag_pocket"}, "OPEN_POCKET_IN_CARLAS_BAG"}};
    }

    // Who finds the button alone needs no lesson on it.
    void onHintButtonPressed() override {
        const std::string lesson = "HO_HINT_PRIMARY";
        if (TutorialsSystem::getInstance().isTutorialCompleted(lesson)) return;
        for (const eMetricType type : {eMetricType::TUTORIAL_STEP, eMetricType::TUTORIAL_END})
            MetricEventsManager::getInstance().reportEvent(type, {{"tutorial_id", lesson}, {"step", 0}});
        TutorialsSystem::getInstance().terminateTutorial(lesson);
    }
};

const SceneLogic<HORadozBaggage> baggageSearch{"RADOZ_BAGGAGE_HO", {"TPL_1", "TPL_2", "TPL_3", "TPL_4", "TPL_5", "TPL_6"}};
