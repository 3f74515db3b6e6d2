#include "Classes/Story/StoryPointDistributeHandler.h"

#include "Classes/Story/StoryLine.h"

#include <algorithm>
#include <utility>

StoryPointDistributeHandler::~StoryPointDistributeHandler() {
    cleanupDeistributeCallbacks();
    StoryLine::getInstance().removeDistributeSPHandlerFromChain(this);
}

void StoryPointDistributeHandler::handleDistributSotryPointCallback(const std::string& point, Callback callback) {
    // Held before the question, since answering may already release it.
    heldPoints_.push_back({point, std::move(callback)});
    const std::weak_ptr alive = alive_;
    const bool held = !leaving_ && isStoryPointDelayed(point);
    if (!held && !alive.expired()) distributeStoryPoint(point);
}

void StoryPointDistributeHandler::distributeStoryPoint(const std::string& point) {
    const auto found = std::ranges::find(heldPoints_, point, &HeldPoint::point);
    if (found == heldPoints_.end()) return;
    HeldPoint held = std::move(*found);
    heldPoints_.erase(found);
    if (nextHandler_) nextHandler_->handleDistributSotryPointCallback(held.point, std::move(held.callback));
    else held.callback();
}

void StoryPointDistributeHandler::distributeAllStorypoints() {
    const std::weak_ptr alive = alive_;
    for (const HeldPoint& held : std::vector(heldPoints_))
        if (!alive.expired()) distributeStoryPoint(held.point);
}

void StoryPointDistributeHandler::pushHandlerToChain(StoryPointDistributeHandler* handler) {
    if (!handler) return;
    if (nextHandler_ && nextHandler_->getPriority() > handler->getPriority()) return nextHandler_->pushHandlerToChain(handler);
    handler->nextHandler_ = std::exchange(nextHandler_, handler);
}

bool StoryPointDistributeHandler::leadsTo(const StoryPointDistributeHandler* handler) const {
    return this == handler || (nextHandler_ && nextHandler_->leadsTo(handler));
}

void StoryPointDistributeHandler::releaseForGood() {
    leaving_ = true;
    distributeAllStorypoints();
}

StoryPointDistributeHandler* StoryPointDistributeHandler::removeHandlerFromChain(StoryPointDistributeHandler* handler) {
    if (this == handler) {
        leaving_ = false;
        return std::exchange(nextHandler_, nullptr);
    }
    if (nextHandler_) nextHandler_ = nextHandler_->removeHandlerFromChain(handler);
    return this;
}
