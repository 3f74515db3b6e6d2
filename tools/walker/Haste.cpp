#include "tools/walker/Haste.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Sessions/GameSession.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

namespace walker {

bool Haste::operator()() {
    if (isCalm_ || player_.game().time() < nextMood_) return false;
    nextMood_ = player_.game().time() + std::exponential_distribution(0.25)(chance_);
    changeMood();
    return chance_() % 3 == 0 && lookElsewhere();
}

void Haste::setCalm(bool calm) {
    if (isCalm_ == calm) return;
    isCalm_ = calm;
    nextMood_ = 0;
    setPatient(true);
    player_.touchesFor = 0.05;
    player_.tapsTwice = false;
}

void Haste::setPatient(bool patient) {
    for (const char* reflex : {"texts", "badges"}) patient ? player_.ignoring.erase(reflex) : player_.ignoring.insert(reflex).second;
    player_.restsFor = patient ? 0.25 : GameRun::frameTime;
}

void Haste::changeMood() {
    setPatient(chance_() % 4 == 0);
    player_.touchesFor = chance_() % 3 ? 0.05 : std::uniform_real_distribution(0.05, 2.0)(chance_);
    player_.tapsTwice = chance_() % 4 == 0;
}

bool Haste::lookElsewhere() {
    if (!sight::session() || !sight::locks().empty() || !GuiManager::getInstance().getOpennedWindows().empty()) return false;
    if (sight::isInCloseup() && chance_() % 2) return player_.pressBackKey(), true;
    std::vector<std::string> places{"btn_phone", "btn_dialog_history", "btn_menu"};
    for (const std::string& name : sight::session()->getCatcherNodesNames())
        if (name.starts_with("cr_cu_")) places.push_back(name);
    engine::Node* place = sight::find(places[chance_() % places.size()]);
    if (!place || !sight::isControl(*place) || !sight::takesTouches(*place)) return false;
    std::printf("  %.1f looked into %s\n", player_.game().time(), place->getName().c_str());
    return player_.tapNode(*place);
}

} // namespace walker
