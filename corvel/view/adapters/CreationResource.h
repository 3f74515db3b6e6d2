#pragma once

#include "corvel/files/BResourceManager.h"
#include "corvel/view/NAdapter.h"
#include "engine/render/SpriteFrame.h"

// What a node's creation value says about one of its files: {"res_id": ..., "frame_id": ...} under the entry's name.

// The entry of a picture, in a creation schema.
inline CreationParamInfo picturesOf(const char* entry, bool required) { return {PK_RESOURCE, BValue::Vector{RT_TEX, RT_TEX_PACK}, entry, required}; }

// Null where the value names no known resource.
const sResourceInfo* getCreationResource(const BValue& creation, const char* entry);
bool hasCreationFrame(const BValue& creation, const char* entry);
// Loads the resource as a texture pack first; null where it has no such frame.
engine::SpriteFrame* loadCreationFrame(const BValue& creation, const char* entry, const sResourceInfo& pack);
