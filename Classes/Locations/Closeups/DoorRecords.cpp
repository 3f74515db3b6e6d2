#include "Classes/Locations/Closeups/DoorRecords.h"

#include "Classes/Data/DataManager.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/text/BStringManager.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

using engine::Node;

namespace {

void setPartShown(const Node& row, const char* part, bool shown) {
    if (Node* node = row.getChildByName(part)) node->setVisible(shown);
}

std::string getDMLocationName(const std::string& sceneID) {
    const sSceneInfo* location = DataManager::getInstance().getSceneInfo(sceneID);
    return location ? BGameManager::getInstance()->getStringManager()->getString(location->nameID) : "";
}

} // namespace

bool DoorRecords::build(const SessionLogic& room, Node* list, std::vector<std::string> samplePath) {
    list_ = dynamic_cast<engine::ScrollView*>(list);
    if (!list_) return false;
    if (list_->getInnerContainer()->getChildren().empty()) {
        loadRoomsInfos(room);
        buildRows(room, std::move(samplePath));
    }
    list_->jumpToTop();
    return true;
}

void DoorRecords::loadRoomsInfos(const SessionLogic& room) {
    rooms_.clear();
    const BValue& records = room.getSessionParam("characters_rooms");
    if (!records.checkType(BValue::VECTOR)) return;
    for (const BValue& record : records.getValueVector()) {
        if (!record.isStringMap() || record.getValueMap().empty()) continue;
        rooms_.push_back({.characterId = record.at("character").getString(),
                          .locationName = getDMLocationName(record.at("location").getString()),
                          .isInactive = !record.getValueMap().contains("is_inactive") || record.at("is_inactive").getBool()});
    }
}

void DoorRecords::buildRows(const SessionLogic& room, std::vector<std::string> samplePath) {
    const sSceneModeInfo* mode = room.getSceneModeInfo();
    if (!mode) return;
    samplePath.insert(samplePath.begin(), mode->viewID);
    const sBGDNodeInfo* sample = sessions::views().getNodeInfo(std::move(samplePath), "record_sample", mode->skinID);
    if (!sample) return;

    std::vector<Node*> rows;
    for (sRoomInfo& door : rooms_) {
        door.recordNode = dynamic_cast<engine::Widget*>(SceneHelper::createNodeWithInfo(*sample, list_).get());
        if (!door.recordNode) continue;
        Node& row = *rows.emplace_back(door.recordNode);
        row.setName(door.characterId);
        row.setVisible(true);
        if (auto* label = dynamic_cast<engine::Label*>(row.getChildByName("label_scene"))) label->setString(door.locationName);
        if (door.isInactive) setPartShown(row, "default_content", true);
    }
    if (rows.empty()) return;

    const float rowHeight = rows.front()->getBoundingBox().size.height;
    float top = rowHeight * static_cast<float>(rows.size());
    list_->setInnerContainerSize({list_->getContentSize().width, top});
    for (Node* row : rows) {
        row->setPositionY(top - rowHeight / 2);
        top -= rowHeight;
    }
    setPartShown(*rows.back(), "line", false);
}

std::vector<Node*> DoorRecords::activeRows() const {
    std::vector<Node*> rows;
    for (const sRoomInfo& door : rooms_)
        if (door.recordNode && !door.isInactive) rows.push_back(door.recordNode);
    return rows;
}

void DoorRecords::showStates(bool isOpened, const std::function<void(bool)>& onRowTapped) const {
    for (const sRoomInfo& door : rooms_)
        if (door.recordNode) door.recordNode->setClickCallback([onRowTapped, isInactive = door.isInactive](engine::Widget&) { onRowTapped(isInactive); });
    for (const Node* row : activeRows()) {
        for (const char* part : {"door_opened", "door_closed", "slider_closed"}) setPartShown(*row, part, true);
        setPartShown(*row, "label_status_opened", isOpened);
        setPartShown(*row, "label_status_closed", !isOpened);
    }
}

void DoorRecords::scrollTo(const std::string& characterId) const {
    if (!list_ || rooms_.empty()) return;
    const auto found = std::ranges::find(rooms_, characterId, &sRoomInfo::characterId);
    const float rowsAbove = found == rooms_.end() ? 0 : static_cast<float>(found - rooms_.begin());
    list_->scrollToPercentVertical((rowsAbove + 0.2f) * 100 / static_cast<float>(rooms_.size()), 0.2f, true);
}

void DoorRecords::freeze() const {
    if (list_) list_->setTouchEnabled(false);
}
