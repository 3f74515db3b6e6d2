#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Node.h"
#include "engine/scene/Protocols.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonReader.h"

#include <memory>

namespace engine {

// Draws a skeleton whose origin is the node's own. Who derives from it moves the skeleton and may have its say about
// every slot. After a failed load the node is empty: it has no skeleton and draws nothing.
class SkeletonRenderer : public Node, public BlendProtocol {
public:
    static RefPtr<SkeletonRenderer> create() { return make<SkeletonRenderer>(); }
    bool init() override;

    // --- Loading. The scale multiplies every length. False, with the reason kept and logged, where a file is missing
    // or damaged.
    bool loadData(RefPtr<const SkeletonData> data);
    bool loadJson(std::string_view path, RefPtr<SkeletonAtlas> atlas, float scale = 1);
    bool loadJson(std::string_view path, std::string_view atlasPath, float scale = 1);
    bool loadBinary(std::string_view path, RefPtr<SkeletonAtlas> atlas, float scale = 1);
    bool loadBinary(std::string_view path, std::string_view atlasPath, float scale = 1);
    // Empty after a successful load.
    const std::string& getLoadError() const { return error_; }

    // Null without a successful load.
    Skeleton* getSkeleton() const { return skeleton_.get(); }
    SkeletonAtlas* getAtlas() const { return skeleton_ ? skeleton_->getData().atlas.get() : nullptr; }

    void setTimeScale(float scale) { timeScale_ = scale; }
    float getTimeScale() const { return timeScale_; }
    // Moves the skeleton's clock on.
    void update(float seconds) override;
    void onEnter() override;

    // Of all slots that have no blending of their own.
    void setBlendFunc(const BlendFunc& blend) override { blend_ = blend; }
    const BlendFunc& getBlendFunc() const override { return blend_; }

    void draw(Renderer& renderer, const Mat4& transform) override;

    // --- Asked for every slot in every frame, from the back to the front and in this order
    virtual bool isSlotVisible(const std::string& slotName);
    // Pictures only. Vertices that aren't as many as those of the attachment shown now are not used.
    virtual const AttachmentVertices* getSlotAttachmentVertices(const SkeletonSlot* slot);
    virtual void fillSlotColor4F(const SkeletonSlot* slot, Color4F& color);
    virtual ProgramState* getSlotGLProgramState(const SkeletonSlot* slot);
    // For those who derive from this node; drawing doesn't use it.
    virtual SpriteFrame* getSlotSpriteFrame(const SkeletonSlot* slot) { return nullptr; }

protected:
    ~SkeletonRenderer() override = default;

    // Called whenever a skeleton has been loaded.
    virtual void initialize() { scheduleUpdate(); }

private:
    RefPtr<SkeletonAtlas> loadAtlas(std::string_view path);
    bool take(std::string_view path, SkeletonFile file);
    bool fail(std::string_view path, const std::string& reason);
    void drawSlot(Renderer& renderer, const Mat4& transform, const SkeletonSlot& slot);

    std::unique_ptr<Skeleton> skeleton_;
    std::string error_;
    float timeScale_ = 1;
    BlendFunc blend_;
};

} // namespace engine
