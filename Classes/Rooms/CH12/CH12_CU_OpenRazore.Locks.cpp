// The list of doors, the safe's screen, and the slider that each has.
#include "Classes/Rooms/CH12/CH12_CU_OpenRazore.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Rooms/Room.h"
#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/GameContainer.h"
#include "corvel/text/BStringManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

const SessionLogic* CH12_CU_OpenRazore::room() const {
    const GameContainer* scene = getContainer()->getPrevContainer();
    return scene ? dynamic_cast<const SessionLogic*>(scene->getContainerDelegate()) : nullptr;
}

// --- The doors

engine::ScrollView* CH12_CU_OpenRazore::records() const { return dynamic_cast<engine::ScrollView*>(getNode("screen_doors/records_scroll")); }

void CH12_CU_OpenRazore::loadRoomsInfos() {
    if (!room() || !room()->getSessionParam("characters_rooms").checkType(BValue::VECTOR)) return;
    for (const BValue& record : room()->getSessionParam("characters_rooms").getValueVector()) {
        if (!record.isStringMap() || record.getValueMap().empty()) continue;
        const sSceneInfo* location = DataManager::getInstance().getSceneInfo(record.at("location").getString());
        rooms_.push_back({.character = record.at("character").getString(),
                          .locationName = location ? BGameManager::getInstance()->getStringManager()->getString(location->nameID) : "",
                          .inactive = !record.getValueMap().contains("is_inactive") || record.at("is_inactive").getBool()});
    }
}

void CH12_CU_OpenRazore::initRecordsScrollView() {
    engine::ScrollView* list = records();
    if (!list) return;
    if (list->getInnerContainer()->getChildren().empty()) buildRecords(*list);
    list->jumpToTop();
    updateRecordsInfo();
}

void CH12_CU_OpenRazore::buildRecords(engine::ScrollView& list) {
    const sSceneModeInfo* mode = room() ? room()->getSceneModeInfo() : nullptr;
    if (!mode || rooms_.empty()) return;
    const sBGDNodeInfo* sample = sessions::views().getNodeInfo({mode->viewID, "closeups", "cu_open_razore", "screen_doors"}, "record_sample", mode->skinID);
    if (!sample) return;

    std::vector<Node*> rows;
    for (sRoomInfo& door : rooms_) {
        door.node = dynamic_cast<engine::Widget*>(SceneHelper::createNodeWithInfo(*sample, &list).get());
        if (!door.node) continue;
        rows.push_back(door.node);
        door.node->setName(door.character);
        if (auto* label = dynamic_cast<engine::Label*>(door.node->getChildByName("label_scene"))) label->setString(door.locationName);
        if (door.inactive) show(door.node->getChildByName("default_content"));
    }
    if (rows.empty()) return;

    const float rowHeight = rows.front()->getBoundingBox().size.height;
    float top = rowHeight * static_cast<float>(rows.size());
    list.setInnerContainerSize({list.getContentSize().width, top});
    for (Node* row : rows) {
        row->setPositionY(top - rowHeight / 2);
        top -= rowHeight;
    }
    hide(rows.back()->getChildByName("line"));
}

void CH12_CU_OpenRazore::updateRecordsInfo() {
    if (after(doorOpened)) showStoryBBT("BB_12_12");
    for (const sRoomInfo& door : rooms_) {
        if (!door.node) continue;
        door.node->setClickCallback([this, inactive = door.inactive](engine::Widget&) {
            if (inactive || before(doorOpened)) showIdleBBT(inactive ? "BB_12_10" : "BB_12_11");
        });
        if (door.inactive) continue;
        for (const char* part : {"door_opened", "door_closed", "slider_closed"}) show(door.node->getChildByName(part));
        setShown(door.node->getChildByName("label_status_opened"), after(doorOpened));
        setShown(door.node->getChildByName("label_status_closed"), before(doorOpened));
        listenToSlider(door.node->getChildByName("slider_closed"), doorOpened, &CH12_CU_OpenRazore::swipeRazoreDoorSlider);
    }
}

void CH12_CU_OpenRazore::scrollToRazoresRecord() {
    if (!records() || rooms_.empty()) return;
    const auto hers = std::ranges::find(rooms_, "CHAR_RAZORE", &sRoomInfo::character);
    const float rowsAbove = hers == rooms_.end() ? 0 : static_cast<float>(hers - rooms_.begin());
    records()->scrollToPercentVertical((rowsAbove + 0.2f) * 100 / static_cast<float>(rooms_.size()), 0.2f, true);
}

void CH12_CU_OpenRazore::swipeRazoreDoorSlider() {
    report(doorOpened);
    savedScreen.set(Workspace);
    if (records()) records()->setTouchEnabled(false);
    for (const sRoomInfo& door : rooms_) {
        if (door.inactive || !door.node) continue;
        act(door.node, "zoom");
        runSlider(door.node->getChildByName("slider_closed"));
    }
}

// --- The safe

void CH12_CU_OpenRazore::updateSafeScreenState() {
    setShown(element("closed_label"), before(safeOpened));
    setShown(element("opened_label"), after(safeOpened));
    if (before(safeOpened)) return listenToSlider(element("slider_closed"), safeOpened, &CH12_CU_OpenRazore::swipeSafeDoorSlider);
    showStoryBBT("BB_12_34");
    tellListener();
}

void CH12_CU_OpenRazore::swipeSafeDoorSlider() {
    report(safeOpened);
    profile().setSceneUnlock("MG_CRACK_SAFE", true);
    runSlider(element("slider_closed"));
}

// --- A slider opens at a tap, or once its knob is dragged a quarter of the way to the right

void CH12_CU_OpenRazore::listenToSlider(Node* slider, const char* opened, void (CH12_CU_OpenRazore::*swipe)()) {
    if (!slider || sliderTouches_) return;
    const auto placeOf = [slider](const Touch& touch) { return slider->getParent()->convertToNodeSpace(touch.location); };
    sliderTouches_ = engine::TouchListener::create();
    sliderTouches_->onBegan = [=, this](Touch& touch, Event&) {
        if (!slider->getBoundingBox().contains(placeOf(touch))) return false;
        const Node* knob = slider->getParent()->getChildByName("swipe_init_node");
        drag_ = {.startX = placeOf(touch).x, .dragging = knob && knob->getBoundingBox().contains(placeOf(touch))};
        return true;
    };
    sliderTouches_->onMoved = [=, this](Touch& touch, Event& event) {
        if (!drag_.dragging || after(opened)) return;
        drag_.moved = true;
        drag_.dragging = slider->getBoundingBox().contains(placeOf(touch));
        if (!drag_.dragging || placeOf(touch).x - drag_.startX <= slider->getBoundingBox().size.width / 4) return;
        event.stop();
        (this->*swipe)();
    };
    sliderTouches_->onEnded = [=, this](Touch&, Event&) {
        if (!drag_.moved && before(opened)) (this->*swipe)();
    };
    engine::Stage::get().events().add(sliderTouches_, *slider);
}

void CH12_CU_OpenRazore::forgetSlider() {
    if (sliderTouches_) engine::Stage::get().events().remove(std::exchange(sliderTouches_, nullptr).get());
}

void CH12_CU_OpenRazore::runSlider(Node* slider) {
    click();
    act(slider, "action").locked().hudLocked().then([this] {
        playCasualSound(sounds, "CU_COMPUTER_UNLOCK");
        screenState_ == Safe ? updateSafeScreenState() : updateRecordsInfo();
    });
}
