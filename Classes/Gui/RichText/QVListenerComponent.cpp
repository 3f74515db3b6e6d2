#include "Classes/Gui/RichText/QVListenerComponent.h"

#include "Classes/Gui/RichText/WideRichText.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"
#include "engine/ui/ScrollView.h"

engine::RefPtr<QVListenerComponent> QVListenerComponent::create(engine::Node& node, const std::string& url, Handler handler) {
    return engine::RefPtr<QVListenerComponent>::adopt(new QVListenerComponent(node, url, std::move(handler)));
}

QVListenerComponent::QVListenerComponent(engine::Node& node, const std::string& url, Handler handler)
    : parent_(&node), url_(url), handler_(std::move(handler)) {
    setName(COMPONENT_NAME);
    touchListener_->onBegan = [this](engine::Touch& touch, engine::Event&) { return onTouchBegan(touch); };
    touchListener_->onEnded = [this](engine::Touch& touch, engine::Event&) { onTouchEnded(touch); };
    engine::Stage::get().events().add(touchListener_, node);
}

QVListenerComponent::~QVListenerComponent() {
    if (touchListener_->isRegistered() && engine::Stage::exists()) engine::Stage::get().events().remove(touchListener_.get());
}

bool QVListenerComponent::isAt(const engine::Vec2& world) const {
    const auto* text = parent_ ? dynamic_cast<WideRichText*>(parent_->getParent()) : nullptr;
    const auto place = text && text->canBeTouchedAt(world) ? engine::placeOn(*parent_, world) : std::nullopt;
    return place && engine::Rect({}, parent_->getContentSize()).contains(*place);
}

bool QVListenerComponent::onTouchBegan(const engine::Touch& touch) {
    if (!isAt(touch.location)) return false;
    placeWhenPressed_ = parent_->convertToWorldSpace({});
    return true;
}

void QVListenerComponent::onTouchEnded(const engine::Touch& touch) {
    const engine::RefPtr alive(this); // the link may close its own text
    const bool scrolled = parent_ && engine::ScrollView::isScrolling(parent_->convertToWorldSpace({}) - placeWhenPressed_);
    if (handler_ && !scrolled && isAt(touch.location)) handler_(url_);
}
