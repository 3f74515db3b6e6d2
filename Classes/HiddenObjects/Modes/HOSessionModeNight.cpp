#include "Classes/HiddenObjects/Modes/HOSessionModeNight.h"

#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

using engine::Size;
using engine::Stage;
using engine::Touch;
using engine::Vec2;

namespace {

constexpr int nightZOrder = 100000;
constexpr float glideTime = 0.3f;
constexpr float litReach = 0.9f, slideThreshold = 0.2f; // in sizes of the light

} // namespace

HOSessionModeNight::~HOSessionModeNight() {
    if (touchListener_ && Stage::exists()) Stage::get().events().remove(touchListener_.get());
}

void HOSessionModeNight::onHOSessionOpened(HOSessionLogic* logic) {
    HOSessionModeWords::onHOSessionOpened(logic);
    GameSession* session = logic ? logic->getSession() : nullptr;
    const auto layer = session ? HONightLayer::create(session->getContentSize()) : nullptr;
    if (!layer) return;
    nightLayer_ = layer;
    layer->setLightSize(layer->getContentSize().width / 5);
    session->addChild(layer, nightZOrder);

    touchListener_ = engine::TouchListener::create();
    touchListener_->onBegan = [this](Touch& touch, engine::Event&) { return onNightLayerTouchBegan(touch), true; };
    touchListener_->onMoved = [this](Touch& touch, engine::Event&) { onNightLayerTouchMoved(touch); };
    Stage::get().events().add(touchListener_, *layer);

    const Size& size = layer->getContentSize();
    layer->setLightPosition(correctShaderPos({size.width * 0.5f, size.height * 0.55f}));
    layer->setLightPrevPosition(layer->getLightPosition());
}

float HOSessionModeNight::lightSize() const { return nightLayer_->getLightSize() * nightLayer_->getScale(); }

Vec2 HOSessionModeNight::lightOffset() const { return nightLayer_->getContentSize().height == 640 ? Vec2(-0.25f, 0.9f) : Vec2(-0.2f, 0.72f); }

Vec2 HOSessionModeNight::correctShaderPos(const Vec2& position) const {
    const Size& size = nightLayer_->getContentSize();
    const Vec2 margin = -lightOffset() * nightLayer_->getLightSize();
    return {std::clamp(position.x, margin.x, size.width + margin.x), std::clamp(position.y, margin.y, size.height + margin.y)};
}

void HOSessionModeNight::onNightLayerTouchBegan(const Touch& touch) {
    sliding_ = false;
    touchListener_->setSwallowing(onTap(touch.location));
}

void HOSessionModeNight::onNightLayerTouchMoved(const Touch& touch) {
    if (sliding_) onSlide(touch.location);
    else sliding_ = placeOf(touch.location).distance(lastTouchPos_) > slideThreshold * lightSize();
}

// By the place itself: what lies near an edge would else count as lit by a light that is far from it.
bool HOSessionModeNight::isLit(const Vec2& location) const {
    return !nightLayer_ || nightLayer_->convertToNodeSpace(location).distance(nightLayer_->getLightPosition()) <= litReach * lightSize();
}

bool HOSessionModeNight::onTap(const Vec2& location) {
    lastTouchPos_ = placeOf(location);
    if (isLit(location)) return false;
    nightLayer_->runToPosition(glideTime, lastTouchPos_ + lightOffset() * lightSize());
    return true;
}

void HOSessionModeNight::onSlide(const Vec2& location) { nightLayer_->setLightPosition(placeOf(location) + lightOffset() * lightSize()); }
