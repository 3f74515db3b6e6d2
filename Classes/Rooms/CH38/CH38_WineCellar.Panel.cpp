// The panel of the Haven's door: a cut wire, new cables, and a code of four digits.

#include "Classes/Rooms/CH38/CH38_WineCellar.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/render/Sprite.h"

namespace {

constexpr std::string_view panelCode = "1908";

ScriptWords::Thing panel() { return ScriptWords::cu("anim_clipper/anim_panel"); }
ScriptWords::Thing screen() { return ScriptWords::cu("screen"); }
ScriptWords::Thing pressedKey(char key) { return ScriptWords::cu(std::string("screen/button_") + key + "/pressed"); }

} // namespace

void CH38_WineCellar::updatePanelOnScene() {
    using enum ePanelState;
    const ePanelState state = panelState;
    const bool isOpen = state >= Open && state <= PowerDue;
    loop("anim_panel", state == Accepted ? "idle_5" : "idle_3");
    setShown("anim_panel/panel_op", isOpen);
    setShown("anim_panel/panel_base", isOpen);
    setShown("anim_panel/cut_wire", state == Open);
    setShown("anim_panel/new_wire", state == Rewired || state == PowerDue);
    setShown("anim_panel/lock", state == Powered || state == Keypad);
    setShown("anim_panel/numbers", state >= Keypad);
}

void CH38_WineCellar::updateCUPanel() {
    using enum ePanelState;
    enable(cu("cr_whole_cu"));
    setShown(screen(), panelPowered);
    if (panelPowered) act(screen(), "show_1");
    if (!nodeOf(panel())) return;

    const auto await = [this](Name item) {
        enable(cu("cr_cu_consumer"));
        initCatcher(cu("cr_cu_consumer"), item);
        initCatcher("cr_scene_consumer", item);
    };
    switch (panelState) {
    case Shut:
        enable(cu("cr_panel_open"));
        return loop(panel(), "idle_1");
    case Open:
        if (after("ELECTRICAL_CABLES@TAKEN")) enable(cu("cr_wire"), cu("cr_cu_consumer"));
        return loop(panel(), "idle_2");
    case WireOut:
        await("ELECTRICAL_CABLES");
        return loop(panel(), "idle_3");
    case Rewired:
    case PowerDue: return loop(panel(), "idle_4");
    case Powered:
        await("PANEL_CODE");
        return loop(panel(), "idle_5");
    case Keypad:
        enableNumpad(true);
        display(keypad.text());
        return loop(panel(), "idle_6");
    case Accepted: return;
    }
}

void CH38_WineCellar::initCatcher(const Thing& consumer, Name item) {
    if (Node* node = nodeOf(consumer)) node->setCustomID(item);
}

void CH38_WineCellar::runPanelStep(ePanelState result, const Flag& done, Name track, std::function<void()> sequel) {
    panelState.set(result);
    done.set();
    play(panel(), track).locked().then([this, sequel = std::move(sequel)] {
        updateCUPanel();
        updatePanelOnScene();
        if (sequel) sequel();
    });
}

void CH38_WineCellar::pullWire() {
    disable(cu("cr_wire"));
    removingWire.set();
    runPanelStep(ePanelState::WireOut, wireRemoved, "action_2", [this] { endPullWire(); });
}

void CH38_WineCellar::endPullWire() {
    completeHint("CH38_TO_WINE_AGAIN", "38_TO_WINE_REMOVE");
    removingWire.set(false);
}

void CH38_WineCellar::insert(Name item) {
    disable("cr_scene_consumer", cu("cr_cu_consumer"));
    if (item == "PANEL_CODE") return runPanelStep(ePanelState::Keypad, codePlaced, "action_5", nullptr);
    runPanelStep(ePanelState::Rewired, wireReplaced, "action_3", [this] { continueStory(); });
}

void CH38_WineCellar::powerUp() {
    panelState.set(ePanelState::Powered);
    panelPowered.set();
    updatePanelOnScene();
    play(panel(), "action_4").locked().then([this] {
        show(screen());
        act(screen(), "show").locked().then([this] {
            updateCUPanel();
            initCatcher("cr_scene_consumer", "PANEL_CODE");
            enable("cr_scene_consumer");
            continueStory();
        });
    });
}

// What was dropped on the scene goes in now.
void CH38_WineCellar::onCloseupOpened(Name) {
    if (after("ELECTRICAL_CABLES@USED") && !wireReplaced) return insert("ELECTRICAL_CABLES");
    if (panelState == ePanelState::PowerDue) return powerUp();
    if (after("PANEL_CODE@USED") && !codePlaced) return insert("PANEL_CODE");
}

void CH38_WineCellar::onCloseupCatcherClickDown(Name closeup, Name catcher) {
    if (closeup == "cu_panel_ch38" && Keypad::isKey(catcher)) act(pressedKey(catcher.back()), "press");
}

void CH38_WineCellar::onCloseupCatcherClickUp(Name closeup, Name catcher) {
    if (closeup != "cu_panel_ch38") return;
    if (Keypad::isKey(catcher)) {
        act(pressedKey(catcher.back()), "unpress");
        return press(catcher.back());
    }
    if (catcher == "cr_wire") return pullWire();
    if (catcher == "cr_panel_open") {
        disable(cu(catcher));
        return runPanelStep(ePanelState::Open, panelOpen, "action_1", [this] { continueStory(); });
    }
    if (catcher != "cr_whole_cu") return;
    const std::string remark = firstOf({{between("BB_38_01@END", "ZIVUZ@BLOCK_ID18@END"), "BB_38_10"},
                                        {between("ZIVUZ@BLOCK_ID18@END", "ELECTRICAL_CABLES@TAKEN"), "BB_38_11"},
                                        {after("ELECTRICAL_CABLES@TAKEN") && !wireRemoved, "BB_38_12"},
                                        {wireRemoved && before("ELECTRICAL_CABLES@USED"), "BB_38_16"},
                                        {panelPowered && before("PANEL_CODE@USED"), "BB_38_14"},
                                        {after("PANEL_CODE@USED") && !panelCompleted, "BB_38_15"}});
    if (!remark.empty()) showIdleBBT(remark);
}

// A finger that slides off a key has still pressed it.
void CH38_WineCellar::onCloseupCatcherClickCanceled(Name name, GameCloseup*, QVCatcherNode* catcher, Touch*, Event*) {
    onCloseupCatcherClickUp(name, catcher->getName());
}

void CH38_WineCellar::onCloseupInvItemConsumed(Name closeup, Name item) {
    if (closeup == "cu_panel_ch38" && isOneOf(item, {"ELECTRICAL_CABLES", "PANEL_CODE"})) insert(item);
}

void CH38_WineCellar::onCloseupWrongInvItemDrop(Name closeup, QVCatcherNode* catcher, Name expected, Name item, const Vec2& point) {
    LC_WineCellar::onCloseupWrongInvItemDrop(closeup, catcher, expected, item, point);
    if (closeup == "cu_panel_ch38" && item == "ELECTRICAL_CABLES") showIdleBBT("BB_38_12");
}

// --- The keypad

void CH38_WineCellar::enableNumpad(bool enabled) {
    Keypad::setEnabled(*this, enabled);
    // Of the digits, only the first has tracks of its own.
    Node* first = nodeOf(pressedKey('0'));
    const auto* tracks = first ? BGDHelper::getModuleActionTracks(first, false) : nullptr;
    if (!tracks) return;
    for (char key = '1'; key <= '9'; ++key)
        if (Node* other = nodeOf(pressedKey(key))) BGDHelper::getModuleActionTracks(other, true)->setActionsTracksMap(tracks->getActionsTracksMap());
}

void CH38_WineCellar::display(Name code) {
    for (size_t place = 0; place < code.size(); ++place) {
        const std::string sign = code[place] == '*' ? "star" : std::string("num") + code[place];
        if (auto* input = nodeOf<engine::Sprite>(cu("screen/input_" + std::to_string(place))))
            input->setSpriteFrame("ch38_cu_panel/blu_but_" + sign + ".png");
    }
}

void CH38_WineCellar::press(char key) {
    playSound(key == 'x' ? "CU_PANEL_FIX_BACKSPACE" : "CU_PANEL_FIX_NUMBER_TAP");
    const bool isComplete = keypad.press(key);
    display(keypad.text());
    if (!isComplete) return;
    interruptHintSequence();
    keypad.text() == panelCode ? onEnterSuccess() : onEnterWrong();
}

void CH38_WineCellar::interruptHintSequence() {
    Node* sequence = nodeOf(cu("hint_number"));
    if (!sequence) return;
    stop(cu("hint_number"), "show");
    sequence->removeAllChildren();
}

void CH38_WineCellar::onEnterSuccess() {
    panelState.set(ePanelState::Accepted);
    panelCompleted.set();
    updatePanelOnScene();
    disable("cr_cu_panel_ch38");
    enableNumpad(false);
    act(screen(), "success").hudLocked().then([this] {
        hide(screen());
        play(panel(), "action_6").hudLocked().thenLoop("logo_anim").then([this] {
            if (getCU()) closeCU(1);
        });
    });
}

void CH38_WineCellar::onEnterWrong() {
    keypad.clear();
    act(screen(), "fail").locked().then([this] { display(keypad.text()); });
}
