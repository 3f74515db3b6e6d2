// The screen of Diruzo's phone: the security system's two buttons, and then its list of doors.

#include "Classes/Rooms/MEM_DIRUZO/MEM_DIRUZO_Corridor.h"

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/SceneTools/SessionParallaxerNode.h"
#include "engine/ui/Widget.h"

void MEM_DIRUZO_Corridor::updateUnlockTheDoorState() {
    for (const char* button : {"cr_doors", "cr_safe"}) setEnabled(button, !doorsSelected && diruzoPhoneState == PhoneRaised);
    disable("cr_security");
    for (const char* name : {"btn_doors", "btn_safe"})
        if (auto* widget = dynamic_cast<engine::Widget*>(onScreen(name))) widget->setEnabled(false);
    setShown(onScreen("screen_security"), !doorsSelected);
    setShown(onScreen("screen_doors"), doorsSelected);
    if (doorsSelected && !doors_.isBuilt() && !doorUnlocked) initRecordsScrollView();
}

void MEM_DIRUZO_Corridor::lockCamera(bool locked) {
    if (parallaxer()) parallaxer()->setCameraLock(locked);
}

// --- The buttons

void MEM_DIRUZO_Corridor::setPressed(Node* button, bool pressed) {
    if (!button || !isOneOf(button->getName(), {"cr_safe", "cr_doors"})) return;
    Node *normal = button->getChildByName("normal"), *clicked = button->getChildByName("clicked");
    if (normal && clicked) {
        sessions::views().playActionTrack(pressed ? normal : clicked, "hide");
        sessions::views().playActionTrack(pressed ? clicked : normal, "show");
    }
    lockCamera(pressed);
}

void MEM_DIRUZO_Corridor::onCatcherClickDown(Name catcher) { setPressed(nodeOf(catcher), true); }

void MEM_DIRUZO_Corridor::onCatcherMoved(QVCatcherNode* catcher, Touch* touch, Event*) {
    const Node* parent = catcher->getParent();
    if (parent && !catcher->getBoundingBox().contains(parent->convertToNodeSpace(touch->location))) setPressed(catcher, false);
}

void MEM_DIRUZO_Corridor::onCatcherClickCanceled(QVCatcherNode* catcher, Touch*, Event*) { setPressed(catcher, false); }

void MEM_DIRUZO_Corridor::selectDoors() {
    doorsSelected.set();
    updateUnlockTheDoorState();
}

// Of tracks that the view plays by itself.
void MEM_DIRUZO_Corridor::onNodeActionTrackCompleted(Node* node, Name track) {
    if (!node) return;
    if (isOneOf(track, {"show", "hide"})) setShown(node, track == "show");
    if (track == "action" && node->getName() == "click_doors") selectDoors();
    if (track == "action" && node->getName() == "click_safe") showIdleBBT("BB_M_05_182");
}

// --- The doors

void MEM_DIRUZO_Corridor::initRecordsScrollView() {
    if (!doors_.build(*this, onScreen("screen_doors/records_scroll"), {"diruzo_phone", "diruzo_phone_keeper", "cu_diruzo_phone", "screen_doors"})) return;
    doors_.showStates(doorUnlocked, [this](bool isInactive) {
        if (isInactive || !doorUnlocked) showIdleBBT(isInactive ? "BB_M_05_178" : "BB_M_05_179");
    });
    // A finger on the list must not turn the room.
    const auto holdCamera = [this](engine::Widget&, engine::TouchPhase phase) {
        if (phase != engine::TouchPhase::Moved) lockCamera(phase == engine::TouchPhase::Began && !doorUnlocked);
    };
    for (const DoorRecords::sRoomInfo& door : doors_.records()) {
        if (!door.recordNode) continue;
        door.recordNode->setTouchCallback(holdCamera);
        if (door.isInactive) hide(door.recordNode->getChildByName("label_status_opened"), door.recordNode->getChildByName("label_status_closed"));
    }
    for (const Node* row : doors_.activeRows()) slider_.listen(row->getChildByName("slider_closed"), [this] { swipeRazoreDoorSlider(); });
}

void MEM_DIRUZO_Corridor::swipeRazoreDoorSlider() {
    if (!once(doorUnlocked)) return;
    doors_.freeze();
    for (const Node* row : doors_.activeRows())
        act(row->getChildByName("slider_closed"), "action").hudLocked().then([this] {
            lockCamera(false);
            switchDiruzoPhoneState(PhoneLowering);
        });
}

void MEM_DIRUZO_Corridor::generateHintComponents(Name hint, HintComponents& components) {
    if (hint != "M_ACT_5_OBJECTIVE_4_ACT_5_OBJ_4_PART_0") return;
    if (doorsSelected) doors_.scrollTo("CHAR_RAZORE");
    const auto zone = zoneHint(*getContainer(), doorsSelected ? "hint_switcher" : "hint_icon");
    // Both lie in the scene, where the phone is while the camera stands at the door.
    zone->setShift((lastVisibleX_ - visibleXAtDoor_) * handParallaxFactor_);
    components.push_back(zone);
}
