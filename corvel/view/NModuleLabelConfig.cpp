/*
 * Keeps a label or rich text in line with its configuration. The first setup only records it,
 * later ones change the node. Extra parameters aren't part of that: applyLabelConfigParams sends
 * them through the adapters in a separate call.
 */
#include "corvel/view/NModuleLabelConfig.h"

#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BRichText.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "engine/text/Label.h"

using engine::Label;

namespace {

BStringManager* strings() { return BGameManager::getInstance()->getStringManager(); }

// Size, width and spacing stay as the view gave them.
void changeFont(Label& label, const sLabelConfig& config) {
    const std::string file = BStringManager::getFontPath(config.fontId);
    if (config.type == LT_TTF_FONT) {
        engine::TrueTypeFont font = label.getTrueTypeFont();
        font.file = file;
        label.setFont(font);
    } else {
        label.setFont(engine::BitmapFont{file, label.getBitmapFont().size, {}});
    }
}

} // namespace

NModuleLabelConfig::~NModuleLabelConfig() {
    if (strings()) strings()->unhandleLabel(this);
}

void NModuleLabelConfig::setupLabelConfig(const std::string& id, const sLabelConfig& config) {
    if (!config_) {
        // Later setups compare against this id to see whether the font must change.
        fontId_ = config.fontId;
    } else {
        // Leaving here, or for a node of another type, keeps the old configuration and id, so the
        // record never runs ahead of the screen.
        if (!strings()) return;
        if (auto* label = dynamic_cast<Label*>(getTargetNode())) {
            // If both languages use the same font id, only the string is replaced.
            if (config.fontId != fontId_) changeFont(*label, config);
            label->setString(strings()->getString(config.stringId));
            fontId_ = config.fontId;
        } else if (auto* text = dynamic_cast<BRichText*>(getTargetNode())) {
            text->setLabelConfig(config);
            text->rebuildText();
        } else {
            return;
        }
    }
    config_ = config;
    id_ = id;
}

void NModuleLabelConfig::applyLabelConfigParams() {
    const BGDManager* views = BGameManager::getInstance()->getBGDManager();
    if (!getTargetNode() || !config_ || !views) return;
    for (const auto& [type, params] : config_->params) {
        NAdapter* adapter = views->getAdapter(BGDHelper::getNodeTypeID(type), type);
        // Parameters are grouped by adapter type, but all are set on this one node. One that its
        // adapter refuses is passed over and the rest still apply.
        for (const auto& [id, value] : params) adapter->setParam(id, value, getTargetNode());
    }
}
