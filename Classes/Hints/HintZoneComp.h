#pragma once

#include "Classes/Hints/HintVisualComponentBase.h"
#include "Classes/SceneTools/ContainerNodeAssociator.h"

#include <string>

// Lights a hint zone of the scene up, after a spark has flown there from the hint button.
class HintZoneComp : public HintVisualComponentBase, public ContainerNodeAssociator {
public:
    static engine::RefPtr<HintZoneComp> create() { return engine::RefPtr<HintZoneComp>::adopt(new HintZoneComp); }

    void setHintZoneName(const std::string& name) { zoneName_ = name; }
    void setShowTail(bool show) { showTail_ = show; }
    void setIsRotated(bool rotated) { rotated_ = rotated; }

private:
    HintZoneComp() : HintVisualComponentBase(HINT_COMP_ZONE) {}

    std::string zoneName_;
    bool showTail_ = true, rotated_ = false;
};
