#pragma once

#include "corvel/files/BResourceManager.h"
#include "corvel/view/NAdapter.h"
#include "engine/render/Sprite.h"

class BSpineAnimation;

// What a node's creation value says about one of its files: {"res_id": ..., "frame_id": ...} under the entry's name.

// The entry of a picture, in a creation schema.
inline CreationParamInfo picturesOf(const char* entry, bool required) { return {PK_RESOURCE, BValue::Vector{RT_TEX, RT_TEX_PACK}, entry, required}; }

// Null where the value names no known resource.
const sResourceInfo* getCreationResource(const BValue& creation, const char* entry);
bool hasCreationFrame(const BValue& creation, const char* entry);
// Loads the resource as a texture pack first; null where it has no such frame.
engine::SpriteFrame* loadCreationFrame(const BValue& creation, const char* entry, const sResourceInfo& pack);

// For nodes of every kind that is made from a picture or a skeleton, the game's too. They fill a new node; false where
// the value names something that isn't there, and the node is of no use.
// A text is the name of a file; a value that is neither text nor map leaves the sprite empty.
bool showCreationPicture(engine::Sprite& sprite, const BValue& creation, const char* entry = "Texture");
// Takes the skeleton's size and its first animation.
bool loadCreationSkeleton(BSpineAnimation& skeleton, const BValue& creation);
