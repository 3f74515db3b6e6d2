#include "Classes/Offers/SeasonOfferWnd.h"

#include "Classes/Gui/GuiClasses.h"
#include "Classes/Offers/OfferViews.h"
#include "Classes/Offers/SeasonOffersManager.h"

void SeasonOfferWnd::onStartOpening(const BValue&) {
    SeasonOffersManager& seasons = SeasonOffersManager::getInstance();
    seasons.addListener(this);
    seasons.setSeasonWindowShown();
    onSeasonOfferTimeChanged(seasons.getOfferLeftTime());
}

void SeasonOfferWnd::onSeasonOfferTimeChanged(uint64_t secondsLeft) { offerViews::showCountdown(findPart("window"), secondsLeft); }

void SeasonOfferWnd::onWidgetClickUp(engine::Widget* widget) {
    const bool toStore = widget->getName() == "btn_action";
    if (toStore || widget->getName() == "btn_close") closeThisWindow();
    if (!toStore) return;
    SeasonOffersManager::getInstance().setPopupButtonPressed(true);
    seasonListeners_.each([](SeasonWindowListener& listener) { listener.onSeasonShopBtnClicked(); });
}

const WindowClass<SeasonOfferWnd> seasonOfferClass{[](const std::string& id) { return SeasonOffersManager::getInstance().checkIfSeasonWindow(id); }};
