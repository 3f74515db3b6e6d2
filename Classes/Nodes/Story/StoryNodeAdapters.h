/*
 * Gives story nodes their goal parameters and the templates that create them from a picture or a
 * skeleton. Each template makes the node first and then loads into it.
 */
#pragma once

#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Nodes/Story/StoryGate.h"
#include "corvel/view/adapters/CreationResource.h"

// What the adapters of the story's nodes share.

// The first two parameters of every gated node.
inline auto enableGoalParam() { return param("enable_sp", "", &StoryGate::setEnableGoalExpression, &StoryGate::getEnableGoalExpression); }
inline auto disableGoalParam() { return param("disable_sp", "", &StoryGate::setDisableGoalExpression, &StoryGate::getDisableGoalExpression); }

inline CreationSchema skeletonFiles() {
    return {{PK_RESOURCE, BValue::Vector{RT_SP_ATLAS}, "Atlas", true}, {PK_RESOURCE, BValue::Vector{RT_SP_SKEL}, "Skeleton", true}};
}

// The inherited constructor lets each adapter pass its own type info and parameter table.
template <class Picture> class NAStoryPicture : public NAGameNode<Picture> {
protected:
    using NAGameNode<Picture>::NAGameNode;

    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto node = engine::make<Picture>();
        // If the picture can't be shown, the result is null and the new node goes with its last
        // reference.
        return showCreationPicture(*node, creation) ? node : nullptr;
    }
};

// Works like NAStoryPicture, but centres the anchor before the skeleton is loaded.
template <class Skeleton> class NAStorySkeleton : public NAGameNode<Skeleton> {
protected:
    using NAGameNode<Skeleton>::NAGameNode;

    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto node = engine::make<Skeleton>();
        node->setAnchorPoint({0.5f, 0.5f});
        return loadCreationSkeleton(*node, creation) ? node : nullptr;
    }
};
