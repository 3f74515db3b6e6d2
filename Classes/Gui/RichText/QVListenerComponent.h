#pragma once

#include "engine/input/Events.h"
#include "engine/scene/Node.h"

#include <functional>
#include <string>

// Makes a node of a rich text a link: a tap reports the address, and goes on to whatever else listens, such as the list around the text.
class QVListenerComponent : public engine::Component {
public:
    using Handler = std::function<void(const std::string& url)>;
    static constexpr const char* COMPONENT_NAME = "rich_text_link";

    // The caller adds it to that node.
    static engine::RefPtr<QVListenerComponent> create(engine::Node& node, const std::string& url, Handler handler);

private:
    QVListenerComponent(engine::Node& node, const std::string& url, Handler handler);
    ~QVListenerComponent() override;

    bool isAt(const engine::Vec2& world) const;
    bool onTouchBegan(const engine::Touch& touch);
    void onTouchEnded(const engine::Touch& touch);

    engine::WeakPtr<engine::Node> parent_;
    std::string url_;
    Handler handler_;
    engine::Vec2 placeWhenPressed_;
    engine::RefPtr<engine::TouchListener> touchListener_ = engine::TouchListener::create();
};
