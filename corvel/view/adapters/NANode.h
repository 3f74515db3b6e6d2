#pragma once

#include "corvel/view/NTableAdapter.h"

// Parameters of the node adapter that others refer to.
enum eNodeParam {
    NP_LAYER, NP_USE_COPACITY, NP_USE_CCOLOR, NP_USE_REARS, NP_SCALE_Y, NP_SCALE_X, NP_POS_Y, NP_POS_X, NP_RPOS_Y, NP_RPOS_X,
    NP_SKEW_Y, NP_SKEW_X, NP_ROTATE_Y, NP_ROTATE_X, NP_TCOLOR_R, NP_TCOLOR_G, NP_TCOLOR_B, NP_OPACITY, NP_ANC_Y, NP_ANC_X,
    NP_CS_HEIGHT, NP_CS_WIDTH, NP_RCS_HEIGHT, NP_RCS_WIDTH, NP_VISIBLE, NP_CREATE,
};

// Where nodes of a type are held unless told otherwise: the default of both anchors.
inline std::map<int, std::map<int, BValue>> heldAt(float anchor) { return {{NT_NODE, {{NP_ANC_Y, anchor}, {NP_ANC_X, anchor}}}}; }

// What every node of a view has: place, size, look and order.
class NANode : public NTableAdapter<engine::Node> {
public:
    static NAdapter* create() { return createAdapter<NANode>(); }
    NANode();

private:
    CreationSchema createCreationSchemaInternal() override { return startSize(9, 9); }
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override { return engine::Node::create(); }

public:
    // A new node starts as a part of the design size.
    static CreationSchema startSize(float widthPart, float heightPart);
};
