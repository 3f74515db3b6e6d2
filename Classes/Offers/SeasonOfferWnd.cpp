#include "Classes/Offers/SeasonOfferWnd.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Gui/Views.h"
#include "Classes/Offers/SeasonOffersManager.h"
#include "corvel/nodes/BSpineAnimation.h"

// From the start: the mascot may come in while the window still waits for its turn.
void SeasonOfferWnd::onSetupStartState() {
    BaseWindow::onSetupStartState();
    if (mascot()) mascot()->setBSpineAnimationListener(this);
}

void SeasonOfferWnd::onStartOpening(const BValue&) {
    SeasonOffersManager& seasons = SeasonOffersManager::getInstance();
    seasons.addListener(this);
    seasons.setSeasonWindowShown();
    onSeasonOfferTimeChanged(seasons.getOfferLeftTime());
}

BSpineAnimation* SeasonOfferWnd::mascot() const { return NodeHelper::getChild<BSpineAnimation>("clip_anim|anim_ghost", findPart("window")); }

void SeasonOfferWnd::onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) {
    if (track == "action" && mascot()) mascot()->playTrack("idle", SLM_LOOP);
}

void SeasonOfferWnd::onSeasonOfferTimeChanged(uint64_t secondsLeft) { gui::showCountdown(findPart("window"), secondsLeft); }

void SeasonOfferWnd::onWidgetClickUp(engine::Widget* widget) {
    const bool toStore = widget->getName() == "btn_action";
    if (toStore || widget->getName() == "btn_close") closeThisWindow();
    if (!toStore) return;
    SeasonOffersManager::getInstance().setPopupButtonPressed(true);
    seasonListeners_.each([](SeasonWindowListener& listener) { listener.onSeasonShopBtnClicked(); });
}

const WindowClass<SeasonOfferWnd> seasonOfferClass{[](const std::string& id) { return SeasonOffersManager::getInstance().checkIfSeasonWindow(id); }};
