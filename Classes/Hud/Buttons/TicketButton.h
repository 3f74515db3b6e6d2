#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Director/SimpleTimer.h"
#include "Classes/Hud/Buttons/ButtonVisual.h"
#include "Classes/Hud/Buttons/CountBadge.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

// Shows the tickets for the memories' hidden-object game and the time until the next; leads to the store.
class TicketButton : public engine::Widget, public SimpleTimerListener, public InventorySystemListener, public AudioProvider,
                     public PointsLblAnimator {
public:
    TicketButton();
    static engine::RefPtr<TicketButton> create() { return engine::make<TicketButton>(); }

    void initTicketButton();
    void updateLabel();
    void updateIcon();
    void updateTicketTimer();

    void onTimerTick(float seconds, SimpleTimer* timer) override { showTimeLeft(); }
    void onTimerCountdownFinish(SimpleTimer* timer) override { updateTicketTimer(); }
    void onInventorySystemAddMemoryTickets(int change, int tickets) override;
    void onInventorySystemUpdateTicketRestoreRemainTime() override { updateTicketTimer(); }
    std::string onLabelUpdate(engine::Label* label, int base, int progress) override { return badge_.show(base + progress); }

protected:
    ~TicketButton() override;
    void onPressStateChangedToNormal() override { visual_.untapAction(); }
    void onPressStateChangedToPressed() override { visual_.tapAction(); }

private:
    void showTimeLeft();

    ButtonVisual visual_;
    CountBadge badge_;
    SimpleTimer timer_{1};
    bool checkingRestore_ = false;
};
