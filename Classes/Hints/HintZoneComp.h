#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Hints/HintTail.h"
#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/SceneTools/ContainerNodeAssociator.h"

// Lights a hint zone of the scene up, after a spark has flown there from the hint button.
// The zone is named by setHintZoneName, for the innermost container that has one, or by its container and path.
class HintZoneComp : public HintVisualComponentBase, public engine::NodeExtListener, public ContainerNodeAssociator, public HintTailListener,
                     public AudioProvider {
public:
    static engine::RefPtr<HintZoneComp> create(const std::string& zoneName = {});

    void setHintZoneName(const std::string& name) { zoneName_ = name; }
    void setShowTail(bool show) { showTail_ = show; }
    // For a zone on something that has moved aside since the scene was built.
    void setShift(float x) { shift_ = x; }
    // While the spark flies.
    void setScreenTouchesLockedWhileHint(bool locked) { locksTouches_ = locked; }
    // For test robots: something is to be dropped there.
    void setIsRotated(bool rotated) { rotated_ = rotated; }

    Ptr doVisualPreparation() override;

private:
    HintZoneComp();

    void onStartExecuting() override;
    void onTailReachEndPos() override { runHintZoneAction(); }
    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onCleanup() override;

    // Built when first asked for; null where the scene has none.
    engine::Node* getHintZoneNode();
    void createHintZoneNode();
    void setHintZoneNodeNewPositionWithParallax(engine::Node& node) const;
    void runHintZoneAction();
    void removeHintZoneNode();
    void lockScreenTouches();
    void unlockScreenTouches();

    std::string zoneName_;
    float shift_ = 0;
    bool showTail_ = true, locksTouches_ = false, rotated_ = false;
    engine::WeakPtr<engine::Node> zone_, lockedContainer_;
};
