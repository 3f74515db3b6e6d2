// Doors, drawers and hangers go both ways, so only what is on the list counts: else two objects would have them moved to and fro for ever.

#include "Classes/HiddenObjects/Rooms/Gothic/HOGothicRoom.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/HiddenObjects/Modes/HOSessionModeBase.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "engine/scene/Node.h"

HORoom::HintRule HOGothicRoom::stepTo(const Need& need) const {
    return {true, {need.open ? need.lid->opener : need.lid->closer}, (need.open ? "OPEN_" : "CLOSE_") + need.lid->hint};
}

void HOGothicRoom::addSteps(HintRules& rules, bool wanted, const Needs& needs) const {
    for (const Need& need : needs) {
        if (!wanted || isMet({need})) continue;
        if (need.lid == &leftSide) rules.push_back(stepTo({&leftCentre, false}));
        if (need.lid == &rightSide) rules.push_back(stepTo({&rightCentre, false}));
        rules.push_back(stepTo(need));
    }
}

HORoom::HintRules HOGothicRoom::sceneHints() {
    HintRules rules;
    for (const Place& place : compartments) addSteps(rules, isAnyListed(place.objects), place.needs);

    if (isAnyListed({"gift_box"})) {
        addSteps(rules, !giftBox.saved, inLeftSide);
        addSteps(rules, true, {{&leftSide, true}, {&rightCentre, true}});
        rules.push_back({true, {"cr_giftbox_dragger", "cr_giftbox_bbt"}, "MOVE_GIFTBOX"});
    }
    addSteps(rules, isAnyListed({"black_rose_4"}), rightOpen);
    rules.push_back({isAnyListed({"black_rose_4"}), {"cr_mirror_op"}, "ROTATE_MIRROR"});
    addSteps(rules, isAnyListed({"crescent"}), leftOpen);
    rules.push_back({isAnyListed({"crescent"}), {"cr_green_bag"}, "OPEN_GREEN_BAG"});

    const auto addWayInto = [&](Name closeup, const Needs& needs, const HintRule& lastStep) {
        if (!getSessionMode()->isThereRecordedNonTakenItemsInContainer(closeup)) return;
        rules.push_back({true, {catcherOf(closeup) + "_manual"}});
        addSteps(rules, true, needs);
        rules.push_back(lastStep);
    };
    addWayInto("cu_dollhouse", inLeftSide, {true, {"cr_doll_house"}, "OPEN_DOLLHOUSE"});
    addWayInto("cu_hangers", leftOpen, {});
    addWayInto("cu_wristwatch", inLeftSide, {});
    addWayInto("cu_shoes", rightOpen, {});
    addWayInto("cu_jewelry_shelf", inRightSide, {});
    return rules;
}

void HOGothicRoom::generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(Hints& hints) {
    HORoom::generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(hints);
    const std::string catcher = hints.empty() ? "" : hints.front().node->getName();
    if (!catcher.starts_with("cr_cu_") || catcher == "cr_cu_dollhouse_manual") return;
    const std::string &scene = getSessionSceneID(), closeup = dataHelper::upperCase(catcher.substr(0, catcher.find("_manual")).substr(3));
    MetricEventsManager::getInstance().reportEvent(eMetricType::HO_OPEN_CU_HINT,
                                                   {{"scene_id", scene + "@" + getSessionSceneModeID()}, {"cu_name", scene + "|" + closeup}});
}

HORoom::HintRules HOGothicRoom::closeupHints(Name closeup) {
    if (closeup == "cu_hangers") return hangerHints();
    if (closeup == "cu_dollhouse") return dollHouseHints();
    if (closeup != "cu_jewelry_shelf") return {};

    HintRules rules{{isAnyListed({"cat"}), {"cr_medallion"}, "OPEN_MEDALLION"}};
    for (const Place& place : drawerPlaces) addSteps(rules, isAnyListed(place.objects), place.needs);
    return rules;
}

HORoom::HintRules HOGothicRoom::hangerHints() const {
    const std::pair<Strings, Hangers> places[]{{{"diruzo_top"}, Hangers::BothShifted},
                                               {{"fairy"}, Hangers::Home},
                                               {{"corset", "raven"}, Hangers::OneShifted},
                                               {{"black_rose_1", "rapier"}, Hangers::BothShifted}};
    HintRules rules{{isAnyListed({"diruzo_top"}), {"cr_jacket"}, "UNZIP_JACKET"}};
    for (const auto& [objects, place] : places) {
        rules.push_back({isAnyListed(objects) && hangers.saved.get() < place, {"cr_hanger_right"}, "SHIFT_HANGERS_RIGHT"});
        rules.push_back({isAnyListed(objects) && hangers.saved.get() > place, {"cr_hanger_left"}, "SHIFT_HANGERS_LEFT"});
    }
    return rules;
}

HORoom::HintRules HOGothicRoom::dollHouseHints() const {
    HintRule dressing{isHOCanBeTaken("witch"), {}};
    const auto addStep = [&dressing](bool isDue, const char* catcher, const char* action) {
        if (!isDue) return;
        dressing.at.push_back(catcher);
        dressing.action += std::string(action) + " ";
    };
    addStep(!hat.saved, "cr_hat_dragger", "GIVE_WITCH_HAT");
    addStep(!broom.saved, "cr_broom_dragger", "GIVE_WITCH_BROOM");
    addStep(!dress.saved && closet.saved, "cr_jacket_dragger", "GIVE_WITCH_JACKET");
    addStep(!dress.saved && !closet.saved, "cr_wardrobe_op", "OPEN_WARDROBE");
    if (!dressing.at.empty()) dressing.at.push_back("cr_witch_bbt");

    return {{isHOCanBeTaken("cello"), {upperBlind.opener}, "OPEN_UPPER_JALOUISE"},
            {isHOCanBeTaken("bird_cage"), {lowerBlind.opener}, "OPEN_BOT_JALOUISE"},
            {isHOCanBeTaken("soap_bubbles"), {curtain.opener}, "OPEN_BATH_CURTAIN"},
            dressing};
}
