#include "Classes/Rooms/CH12/CH12_CU_OpenRazore.h"

#include "Classes/Locations/Exploration/ZoneHint.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

CH12_CU_OpenRazore::CH12_CU_OpenRazore() = default;
void CH12_CU_OpenRazore::onCULogicOpened(GameCloseup*) {
    cacheCasualSoundGroup(sounds);
    if (once(seen)) enable("cr_sticker_consumer");
    screenState_ = savedScreen;
    suggestionsShown_ = savedSuggestions;
    if (screenState_ == Doors) initRecordsScrollView();
    updateStaticState();
    updateHintsState();
    if (const GameContainer* room = getContainer()->getPrevContainer()) listener_ = dynamic_cast<CH12_CU_OpenRazoreListener*>(room->getContainerDelegate());
}

void CH12_CU_OpenRazore::onCloseupOpened(Name closeup, GameCloseup*) {
    if (closeup != "cu_open_razore") return;
    restoreStoryBBT();
    // The sticker was dropped on the computer in the room.
    if (after("STICKER@USED") && !passwordEntered && screenState_ == Welcome) onStickerConsumed();
    attachTouchListeners();
    if (screenState_ == Safe) updateSafeScreenState();
}

void CH12_CU_OpenRazore::restoreStoryBBT() {
    if (passwordEntered && before("BB_12_31@END")) return showStoryBBT("BB_12_31");
    if (screenState_ == Workspace && before("BB_12_40@END")) return showStoryBBT("BB_12_40");
}

void CH12_CU_OpenRazore::tellListener() {
    if (listener_) listener_->updateVisualState();
}

// --- Screens

engine::Node* CH12_CU_OpenRazore::getCurrentScreenNode() const {
    return screenState_ >= Welcome && screenState_ <= Safe ? nodeOf(screens[screenState_]) : nullptr;
}

engine::Node* CH12_CU_OpenRazore::element(Name path) const { return getChildByPath(getCurrentScreenNode(), path); }

void CH12_CU_OpenRazore::switchScreenStateTo(eScreenState state) {
    screenState_ = state;
    screenMoves_ = false;
    savedScreen.set(state);
    savedSuggestions.set(suggestionsShown_);
    updateStaticState();
    if (state == Safe) updateSafeScreenState();
    if (state == Doors) initRecordsScrollView();
    tellListener();
}

void CH12_CU_OpenRazore::updateStaticState() {
    for (const char* screen : screens) hide(screen);
    if (screenState_ > Welcome) show("screen_workspace", "monitor");
    show(getCurrentScreenNode());
    if (screenState_ == Search) updateSuggestionsState();
    if (screenState_ != Welcome) return;
    if (passwordEntered) {
        act(shown(element("bar")), "show_password");
        act(shown(element("button_ok")), "show");
    }
    playCursorAnim();
}

void CH12_CU_OpenRazore::updateSuggestionsState() {
    show("screen_search");
    setShown("screen_search/search/triangle", !suggestionsShown_);
    for (const std::string result : {"network", "results_lines", "security_system", "user_account"}) setShown("screen_search/" + result, suggestionsShown_);
    if (suggestionsShown_) act(shown("screen_search/search/searching_line"), "pulse");
}

void CH12_CU_OpenRazore::showScreenAnim() {
    savedScreen.set(Search);
    suggestionsShown_ = false;
    updateSuggestionsState();
    screenMoves_ = true;
    act("screen_search", "show").then([this] { switchScreenStateTo(Search); });
}

void CH12_CU_OpenRazore::onCrossPressed() {
    stop("screen_search/search/searching_line", "pulse");
    hide("screen_search/search/searching_line");
    slider_.forget();
    click();
    savedScreen.set(Workspace);
    suggestionsShown_ = false;
    savedSuggestions.set(false);
    screenMoves_ = true;
    act(getCurrentScreenNode(), "hide").then([this] { switchScreenStateTo(Workspace); });
    tellListener();
}

// --- The password

void CH12_CU_OpenRazore::onInvItemConsumed(Name item, const Vec2&) {
    if (item == "STICKER") onStickerConsumed();
}

void CH12_CU_OpenRazore::onStickerConsumed() {
    passwordEntered.set();
    disable("cr_sticker_consumer");
    playCasualSound(sounds, "CU_COMPUTER_TYPING");
    stopCursorAnim();
    updateHintsState();
    act(shown(element("bar")), "enter_password").locked().then([this] {
        playCursorAnim();
        act(shown(element("button_ok")), "appear").then([this] { showStoryBBT("BB_12_31"); });
    });
}

void CH12_CU_OpenRazore::playCursorAnim() {
    stopCursorAnim();
    act(element("line"), "action");
}

void CH12_CU_OpenRazore::stopCursorAnim() { stop(element("line"), "action"); }

void CH12_CU_OpenRazore::pressOK() {
    okPressed.set();
    savedScreen.set(Workspace);
    screenMoves_ = true;
    updateHintsState();
    playCasualSound(sounds, "CU_COMPUTER_ENTER_DESKTOP");
    act(element("button_ok"), "release").locked().then([this] {
        Node* crossfade = shown("monitor_crossfade");
        act(crossfade, "action").then([this] {
            hide("monitor_crossfade");
            showStoryBBT("BB_12_40");
        });
        if (crossfade) getContainer()->listenToActionTracks(*crossfade);
    });
}

void CH12_CU_OpenRazore::onNodeCallStrAction(Node* node, Name text) {
    if (node->getName() == "monitor_crossfade" && text == "turn_on") switchScreenStateTo(Workspace);
}

// --- Touches. An element answers a finger that comes down on it and is lifted there.

void CH12_CU_OpenRazore::attachTouchListeners() {
    for (const char* name : screens) {
        Node* screen = nodeOf(name);
        if (!screen) continue;
        const auto touches = engine::TouchListener::create();
        touches->onBegan = [this, screen](Touch& touch, Event&) { return screen == getCurrentScreenNode() && onScreenTouchDown(touch.location); };
        touches->onMoved = [this](Touch& touch, Event&) { onWelcomeScreenTouchMoved(touch.location); };
        touches->onEnded = [this](Touch& touch, Event&) { onScreenTouchUp(touch.location); };
        engine::Stage::get().events().add(touches, *screen);
    }
}

bool CH12_CU_OpenRazore::checkIsScreenElementContainsPoint(Name name, const Vec2& world) const {
    const Node* node = name.empty() ? nullptr : element(name);
    return node && node->isVisible() && node->getBoundingBox().contains(node->getParent()->convertToNodeSpace(world));
}

std::string CH12_CU_OpenRazore::elementAt(const Vec2& world) const {
    const auto firstHit = [&](Names names) -> std::string {
        const auto hit = std::ranges::find_if(names, [&](const char* name) { return checkIsScreenElementContainsPoint(name, world); });
        return hit == names.end() ? "" : *hit;
    };
    switch (screenState_) {
    case Welcome: return firstHit({before("STICKER@TAKEN") ? "background" : after("STICKER@USED") ? "button_ok" : ""});
    case Workspace: return firstHit({"computer", "search"});
    case Search: return firstHit({"security_system", "network", "user_account", "cross", suggestionsShown_ ? "" : "search"});
    case Security: return firstHit({"doors_system", "safe", "cross"});
    case Doors: return firstHit({"cross"});
    case Safe: return firstHit({"cross", "wrong_safe"});
    }
    return {};
}

bool CH12_CU_OpenRazore::onScreenTouchDown(const Vec2& world) {
    touched_ = screenMoves_ ? "" : elementAt(world);
    if (touched_ == "button_ok") act(element(touched_), "press");
    return !touched_.empty();
}

void CH12_CU_OpenRazore::onWelcomeScreenTouchMoved(const Vec2& world) {
    if (touched_ == "button_ok" && !checkIsScreenElementContainsPoint(touched_, world)) act(element(std::exchange(touched_, {})), "release");
}

void CH12_CU_OpenRazore::onScreenTouchUp(const Vec2& world) {
    const std::string name = std::exchange(touched_, {});
    if (name == "background") return showIdleBBT("BB_12_30");
    if (!checkIsScreenElementContainsPoint(name, world)) return;
    if (name == "button_ok") return pressOK();
    if (name == "cross") return onCrossPressed();
    if (name == "wrong_safe") return showIdleBBT("BB_12_33");
    if (screenState_ == Workspace) return onWorkspaceScreenTouchUp(name);
    if (screenState_ == Search) return onSearchScreenTouchUp(name);
    if (screenState_ == Security) return onSecurityScreenTouchUp(name);
}

void CH12_CU_OpenRazore::onWorkspaceScreenTouchUp(Name name) {
    if (between("BB_12_12@END", "DLG_CH12_D07@END")) return showIdleBBT("BB_12_35");
    if (name == "computer") return showIdleBBT("BB_12_07");
    showScreenAnim();
    click();
}

void CH12_CU_OpenRazore::onSearchScreenTouchUp(Name name) {
    if (name == "network" || name == "user_account") return showIdleBBT("BB_12_08");
    click();
    if (name == "search") suggestionsShown_ = true;
    switchScreenStateTo(name == "search" ? Search : Security);
}

void CH12_CU_OpenRazore::onSecurityScreenTouchUp(Name name) {
    const bool isSafe = name == "safe";
    if (isSafe && before("DLG_CH12_D07@END")) return showIdleBBT("BB_12_09");
    if (!isSafe && after(doorOpened)) return showIdleBBT("BB_12_32");
    switchScreenStateTo(isSafe ? Safe : Doors);
    click();
}

// --- Hints

void CH12_CU_OpenRazore::updateHintsState() {
    if (after("STICKER@USED")) completeHint("CH12_SECURITY_RAZORES_DOOR", "USE_STICKER");
    if (okPressed) completeHint("CH12_SECURITY_RAZORES_DOOR", "PRESS_BUTTON");
}

void CH12_CU_OpenRazore::generateHintComponents(Name hint, std::vector<engine::RefPtr<HintVisualComponentBase>>& components) {
    const bool forDoor = hint == "CH12_SECURITY_RAZORES_DOOR_RAZORE_DOOR_LOGIC";
    if (!forDoor && hint != "CH12_OPEN_SAFE_CU_SAFE_OPEN_LOGIC") return;
    if (screenState_ == Doors) doors_.scrollTo("CHAR_RAZORE");
    if (const std::string zone = getHintedNodeID(forDoor); !zone.empty()) components.push_back(zoneHint(*getContainer(), zone));
}

std::string CH12_CU_OpenRazore::getHintedNodeID(bool forDoor) const {
    return firstOf({{screenState_ == Workspace, "hint_icon"},
                    {screenState_ == Search, suggestionsShown_ ? "hint_open_security" : "hint_open_search"},
                    {screenState_ == Security, forDoor ? "hint_open_door_system" : "hint_open_safe_system"},
                    {screenState_ == Doors, "hint_switcher"},
                    {screenState_ == Safe, "hint_switcher_2"}});
}

const CloseupScript<CH12_CU_OpenRazore> ch12Computer{"SECURITY", "cu_open_razore"};
