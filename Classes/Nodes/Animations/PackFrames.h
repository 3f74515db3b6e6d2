#pragma once

#include "Classes/Nodes/GameAdapters.h"
#include "corvel/files/BResourceManager.h"
#include "engine/render/SpriteFrame.h"

// For nodes that are made of all the frames of one texture pack.

struct sPackFrame {
    std::string name;
    engine::RefPtr<engine::SpriteFrame> frame;
};

// In the pack's order; empty where there is no such pack. As long as they are held, the pack's picture is.
std::vector<sPackFrame> loadPackFrames(const std::string& resourceID);

// The adapter of such a node, which is made by its create(resource id).
template <class Target> class NAPackNode : public NAGameNode<Target> {
protected:
    NAPackNode(const NTypeInfo& info, const std::vector<NParam<Target>>& params, const char* entry) : NAGameNode<Target>(info, params), entry_(entry) {}

private:
    CreationSchema createCreationSchemaInternal() override {
        const BValue::IntMap size{{NP_CS_WIDTH, 500.0f}, {NP_CS_HEIGHT, 100.0f}};
        return {{PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, entry_, true}, {PK_PARAMS, BValue::IntMap{{NT_NODE, size}}, "Node Params", false}};
    }
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override { return Target::create(creation.at(entry_).at("res_id").getString()); }

    const char* entry_;
};
