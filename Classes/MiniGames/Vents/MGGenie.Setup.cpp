#include "Classes/MiniGames/Vents/MGGenie.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleGraphs.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/render/DrawNode.h"
#include "engine/text/Label.h"

using std::to_string;
using Ids = VentNetwork::Ids;

namespace {

// The others of the last group that holds it.
Ids similarTo(int id, Setting groups) {
    Ids similar;
    for (Ids group : groups.valueOr(std::vector<Ids>()))
        if (std::erase(group, id) > 0) similar = group;
    return similar;
}

VentNetwork::sEdge edgeOf(const Ids& ends) { return ends.size() < 2 ? VentNetwork::sEdge() : VentNetwork::sEdge{ends[0], ends[1]}; }

} // namespace

void MGGenie::onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) {
    MGSessionLogic::onBGDFactoryNodeSkipped(info);
    constexpr std::string_view wind = "windr_";
    if (info.name == "dc_actions") dcActionsInfo_ = &info;
    else if (info.name.starts_with(wind)) windInfos_[info.name.substr(wind.size())] = &info;
}

void MGGenie::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    loadSettings();
    initMonkey();
    initGraph();
    initFans();
    initThrottles();
    enable("cr_exit_bbt");
    for (const Setting cut : param("cuts").entries())
        if (cut.ids().size() >= 2) network_.cuts.push_back(edgeOf(cut.ids()));
    if (!monkeyNode_ || !network_.graph.contains(exit_)) engine::logError("[MGGenie] %s lacks the monkey, or her way out", sceneID.c_str());

    loadMGState();
    updateMonkey();
    updateWindNodes();
    if (!debugInfo_) return;
    debugDraw();
    printDebugInfo();
    show("debug");
}

void MGGenie::loadSettings() {
    param("exit").into(exit_);
    param("tick").into(tick_);
    param("max_wind_size").into(maxWindSize_);
    param("debug_info").into(debugInfo_);

    const double ratio = sessions::screenSize().width / sessions::screenSize().height;
    double best = 127;
    for (const auto& [key, info] : windInfos_) {
        const double height = engine::toDouble(key.substr(key.find('_') + 1));
        const double difference = height > 0 ? std::abs(ratio - engine::toDouble(key) / height) : best;
        if (difference >= best) continue;
        best = difference;
        windRatioKey_ = key;
    }
}

void MGGenie::initMonkey() {
    act("exit", "run");
    monkeyNode_ = nodeOf("monkey");
    if (!monkeyNode_) return;
    act(monkeyNode_, "action");
    maxWindLength_ = maxWindSize_ * monkeyNode_->getContentSize().width;
    watched_.emplace_back(monkeyNode_)->addNodeListener(this);
    loadSavedMonkeyData();
}

void MGGenie::initGraph() {
    NModuleGraphs* graphs = BGDHelper::getModuleGraphs(nodeOf("background"), false);
    if (const sGraphInfo* graph = graphs ? graphs->getGraphInfo("GRAPH") : nullptr)
        for (const auto& [id, point] : graph->nodes) network_.graph[id] = {point.links, point.pos};
}

void MGGenie::initFans() {
    for (int id = 0; Node* node = nodeOf("vent_" + to_string(id)); ++id) {
        network_.fans.push_back({param(node->getName()).ids(), similarTo(id, param("similar_vent"))});
        initWindNode(vents_.emplace_back(Vent{node}));
        updateFanState(id, FAN_OFF);
        enable("cr_" + node->getName());
    }
    network_.findOppositeFans();
}

void MGGenie::initWindNode(Vent& vent) {
    const engine::RefPtr<Node> placeholder = vent.ventNode->getChildByName("wind");
    if (!placeholder) return;
    placeholder->removeFromParent();
    const auto wind = windInfos_.contains(windRatioKey_) ? SceneHelper::createNodeWithInfo(*windInfos_[windRatioKey_], vent.ventNode) : nullptr;
    if (!wind || !wind->getChildByName("wind_3") || !wind->getChildByName("wind_1")) return;
    wind->setPosition(placeholder->getPosition());
    wind->setRotation(placeholder->getRotation());
    vent.windNode = wind.get();
    vent.windBody = wind->getChildByName("wind_3");
    vent.windTip = wind->getChildByName("wind_1");
    watched_.emplace_back(vent.windBody)->addNodeListener(this);
    act(vent.windNode, "idle");
}

void MGGenie::initThrottles() {
    // A copy: each door's hinge joins these children.
    for (const engine::RefPtr<Node>& door : Node::Children(getContainer()->getContainerNode()->getChildren())) {
        const std::string& name = door->getName();
        if (!name.starts_with("dc_")) continue;
        if (Node* hinge = door->getChildByName("dc_0_pos")) {
            SceneHelper::changeParentNodeWithPositionRecalc(hinge, door->getParent());
            hinge->setRotation(door->getRotation() - hinge->getRotation());
        }
        if (dcActionsInfo_) SceneHelper::setupNodeActionsFromInfoRecursively(door.get(), *dcActionsInfo_);
        const int id = engine::toInt(name.substr(3));
        network_.throttles.push_back({id, door->getCustomID() != "H", edgeOf(param(name)["h"].ids()), edgeOf(param(name)["v"].ids()),
                                      similarTo(id, param("similar_dc"))});
        enable("cr_" + name);
    }
}

// --- Saving

void MGGenie::loadMGState() {
    const BValue doors = loadValue("THROTTLES"), fans = loadValue("FANS");
    for (VentNetwork::sThrottle& door : network_.throttles) {
        const BValue& saved = doors.at(to_string(door.id));
        if (saved.checkType(BValue::NONE) || saved.getBool() == door.isVertical) continue;
        door.isVertical = saved.getBool();
        act(doorName(door.id), door.isVertical ? "set_v" : "set_h");
    }
    for (int id = 0; network_.isFan(id); ++id) {
        if (fans.at(to_string(id)).getInt() == FAN_OFF) continue;
        network_.fan(id).isOn = true;
        updateFanState(id, FAN_ON);
        act(vent(id).ventNode, "on");
    }
}

void MGGenie::loadSavedMonkeyData() {
    const BValue value = loadValue("MONKEY");
    const Setting saved(value);
    saved["curGraphNode"].into(network_.monkey.curGraphNode);
    saved["nextGraphNode"].into(network_.monkey.nextGraphNode);
    saved["fanID"].into(network_.monkey.fanID);
    saved["path"].into(path_);
    if (saved["monkeyPosX"].exists() && saved["monkeyPosY"].exists())
        monkeyNode_->setPosition(value.at("monkeyPosX").getFloat(), value.at("monkeyPosY").getFloat());
}

void MGGenie::saveMGState() const {
    BValue::Map doors, fans;
    for (const VentNetwork::sThrottle& door : network_.throttles) doors[to_string(door.id)] = door.isVertical;
    for (size_t id = 0; id < vents_.size(); ++id) fans[to_string(id)] = static_cast<int>(vents_[id].state);
    BValue::Map monkey{{"curGraphNode", network_.monkey.curGraphNode}, {"nextGraphNode", network_.monkey.nextGraphNode},
                       {"fanID", network_.monkey.fanID}, {"moving", isMoving_}, {"path", BValue::Vector(path_.begin(), path_.end())}};
    // Saved games have these, though she never walks back by herself.
    for (const char* flag : {"startedReturningByPrevPath", "finishedReturningByPrevPath", "startedReturningByMinPath", "finishedReturningByMinPath"})
        monkey[flag] = false;
    if (monkeyNode_) monkey.insert({{"monkeyPosX", monkeyNode_->getPositionX()}, {"monkeyPosY", monkeyNode_->getPositionY()}});
    saveValue("THROTTLES", doors);
    saveValue("FANS", fans);
    saveValue("MONKEY", monkey);
}

// --- For whoever builds a level

void MGGenie::debugDraw() {
    Node* background = nodeOf("background");
    if (!background) return;
    const auto drawing = engine::DrawNode::create(2);
    background->getParent()->addChild(drawing, 1000);
    for (const auto& [id, point] : network_.graph) {
        for (const int link : point.links)
            if (link > id) drawing->drawLine(point.position, network_.positionOf(link), {0, 0, 1});
        drawing->drawSolidCircle(point.position, 20, 10, 8, 1, 1, {0, 1, 0});
        const auto number = engine::Label::create(to_string(id), engine::SystemFont{"Arial", 25});
        if (!number) continue;
        number->setColor({255, 0, 0});
        number->setPosition(point.position);
        drawing->addChild(number);
    }
}

void MGGenie::printDebugInfo() const {
    if (!debugInfo_) return;
    setLabel("debug/cur_node", to_string(network_.monkey.curGraphNode));
    setLabel("debug/next_node", to_string(network_.monkey.nextGraphNode));
}
