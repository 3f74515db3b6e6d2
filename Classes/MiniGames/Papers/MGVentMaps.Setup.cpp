#include "Classes/MiniGames/Papers/MGVentMaps.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"

using engine::Node;
using sessions::screenSize;

namespace {

// The node's own tracks win.
void addNodeActionsFromInfoRecursively(Node* node, const sBGDNodeInfo* info) {
    if (!node || !info) return;
    NModuleActionTracks& tracks = *BGDHelper::getModuleActionTracks(node, true);
    for (const auto& [name, track] : info->tracks)
        if (!tracks.isActionTrackExists(name)) tracks.addActionTrack(name, track);
    for (const auto& [name, child] : info->children.nodes) addNodeActionsFromInfoRecursively(node->getChildByName(name), &child);
}

void layOn(Node& page, const Node& place) {
    page.setPosition(place.getPosition());
    page.setRotation(place.getRotation());
}

} // namespace

void MGVentMaps::onBGDFactoryNodeSkipped(const sBGDNodeInfo& info) {
    MGSessionLogic::onBGDFactoryNodeSkipped(info);
    if (info.customId == "PAGE") pageTemplate_ = &info;
    else if (info.customId == "PANEL") panelTemplate_ = &info;
    else if (info.name == "sample") sampleTemplate_ = &info;
}

void MGVentMaps::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGParams();
    initPages();
    if (pages_.empty() || !zone_ || !rotationIcon_) return engine::logError("[MGVentMaps] %s lacks pages, table or icon", sceneID.c_str());
    loadMGState();
    if (once(laidOut)) setMGFirstOpenPageStartPosition();
    setCurrentScreenPagePosition();
    listenToAllFingers(*this);
    initTemplateActions();
    for (const sPagePanel& page : pages_) {
        page.panel->setVisible(!page.isPlaced);
        setEnabled(page.catcher, !page.isPlaced);
    }
}

void MGVentMaps::onLeaveCurrentScene(const std::string& nextSceneID) {
    MGSessionLogic::onLeaveCurrentScene(nextSceneID);
    if (isMGSetUp()) saveMGState();
}

void MGVentMaps::initMGParams() {
    setting("page_amount").into(data_.pageAmount);
    setting("namber_page_on_table").into(data_.pageOnTable);
    setting("page_on_table_zorder").into(data_.tableZOrder);
    setting("rotation_degree").into(data_.rotationDegree);
    setting("rotation_degree_deviation").into(data_.rotationDeviation);
    setting("fin_percent").into(data_.finPercent);
    setting("rot_ease_time").into(data_.rotEaseTime);
    setting("return_to_table_time").into(data_.returnToTableTime);
    setting("return_to_panel_time").into(data_.returnToPanelTime);
    setting("rotate_to_panel_time").into(data_.rotateToPanelTime);
    setting("position_correction_time").into(data_.positionCorrectionTime);
    setting("skip_move_duration").into(data_.skipMoveDuration);
    setting("connect_node_track_name").into(data_.connectTrack);

    rotationIcon_ = nodeOf("rotation_icon");
    hide(rotationIcon_);
    zone_ = nodeOf("game_zone_" + engine::lowerCase(GuiManager::getUISkinAdaptive()));
    const Node* button = sessions::hud() ? sessions::hud()->getEnergyBtnNode() : nullptr;
    if (zone_ && button && button->getParent()) energyPoint_ = convertPoint(button->getPosition(), *button->getParent(), *zone_->getParent());
}

void MGVentMaps::initPages() {
    for (int i = 1; i <= data_.pageAmount; ++i) {
        const std::string number = std::to_string(i);
        const sPagePanel page{nodeOf("page_" + number), nodeOf("panel_" + number), nodeOf("final_" + number), "cr_panel_" + number};
        if (page.page && page.panel && page.outline) pages_.push_back(page);
    }
    for (sPagePanel& page : pages_) touchOrder_.insert(touchOrder_.begin(), &page);

    const Setting connections = setting("fin_action_nodes");
    if (!connections.is<BValue::Map>()) return;
    for (const auto& [name, groups] : connections.value().getValueMap()) {
        connections_.push_back({name, {}});
        for (const Setting group : Setting(groups).entries()) connections_.back().groups.push_back(pagesNamed(group));
    }
}

MGVentMaps::Pages MGVentMaps::pagesNamed(Setting names) {
    Pages named;
    for (const std::string& name : names.valueOr(std::vector<std::string>()))
        for (sPagePanel& page : pages_)
            if (page.page->getName() == name) named.push_back(&page);
    return named;
}

void MGVentMaps::initTemplateActions() {
    for (const sPagePanel& page : pages_) {
        addNodeActionsFromInfoRecursively(page.page, pageTemplate_);
        addNodeActionsFromInfoRecursively(page.panel, panelTemplate_);
    }
    if (Node* connect = sampleTemplate_ ? nodeOf("connect") : nullptr)
        for (const auto& child : connect->getChildren()) SceneHelper::setupNodeActionsFromInfoRecursively(child.get(), *sampleTemplate_);
}

void MGVentMaps::setMGFirstOpenPageStartPosition() {
    const Node *start = nodeOf("start"), *first = nodeOf("page_" + std::to_string(data_.pageOnTable));
    for (sPagePanel& page : pages_) {
        page.isOnTable = page.page == first;
        if (page.isOnTable) updatePageOnTableButNotFinList(page, true);
        if (const Node* place = page.isOnTable ? start : page.panel) layOn(*page.page, *place);
    }
    saveMGState();
}

// The screen may be another one than last time, and a page may have been left on its way back to the panel.
void MGVentMaps::setCurrentScreenPagePosition() {
    for (const sPagePanel& page : pages_) {
        if (page.isOnTable) page.page->setPosition(pulledIntoZone(page.page->getPosition()));
        else if (!page.isPlaced) layOn(*page.page, *page.panel);
    }
}

// --- Saving

void MGVentMaps::loadMGState() {
    const BValue hierarchy = loadValue("HIERARCHY"), onTable = loadValue("PAGE_ON_TABLE"), states = loadValue("PAGES");
    if (const Pages order = pagesNamed(Setting(hierarchy)); !order.empty()) touchOrder_ = order;
    for (sPagePanel* page : pagesNamed(Setting(onTable))) updatePageOnTableButNotFinList(*page, true);
    for (sPagePanel& page : pages_) {
        const Setting state = Setting(states)[page.page->getName()];
        if (int z = 0; state["zorder"].into(z)) page.page->setLocalZ(z);
        if (float rotation = 0; state["rotation"].numberInto(rotation)) page.page->setRotation(rotation);
        if (float x = 0; state["position"]["x"].numberInto(x)) page.page->setPositionX(x * screenSize().height);
        if (float y = 0; state["position"]["y"].numberInto(y)) page.page->setPositionY(y * screenSize().height);
        state["page_is_fin"].into(page.isPlaced);
        state["page_on_table_but_not_fin"].into(page.isOnTable);
        state["page_is_turned"].into(page.isTurned);
    }
}

void MGVentMaps::saveMGState() const {
    BValue::Map states;
    for (const sPagePanel& page : pages_) {
        const Vec2 share = page.page->getPosition() / screenSize().height;
        states[page.page->getName()] = BValue::Map{{"position", BValue::Map{{"x", share.x}, {"y", share.y}}}, {"rotation", page.page->getRotation()},
                                                   {"zorder", page.page->getLocalZ()}, {"page_is_fin", page.isPlaced},
                                                   {"page_on_table_but_not_fin", page.isOnTable},
                                                   {"page_is_turned", page.isOnTable && page.isTurned}};
    }
    const auto namesOf = [](const Pages& order) {
        BValue::Vector names;
        for (const sPagePanel* page : order) names.emplace_back(page->page->getName());
        return names;
    };
    saveValue("PAGES", states);
    saveValue("HIERARCHY", namesOf(touchOrder_));
    saveValue("PAGE_ON_TABLE", namesOf(tableOrder_));
}
