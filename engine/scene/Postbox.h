#pragma once

#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

#include <functional>
#include <memory>

namespace engine {

// A member through which an object that isn't reference counted posts calls to the main thread: those that have
// not run when the object goes never do. Any thread may post while it lives.
class Postbox {
public:
    Postbox() = default;
    Postbox(const Postbox&) = delete;
    Postbox& operator=(const Postbox&) = delete;

    void post(std::function<void()> function) const {
        if (!Stage::exists()) return;
        Stage::get().scheduler().post([alive = std::weak_ptr(alive_), function = std::move(function)] {
            if (!alive.expired()) function();
        });
    }

private:
    const std::shared_ptr<bool> alive_ = std::make_shared<bool>();
};

} // namespace engine
