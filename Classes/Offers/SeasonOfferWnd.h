#pragma once

#include "Classes/Gui/BaseWindow.h"
#include "Classes/Offers/SeasonOffersManagerListener.h"
#include "Classes/Offers/SeasonWindowListener.h"
#include "corvel/nodes/BSpineAnimationListener.h"

class BSpineAnimation;

// Announces a holiday's offer, and leads to the store.
class SeasonOfferWnd : public BaseWindow, private SeasonOffersManagerListener, private BSpineAnimationListener {
public:
    using BaseWindow::BaseWindow;
    void addSeasonListener(SeasonWindowListener* listener) { seasonListeners_.add(listener); }
    void delSeasonListener(SeasonWindowListener* listener) { seasonListeners_.remove(listener); }

    void onSetupStartState() override;
    void onStartOpening(const BValue& params) override;
    void onWidgetClickUp(engine::Widget* widget) override;

private:
    // The holiday's figure, which makes its entrance and then idles; null where it has none.
    BSpineAnimation* mascot() const;
    void onBSpineAnimationTrackComplete(const std::string& track, engine::TrackEntry*) override;
    void onSeasonOfferTimeChanged(uint64_t secondsLeft) override;

    engine::ListenerList<SeasonWindowListener> seasonListeners_;
};
