#include "Classes/Gui/RichText/QVListenerComponent.h"

#include "engine/input/EventDispatcher.h"
#include "engine/scene/Plane.h"
#include "engine/scene/Stage.h"

engine::RefPtr<QVListenerComponent> QVListenerComponent::create(engine::Node& node, const std::string& url, Handler handler) {
    return engine::RefPtr<QVListenerComponent>::adopt(new QVListenerComponent(node, url, std::move(handler)));
}

QVListenerComponent::QVListenerComponent(engine::Node& node, const std::string& url, Handler handler)
    : parent_(&node), url_(url), handler_(std::move(handler)) {
    setName(COMPONENT_NAME);
    touchListener_->onEnded = [this](const engine::Touches& touches, engine::Event&) { onTouchesEnded(touches); };
    engine::Stage::get().events().add(touchListener_, node);
}

QVListenerComponent::~QVListenerComponent() {
    if (touchListener_->isRegistered() && engine::Stage::exists()) engine::Stage::get().events().remove(touchListener_.get());
}

void QVListenerComponent::onTouchesEnded(const engine::Touches& touches) {
    const engine::RefPtr alive(this); // the link may close its own text
    for (const engine::Touch* touch : touches) {
        const auto place = parent_ ? engine::placeOn(*parent_, touch->location) : std::nullopt;
        if (handler_ && place && engine::Rect({}, parent_->getContentSize()).contains(*place)) handler_(url_);
    }
}
