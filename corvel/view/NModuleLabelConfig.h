#pragma once

#include "corvel/text/BLabelConfig.h"
#include "engine/scene/Node.h"

#include <optional>

// Ties a text on the screen to its label configuration, and puts that of another language in its place.
class NModuleLabelConfig : public engine::NodeModule {
public:
    ~NModuleLabelConfig() override;

    const std::string& getLabelConfigID() const { return id_; }
    // Null until the first binding.
    const sLabelConfig* getLabelConfig() const { return config_ ? &*config_ : nullptr; }
    // The first time the node has just been made from it; later the node takes over text and font.
    void setupLabelConfig(const std::string& id, const sLabelConfig& config);
    void applyLabelConfigParams();

private:
    // A copy: the string manager's own goes with every change of language.
    std::optional<sLabelConfig> config_;
    std::string id_, fontId_; // fontId_: as the label last got it
};
