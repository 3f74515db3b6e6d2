#pragma once

#include "corvel/files/BResourceManager.h"
#include "engine/render/SpriteFrame.h"

// What a node's creation value says about one of its files: {"res_id": ..., "frame_id": ...} under the entry's name.

// Null where the value names no known resource.
const sResourceInfo* getCreationResource(const BValue& creation, const char* entry);
bool hasCreationFrame(const BValue& creation, const char* entry);
// Loads the resource as a texture pack first; null where it has no such frame.
engine::SpriteFrame* loadCreationFrame(const BValue& creation, const char* entry, const sResourceInfo& pack);
