#include "Classes/Nodes/Animations/QVCloudAnimation.h"

#include "Classes/Nodes/Animations/PackFrames.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/core/Random.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <cmath>

using engine::Node;

namespace {
float somewhereBetween(float from, float to) { return std::lerp(from, to, engine::randomFloat()); }
}

QVCloudAnimation::QVCloudAnimation() = default;
QVCloudAnimation::~QVCloudAnimation() = default;

engine::RefPtr<QVCloudAnimation> QVCloudAnimation::create(const std::string& resourceID) { return engine::make<QVCloudAnimation>(resourceID); }

bool QVCloudAnimation::init(const std::string& resourceID) {
    images_ = loadPackFrames(resourceID);
    return !images_.empty();
}

void QVCloudAnimation::setContentSize(const engine::Size& size) {
    Node::setContentSize(size);
    reinitCloudAnimation();
}

void QVCloudAnimation::pause() {
    Node::pause();
    for (const auto& cloud : getChildren()) cloud->pause();
}

void QVCloudAnimation::resume() {
    Node::resume();
    for (const auto& cloud : getChildren()) cloud->resume();
}

void QVCloudAnimation::reinitCloudAnimation() {
    stop();
    if (getContentSize().width > 0 && getContentSize().height > 0) preinitCloudAnimation();
}

// A cloud in the one half sends the next towards the other.
void QVCloudAnimation::preinitCloudAnimation() {
    float x = 0;
    for (int i = 0; i < count_; ++i) {
        Node& cloud = createCloud();
        const auto [entry, exit] = pathOf(cloud);
        x = x < exit + std::abs(entry - exit) / 2 ? somewhereBetween(std::max(x, exit), entry) : somewhereBetween(exit, std::min(x, entry));
        launch(cloud, x);
    }
}

// One of those that are seen least; a cloud bears its image's index as its tag.
size_t QVCloudAnimation::getRandCloudIdx() const {
    std::vector<long> uses;
    for (size_t image = 0; image < images_.size(); ++image) uses.push_back(std::ranges::count(getChildren(), static_cast<int>(image), &Node::getTag));
    const long fewest = std::ranges::min(uses);
    std::vector<size_t> rarest;
    for (size_t image = 0; image < uses.size(); ++image)
        if (uses[image] == fewest) rarest.push_back(image);
    return rarest[engine::randomInt(0, static_cast<int>(rarest.size()) - 1)];
}

Node& QVCloudAnimation::createCloud() {
    const size_t image = getRandCloudIdx();
    const auto cloud = engine::Sprite::createWithFrame(images_[image].frame);
    const engine::Size sky = getContentSize(), whole = cloud->getContentSize();
    const engine::Size size = whole / std::max({1.0f, whole.width / sky.width, whole.height / sky.height});
    cloud->setContentSize(size);
    cloud->setPositionY(somewhereBetween(size.height / 2, sky.height - size.height / 2));
    if (crossFade_) cloud->setOpacity(0);
    addChild(cloud, 0, static_cast<int>(image));
    return *cloud;
}

QVCloudAnimation::Path QVCloudAnimation::pathOf(const Node& cloud) const {
    const float left = -cloud.getContentSize().width / 2, right = getContentSize().width - left;
    return direction_ == eQVCloudAnimationDirection::LEFT ? Path{right, left} : Path{left, right};
}

void QVCloudAnimation::launch(Node& cloud, float x) {
    const auto [entry, exit] = pathOf(cloud);
    const float crossing = moveTime_ + (moveTimeDelta_ > 0 ? somewhereBetween(-moveTimeDelta_, moveTimeDelta_) : 0);
    const float seconds = std::max({crossing * (x - exit) / (entry - exit), moveTime_ / 2, 0.01f});
    cloud.setPositionX(x);
    if (crossFade_) cloud.runAction(engine::sequence(engine::fadeIn(seconds / 2), engine::fadeOut(seconds / 2)));
    cloud.runAction(engine::sequence(engine::moveTo(seconds, {exit, cloud.getPositionY()}), engine::callWithNode([this](Node& left) { onCloudFinishMovement(left); })));
}

// The next is chosen while this one still counts, and so looks different.
void QVCloudAnimation::onCloudFinishMovement(Node& cloud) {
    Node& next = createCloud();
    launch(next, pathOf(next).entry);
    cloud.removeFromParent();
}

// --- In views

namespace {

using Clouds = QVCloudAnimation;

const NTypeInfo cloudsInfo{
    .type = NT_CLOUD_ANIMATION, .name = "QVCloudAnimation", .schema = {NT_CLOUD_ANIMATION, NT_NODE},
    .edit = {0, 1, 2, 3, 4}, .save = {0, 1, 2, 3, 4}, .crossTarget = {0, 1, 2, 3, 4},
};
const std::vector<NParam<Clouds>> cloudsParams{
    param("clouds_count", 5, &Clouds::setCloudsCount, &Clouds::getCloudsCount),
    listParam("clouds_dir", eQVCloudAnimationDirection::LEFT, &Clouds::setCloudsDirection, &Clouds::getCloudsDirection, {{"LEFT", 0}, {"RIGHT", 1}}),
    param("move_time", 10.0f, &Clouds::setMoveTime, &Clouds::getMoveTime),
    param("move_delta", 5.0f, &Clouds::setMoveTimeDelta, &Clouds::getMoveTimeDelta),
    param("cross_fade", false, &Clouds::setIsUseCrossFade, &Clouds::isUseCrossFade),
};

class NAQVCloudAnimation : public NAPackNode<Clouds> {
public:
    NAQVCloudAnimation() : NAPackNode(cloudsInfo, cloudsParams, "Clouds Pack") {}
};
const GameNodeAdapter<NAQVCloudAnimation> cloudsAdapter;

} // namespace
