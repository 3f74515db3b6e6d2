#pragma once

#include "Classes/SceneTools/SceneCurtainListener.h"
#include "engine/ui/Layout.h"

// Black over the whole screen, behind which a scene is changed. No tap gets through until it has faded out.
class SceneCurtain : public engine::Layout {
public:
    static engine::RefPtr<SceneCurtain> create() { return engine::make<SceneCurtain>(); }

    void setSceneCurtainListener(SceneCurtainListener* listener) { listener_ = listener; }
    void setRemoveFromParentAfterFinish(bool remove) { removeAfterFinish_ = remove; }
    const std::string& getCurtainID() const { return info_.curtainID; }

    void runCurtainCycle(const sSceneCutainShowInfo& info);
    // It stays after its hold, until runCurtainFadeOutAction; for this cycle only.
    void setFadeOutDelayed() { fadeOutDelayed_ = true; }
    bool isFadeOutDelayed() const { return fadeOutDelayed_; }
    void runCurtainFadeOutAction();

private:
    enum class Phase { Gone, FadingIn, Holding, FadingOut };

    void runPhase(Phase phase, engine::RefPtr<engine::FiniteTimeAction> action, void (SceneCurtain::*next)());
    void onBackgroundFadeInActionFinish();
    void onBackgroundDelayComplete();
    void onBackgroundFadeOutActionFinish();
    void showText();
    void tell(void (SceneCurtainListener::*heard)(const std::string&));

    sSceneCutainShowInfo info_;
    SceneCurtainListener* listener_ = nullptr;
    Phase phase_ = Phase::Gone;
    bool fadeOutDelayed_ = false, removeAfterFinish_ = false;
};
