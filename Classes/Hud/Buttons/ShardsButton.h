#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Hud/Buttons/ButtonVisual.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Widget.h"

// Shows the player's shards; over a menu, or when there are none, it leads to the store.
class ShardsButton : public engine::Widget, public InventorySystemListener, public AudioProvider, public PointsLblAnimator {
public:
    ShardsButton();
    static engine::RefPtr<ShardsButton> create() { return engine::make<ShardsButton>(); }

    void initShardsButton();
    void updateLabel();
    void setActive(bool active) { visual_.setPartVisible("time_full", active); }

    void onInventorySystemSetShards(int shards, int previous) override;

protected:
    ~ShardsButton() override;
    void onPressStateChangedToNormal() override { visual_.untapAction(); }
    void onPressStateChangedToPressed() override { visual_.tapAction(); }

private:
    engine::Label* getLabel() const;

    ButtonVisual visual_;
};
