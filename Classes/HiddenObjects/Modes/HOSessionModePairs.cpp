#include "Classes/HiddenObjects/Modes/HOSessionModePairs.h"

#include "Classes/HiddenObjects/HiddenObject.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/actions/Changes.h"
#include "engine/scene/Stage.h"

using namespace sessions;
using engine::Node;

namespace {

constexpr float lightFadeTime = 0.2f;

} // namespace

std::string HOSessionModePairs::getPresavedSetObjectID() const { return pickedObject_ ? pickedObject_->getObjectName() : std::string(); }

void HOSessionModePairs::onSetupModeUI(Node* bar) {
    HOSessionModeWords::onSetupModeUI(bar);
    for (const sUIPanel& panel : getUIPanels())
        if (Node* light = panel.panelNode->getChildByName("background_selected")) light->setVisible(false);
}

void HOSessionModePairs::onHiddenObjectTouchEnded(HiddenObject* object, engine::Touch*, engine::Event*) {
    if (pairPending_) return;
    if (!completesPair(*object)) return pick(object);

    const float seconds = updateHiddenObject(pickedObject_, false, false);
    pairPending_ = true;
    lockMainGui();
    engine::Stage::get().scheduler().schedule(static_cast<HOSessionModeWords*>(this), "deselect_item", [this, object](float) { takePair(*object); },
                                              {.times = 1, .delay = seconds});
    updateQAAChess(object->getObjectName(), true);
}

bool HOSessionModePairs::completesPair(const HiddenObject& object) {
    const sGHObjInfo *first = getGHObjInfo(getPresavedSetObjectID()), *second = getGHObjInfo(object.getObjectName());
    return first && second && first != second && first->setName == second->setName && getPanelByObjName(second->info.id);
}

// Meanwhile a blitz may have swapped their panel.
void HOSessionModePairs::takePair(HiddenObject& second) {
    pairPending_ = false;
    if (pickedObject_ && getPanelByObjName(second.getObjectName())) {
        takeHiddenObject(std::exchange(pickedObject_, nullptr));
        takeHiddenObject(&second);
    }
    pick(nullptr);
    unlockMainGui();
}

// What was about to be taken is put down: it may have been the last, and the time be up.
void HOSessionModePairs::onSessionStateChanged(bool paused) {
    HOSessionModeWords::onSessionStateChanged(paused);
    if (!paused || !std::exchange(pairPending_, false)) return;
    engine::Stage::get().scheduler().unschedule(static_cast<HOSessionModeWords*>(this), "deselect_item");
    pick(nullptr);
    unlockMainGui();
}

void HOSessionModePairs::pick(HiddenObject* object) {
    for (const auto& [each, selected] : {std::pair(pickedObject_, false), std::pair(object, true)}) {
        if (!each) continue;
        updateHiddenObject(each, selected, !selected);
        updateQAAChess(each->getObjectName(), selected);
        lightPanel(getPanelByObjName(each->getObjectName()), selected);
    }
    pickedObject_ = object;
}

void HOSessionModePairs::onPanelReplaced(sUIPanel& panel) {
    if (pickedObject_ && getPanelByObjName(pickedObject_->getObjectName()) == &panel) pick(nullptr);
}

void HOSessionModePairs::onHOTakenAnimEnded(const std::string& name, bool classicEnd) {
    const sUIPanel* panel = getPanelByObjName(name);
    HOSessionModeWords::onHOTakenAnimEnded(name, classicEnd && isHOInTakeAnim(name));
    lightPanel(panel, false);
}

void HOSessionModePairs::lightPanel(const sUIPanel* panel, bool on) {
    Node* light = panel ? panel->panelNode->getChildByName("background_selected") : nullptr;
    if (!light) return;
    light->stopAllActions();
    if (on) light->setOpacity(0);
    if (on) light->setVisible(true);
    light->runAction(engine::fadeTo(lightFadeTime, on ? 255 : 0));
}

void HOSessionModePairs::updateQAAChess(const std::string& name, bool selected) {
    GameSession* session = hud() && hud()->getSessionLogic() ? hud()->getSessionLogic()->getSession() : nullptr;
    if (!session) return;
    GameContainer& container = *session->getLastContainer();
    Node* board = container.getCreatedChessBoardNode(name);
    if (!board) return container.setChoosenChessBoardName(name);
    board->setCustomID(selected ? "false" : "true");
    if (selected) board->setVisible(false);
}
