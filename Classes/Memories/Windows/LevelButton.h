#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Gui/GuiManagerListener.h"
#include "Classes/Gui/Locks/MSGTouchesLockProvider.h"
#include "Classes/Inventory/InventorySystemListener.h"
#include "Classes/Inventory/ResourceAnimationListener.h"
#include "engine/ui/Widget.h"

#include <deque>
#include <memory>

class CircleProgressBarController;

// The player's level on the memories' map, in a ring that fills with experience. It announces each new level with a popup, one after
// another, and keeps the HUD locked while one is on its way.
class LevelButton : public engine::Widget,
                    public InventorySystemListener,
                    public AudioProvider,
                    public ResourceAnimationListener,
                    public MSGTouchesLockProvider,
                    public GuiManagerListener {
public:
    LevelButton();

    // The ring fills by so much of itself in a second, and more slowly with each level.
    void initLevelButton(float maxSpeed, float minSpeed, float speedDecrease, float particleOffsetAngle);
    // How much of the way to the next level lies behind the player.
    static float calculateProgress();

private:
    ~LevelButton() override;

    void updateLevelLabel();
    void updateLevelAnimFillSpeed(int level);
    void updateProgress(bool animated);
    void onArcFilled();
    void announceNextLevel();
    void showLevelUpPopup(int level);

    void onWidgetEvent(engine::TouchPhase phase);
    void onPressStateChangedToNormal() override;
    void onPressStateChangedToPressed() override;
    void onInventorySystemProgressExpChanged() override { updateProgress(true); }
    void onInventorySystemMemoriesLevelChanged(int level) override;
    void onResAnimStarted(eGivenResourceType type) override;
    void onResAnimFinished(eGivenResourceType type) override;
    void onLevelBtnAnimationStarted() override;
    void onWindowOpened(const std::string& windowID) override;
    void onWindowClosed(const std::string& windowID) override;

    std::unique_ptr<CircleProgressBarController> arc_;
    float maxSpeed_ = 1, minSpeed_ = 0.1f, speedDecrease_ = 0;
    bool experienceFlies_ = false, arcFills_ = false;
    std::deque<int> levels_;   // the first is being announced
    bool waitsForArc_ = false; // its popup follows once the ring is full
};
