#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Offers/SeasonWindowListener.h"

// Announces a holiday's offer, and leads to the store.
class SeasonOfferWnd : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

    void addSeasonListener(SeasonWindowListener* listener) { seasonListeners_.add(listener); }
    void delSeasonListener(SeasonWindowListener* listener) { seasonListeners_.remove(listener); }

private:
    engine::ListenerList<SeasonWindowListener> seasonListeners_;
};
