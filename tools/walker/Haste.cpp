#include "tools/walker/Haste.h"

#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogHistoryViewer.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Sessions/GameSession.h"
#include "engine/scene/Stage.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

namespace walker {

namespace {

// What a thumb rolls as it taps, at most: a millimetre on a phone.
constexpr float widestRoll = 25;
constexpr std::array tabs{"btn_settings", "btn_achievements", "btn_collectibles", "btn_memories_menu"};

bool isHistoryOpen() {
    const DialogHistoryViewer* viewer = sight::dialogs() ? sight::dialogs()->getDialogHistoryViewer() : nullptr;
    return viewer && viewer->getViewerState() != DHVS_CLOSED;
}

bool tapIfThere(Player& player, const std::string& name) {
    engine::Node* node = sight::find(name);
    return node && sight::isControl(*node) && sight::takesTouches(*node) && player.tapNode(*node);
}

} // namespace

bool Haste::operator()() {
    if (isCalm_) return false;
    if (looksLeft_ > 0) return lookAround();
    if (player_.game().time() < nextMood_) return false;
    nextMood_ = player_.game().time() + std::exponential_distribution(0.25)(chance_);
    changeMood();
    return chance_() % 3 == 0 && lookElsewhere();
}

void Haste::setCalm(bool calm) {
    if (isCalm_ == calm) return;
    isCalm_ = calm;
    nextMood_ = 0;
    looksLeft_ = 0;
    setPatient(true);
    player_.touchesFor = 0.05;
    player_.tapsTwice = player_.dragsPastTheEnd = false;
    player_.rolls = {};
    player_.dragSpeed = 0;
}

void Haste::hurry() {
    setPatient(false);
    nextMood_ = player_.game().time() + 3;
}

void Haste::setPatient(bool patient) {
    for (const char* reflex : {"texts", "badges"}) patient ? player_.ignoring.erase(reflex) : player_.ignoring.insert(reflex).second;
    player_.restsFor = patient ? 0.25 : GameRun::frameTime;
}

void Haste::changeMood() {
    setPatient(chance_() % 4 == 0);
    player_.touchesFor = chance_() % 3 ? 0.05 : std::uniform_real_distribution(0.05, 2.0)(chance_);
    player_.tapsTwice = chance_() % 4 == 0;
    const float angle = std::uniform_real_distribution(0.0f, 6.28f)(chance_);
    player_.rolls = engine::Vec2(std::cos(angle), std::sin(angle)) * std::uniform_real_distribution(0.0f, widestRoll)(chance_);
    constexpr std::array<float, 6> speeds{0, 0, 0, 100, 600, 4000};
    player_.dragSpeed = speeds[chance_() % speeds.size()];
    player_.dragsPastTheEnd = chance_() % 4 == 0;
}

bool Haste::lookElsewhere() {
    if (!sight::session() || !sight::locks().empty() || !GuiManager::getInstance().getOpennedWindows().empty()) return false;
    if (sight::isInCloseup() && chance_() % 4 == 0) return player_.pressBackKey(), true;
    std::vector<std::string> places{"btn_phone", "btn_dialog_history", "btn_menu", "btn_hint"};
    for (const std::string& name : sight::session()->getCatcherNodesNames())
        if (name.starts_with("cr_cu_")) places.push_back(name);
    const std::string& place = places[chance_() % places.size()];
    if (!tapIfThere(player_, place)) return false;
    std::printf("  %.1f looked into %s\n", player_.game().time(), place.c_str());
    looksLeft_ = place.starts_with("btn_") ? 3 : 0;
    return true;
}

// At a tab of the menu, perhaps; then out again with the back key, beside it, or by the cross, which is left to the reflexes.
bool Haste::lookAround() {
    const auto& windows = GuiManager::getInstance().getOpennedWindows();
    if (GuiManager::getInstance().isWindowActionRunning() || !sight::locks().empty()) return false;
    --looksLeft_;
    if (windows.empty() && !isHistoryOpen() && !sight::hud()->isPhoneGuiOpened()) return false;
    player_.game().pass(0.3);
    if (!windows.empty() && windows.back()->getWindowID() == "WND_PAUSE" && chance_() % 2) return tapIfThere(player_, tabs[chance_() % tabs.size()]);
    const int way = static_cast<int>(chance_() % 3);
    const engine::Size& screen = engine::Stage::get().screen().getDesignSize();
    if (way == 0) player_.pressBackKey();
    if (way == 1) player_.tapAt({screen.width / 2, screen.height * 0.97f});
    return way != 2;
}

} // namespace walker
