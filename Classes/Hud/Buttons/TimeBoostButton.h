#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Hud/Buttons/ButtonVisual.h"
#include "Classes/Hud/Buttons/CountBadge.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Button.h"

#include <optional>

// Spends a time booster in the memories' hidden-object game, and then reloads; over a menu it leads to the store.
class TimeBoostButton : public engine::Button, public InventorySystemListener, public AudioProvider, public MainSessionGuiListener,
                        public PointsLblAnimator {
public:
    TimeBoostButton();
    static engine::RefPtr<TimeBoostButton> create() { return engine::make<TimeBoostButton>(); }

    void onNodeSetup() override;
    void initTimeBoostButton();

    bool isEnableInteract() const { return !visual_.isShining() && !reloading_ && !frozen_; }
    void setActive(bool active) { visual_.setPartVisible("time_full", active); }
    void updateLabel();
    void openStore();
    void useBooster();
    // Ends a reload, and lights the button up.
    void reloadFinish();

    void onFreezeStart() override { frozen_ = true; }
    void onFreezeFinish() override { frozen_ = false; }
    void onSceneStartClosing() override { frozen_ = false; }
    void onInventorySystemTimeBoosterUsed(int timeBoosters) override;
    void onInventorySystemAddTimeBooster(int change, int timeBoosters) override;
    void onInventorySystemTimeBoosterReloaded() override { reloadFinish(); }
    std::string onLabelUpdate(engine::Label* label, int base, int progress) override { return badge_.show(base + progress); }

protected:
    ~TimeBoostButton() override;
    void onPressStateChangedToNormal() override { visual_.untapAction(); }
    void onPressStateChangedToPressed() override;

private:
    void onTouch(engine::TouchPhase phase);
    void decrementReloadTime(float seconds);

    ButtonVisual visual_;
    CountBadge badge_;
    std::optional<bool> pressAllowed_; // decided when a press begins
    float reloadTimeLeft_ = 0;
    bool reloading_ = false, frozen_ = false;
};
