#include "Classes/Nodes/QVParallaxSpine.h"

#include "Classes/Nodes/ParallaxParams.h"
#include "corvel/view/adapters/CreationResource.h"

using engine::RefPtr;

RefPtr<QVParallaxSpine> QVParallaxSpine::createWithBinaryFile(const std::string& skeleton, const std::string& atlas, float scale) {
    const auto animation = engine::make<QVParallaxSpine>();
    animation->loadBinary(skeleton, atlas, scale);
    return animation;
}

namespace {

const NTypeInfo parallaxSpineInfo{
    .type = NT_PARALLAX_SPINE, .name = "QVParallaxSpine", .schema = {NT_PARALLAX_SPINE, NT_SPINE, NT_ANIMATION, NT_BLENDING, NT_NODE},
    .edit = {0, 1, 2, 3}, .save = {0, 1, 2, 3}, .crossTarget = {0, 1, 2, 3},
    .creation = {{PK_RESOURCE, BValue::Vector{RT_SP_ATLAS}, "Atlas", true}, {PK_RESOURCE, BValue::Vector{RT_SP_SKEL}, "Skeleton", true}},
};
const auto parallaxSpineParams =
    parallaxParams({param("juggle_shift", 0.0f, &QVParallaxUnit::setMagneticPosJuggleShift, &QVParallaxUnit::getMagneticPosJuggleShift)});

class NAQVParallaxSpine : public NAGameNode<QVParallaxUnit> {
public:
    NAQVParallaxSpine() : NAGameNode(parallaxSpineInfo, parallaxSpineParams) {}

private:
    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto animation = engine::make<QVParallaxSpine>();
        return loadCreationSkeleton(*animation, creation) ? animation : nullptr;
    }
};
const GameNodeAdapter<NAQVParallaxSpine> parallaxSpineAdapter;

} // namespace
