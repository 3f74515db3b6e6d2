#pragma once

#include "Classes/Story/Goal.h"
#include "corvel/value/BValue.h"

#include <string>
#include <vector>

enum eHintType { HT_NONE, HT_COMPONENTS_COMPOSITE, HT_SCENE_LOGIC };

// One step that a hint can show.
struct sHintInfo {
    std::string id, metricID = "01";
    eHintType type = HT_NONE;
    BValue params;
};

// A place where the story goes on, between its two conditions, and the steps that it takes there.
struct sInterestPoint {
    std::string id, sceneID, closeupID, metricID = "0001";
    Goal enablingCondition, disablingCondition;
    std::vector<sHintInfo> hints;
};
