#include "Classes/Memories/Windows/KeyButton.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Memories/Windows/MemoriesMapWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "engine/text/Label.h"

using namespace memoryWindows;

KeyButton::KeyButton() : AudioProvider(AudioManager::getInstance()) { inventory().addInventorySystemListener(this); }

KeyButton::~KeyButton() { inventory().delInventorySystemListener(this); }

void KeyButton::initKeyButton() {
    visual_.attach(*this);
    restX_ = getPositionX();
    updateLabel();
    setTouchCallback([this](Widget&, engine::TouchPhase phase) {
        if (phase == engine::TouchPhase::Began) playSpecSound(SSG_GUI, "GUI_TAP");
        if (phase != engine::TouchPhase::Ended || !windows().isWindowOpen(mapWindow) || windows().isWindowOpen(storeWindow)) return;
        if (MemoriesMapWindow* map = MemoriesMapWindow::find()) map->onKeyBtnAction();
    });
}

engine::Label* KeyButton::getLabel() { return NodeHelper::getChild<engine::Label>("hint_count|lbl_hint_count", this); }

void KeyButton::updateLabel() {
    setShown(getLabel(), true);
    setNumber(this, "hint_count|lbl_hint_count", inventory().getKeys());
}

void KeyButton::setNotificationActive(bool active) {
    constexpr int faint = 20;
    Node *mark = getChildByName("notification"), *count = getChildByName("hint_count");
    if (!mark || !count) return;
    Node *coming = active ? mark : count, *going = active ? count : mark;
    mark->setVisible(true);
    count->setVisible(true);
    if (coming->getOpacity() < faint) playTrack(coming, "show");
    if (going->getOpacity() > faint) playTrack(going, "hide");
}
