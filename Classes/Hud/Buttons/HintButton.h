#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/Locks/LockersTracker.h"
#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Hud/Buttons/ButtonVisual.h"
#include "Classes/Hud/Buttons/CountBadge.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/PointsLblAnimator.h"
#include "engine/ui/Button.h"

#include <optional>

class SessionWidgetsActionsController;

// The light bulb that asks the HUD for a hint. It runs empty after one and takes no press until it has filled again.
class HintButton : public engine::Button, public InventorySystemListener, public AudioProvider, public MainSessionGuiListener,
                   public LockersTracker, public PointsLblAnimator {
public:
    HintButton();
    static engine::RefPtr<HintButton> create() { return engine::make<HintButton>(); }

    void onNodeSetup() override;
    void initHintButton();
    void setSessionWidgetsActionsController(SessionWidgetsActionsController* controller) { actionsController_ = controller; }
    // With restore, back to where the view has it.
    void setBtnZOrder(int z, bool restore) { setLocalZ(restore ? restingZ_ : z); }

    bool isEnableInteract() const;
    void updateHintsCount(int count);
    // In the memories hints are free, and the count makes way for a sign that says so.
    void switchHintLabel(bool forceNormal);
    // Lights the bulb up.
    void hintReloadFinish();

    void onInventorySystemHintReloadStart() override;
    void onInventorySystemHintReloadRemainPercent(float percent) override;
    void onInventorySystemSetHintsAmount(int hints) override { updateHintsCount(hints); }
    void onInventorySystemAddHints(int added, int hints) override;
    void onFreezeStart() override { frozen_ = true; }
    void onFreezeFinish() override { frozen_ = false; }
    void onSceneStartClosing() override { frozen_ = false; }
    void onMainGuiViewSwitchingStart(eMainGuiViewState from, eMainGuiViewState to) override { switchHintLabel(to == MGVS_MEMORIES_HO); }
    void onLocked() override;
    std::string onLabelUpdate(engine::Label* label, int base, int progress) override { return badge_.show(base + progress); }

protected:
    ~HintButton() override;
    void onPressStateChangedToNormal() override { visual_.untapAction(); }
    void onPressStateChangedToPressed() override;

private:
    void onTouch(engine::TouchPhase phase);
    bool hasUnfinishedStoryActions() const;
    void animateBulbQuestionMark(float show, float scale);

    ButtonVisual visual_;
    CountBadge badge_;
    std::optional<bool> pressAllowed_; // decided when a press begins
    bool reloading_ = false, frozen_ = false;
    int restingZ_ = 48;
    SessionWidgetsActionsController* actionsController_ = nullptr;
};
