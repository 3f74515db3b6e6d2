#pragma once

#include "engine/scene/Node.h"

// Ties a text to its label configuration.
class NModuleLabelConfig : public engine::NodeModule {
public:
    void applyLabelConfigParams() {}
};
