#include "Classes/MiniGames/Lab/MGFoodSamples.h"

#include "Classes/SceneTools/SceneHelper.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/core/Text.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>

using namespace sessions;
using engine::Node;

namespace {

const std::string keyPointID = "KEYPOINT_STATIC";

// The pattern's other children are its grid and its glow.
bool isKeyPoint(const Node& node) { return node.getName().find("pattern_") == std::string::npos; }

void showKeyPoints(Node& owner, const MGFoodSamples::KeyPoints& shown) {
    for (const auto& child : owner.getChildren()) {
        if (!isKeyPoint(*child)) continue;
        const bool isShown = std::ranges::count(shown, child->getName()) > 0;
        child->setVisible(isShown);
        child->setCustomID(isShown ? keyPointID : "");
    }
}

void runPatternTrack(Node& keyPoint, const std::string& track) {
    keyPoint.stopAllActions();
    views().playActionTrack(&keyPoint, track);
}

int numberOf(const Node& node) { return engine::toInt(std::string_view(node.getName()).substr(node.getName().rfind('_') + 1)); }
std::string mergerKey(const Node& merger) { return "MRG_" + std::to_string(numberOf(merger)); }

} // namespace

// --- Setting a stage up

// All key points look like the first; they keep what other tracks they have.
void MGFoodSamples::createPatternNodesTracks() {
    const NModuleActionTracks* first = BGDHelper::getModuleActionTracks(pattern_->getChildByName("1_1"), false);
    if (!first) return;
    for (const auto& child : pattern_->getChildren()) {
        if (!isKeyPoint(*child)) continue;
        for (const char* track : {"default", "correct", "incorrect"})
            if (const BGDTrack* actions = first->getTrackActions(track)) BGDHelper::getModuleActionTracks(child.get(), true)->addActionTrack(track, *actions);
    }
}

void MGFoodSamples::prepareNextStage() {
    initPatternNode(stages_[stage_]);
    createSamplesNodes(stages_[stage_]);
    initSamplesPanel(false);
    if (panel_) panel_->jumpToTop();
    updateSamplesPanelArrows();
}

void MGFoodSamples::initPatternNode(const sStage& stage) {
    showKeyPoints(*pattern_, stage.pattern);
    for (const auto& child : pattern_->getChildren())
        if (child->getCustomID() == keyPointID) runPatternTrack(*child, "default");
}

void MGFoodSamples::createSamplesNodes(const sStage& stage) {
    panelSamples_.clear();
    if (!panel_) return;
    for (const auto& child : Node::Children(panel_->getChildren()))
        if (child->getName().find("sample_") != std::string::npos) child->removeFromParent();
    for (const KeyPoints& keyPoints : stage.samples) {
        Node* sample = build("samples_panel/sample_", panel_);
        if (!sample) return;
        panelSamples_.push_back(sample);
        sample->setName(getSampleName(static_cast<int>(panelSamples_.size())));
        for (const auto& child : sample->getChildren()) child->setVisible(false);
        showKeyPoints(*sample, keyPoints);
        show(sample->getChildByName("chain_small"));
        sampleHeight_ = sample->getBoundingBox().size.height;
    }
}

void MGFoodSamples::restoreModeSamplesPositions() {
    for (Node* merger : mergers_) {
        Node* sample = panel_ ? panel_->getChildByName(getSampleName(Saved<int>{mergerKey(*merger).c_str()})) : nullptr;
        if (!sample) continue;
        placeSampleToMerger(*merger, *sample);
        onSampleDrop(*sample);
    }
    restored_ = true;
}

// --- Merging

void MGFoodSamples::saveMerger(const Node& merger, const Node* sample) const { Saved<int>{mergerKey(merger).c_str()}.set(sample ? numberOf(*sample) : 0); }

void MGFoodSamples::placeSampleToMerger(Node& merger, Node& sample) {
    BCommonHelper::changeParentNode(&sample, &merger);
    std::erase(panelSamples_, &sample);
    sample.setPosition(middleOf(merger.getContentSize()));
    sample.setVisible(true);
    saveMerger(merger, &sample);
}

// A sample that lies there already changes places with the dragged one.
bool MGFoodSamples::placeSampleToMergerByTouch(const Vec2& world) {
    const auto found = std::ranges::find_if(mergers_, [&](const Node* merger) { return merger != sourceMerger_ && isOver(*merger, world); });
    if (solved_ || found == mergers_.end()) return false;
    Node& merger = **found;
    if (merger.getChildren().empty()) {
        std::erase(panelSamples_, dragNode_);
        initSamplesPanel(true);
    } else if (Node* displaced = merger.getChildren().front().get(); sourceMerger_) {
        placeSampleToMerger(*sourceMerger_, *displaced);
        onSampleDrop(*displaced);
    } else {
        std::ranges::replace(panelSamples_, dragNode_, displaced);
        displaced->setOpacity(255);
        SceneHelper::changeParentNodeWithPositionRecalc(displaced, root_);
        playSampleFlyBackSamplesPanel(*displaced);
    }
    placeSampleToMerger(merger, *dragNode_);
    return true;
}

void MGFoodSamples::onSampleDrop(Node& sample) {
    sample.setOpacity(0); // its points stay
    completeTutorial();
    const Judgement judgement = updatePattern();
    if (judgement == Judgement::Wrong && restored_) wrongPatterns.set(wrongPatterns + 1);
    if (judgement != Judgement::Solved) return;
    solved_ = true;
    setBusy(true);
    runAfter(0.6f, [this] { checkIsWin(); });
    if (restored_) playSound("FS_CORRECT");
}

MGFoodSamples::Judgement MGFoodSamples::updatePattern() {
    std::map<std::string, int> merged;
    bool allMergersFilled = true, matches = true;
    for (const Node* merger : mergers_) {
        allMergersFilled &= merger->getChildren().size() == 1;
        for (const auto& sample : merger->getChildren())
            for (const auto& point : sample->getChildren()) merged[point->getName()] += point->getCustomID() == keyPointID;
    }
    for (const auto& point : pattern_->getChildren()) {
        if (!isKeyPoint(*point)) continue;
        const int shown = merged[point->getName()], wanted = point->getCustomID() == keyPointID;
        matches &= shown == wanted;
        runPatternTrack(*point, shown == 0 ? "default" : shown == wanted ? "correct" : "incorrect");
    }
    return !allMergersFilled ? Judgement::Incomplete : matches ? Judgement::Solved : Judgement::Wrong;
}
