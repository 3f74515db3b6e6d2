#pragma once

#include "engine/input/Events.h"
#include "engine/scene/Node.h"

#include <functional>
#include <string>

// Makes a node a link: every finger that is lifted over it reports the address, and goes on to whatever else listens.
class QVListenerComponent : public engine::Component {
public:
    using Handler = std::function<void(const std::string& url)>;
    static constexpr const char* COMPONENT_NAME = "rich_text_link";

    // The caller adds it to that node.
    static engine::RefPtr<QVListenerComponent> create(engine::Node& node, const std::string& url, Handler handler);

private:
    QVListenerComponent(engine::Node& node, const std::string& url, Handler handler);
    ~QVListenerComponent() override;

    void onTouchesEnded(const engine::Touches& touches);

    engine::WeakPtr<engine::Node> parent_;
    std::string url_;
    Handler handler_;
    engine::RefPtr<engine::AllTouchesListener> touchListener_ = engine::AllTouchesListener::create();
};
