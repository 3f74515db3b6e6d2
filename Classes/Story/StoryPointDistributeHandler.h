#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

// A link of the chain that a reported story point travels before it is recorded. Each link may hold a point back while
// something runs that the story must not interrupt, and lets it travel on when that is over.
// Whoever joins the chain leaves it in its own destructor, so that what it holds travels on.
class StoryPointDistributeHandler {
public:
    using Callback = std::function<void()>;

    // The higher hears of a point earlier; among equals, the newest.
    enum Priority { QuestsPriority, TutorialsPriority, CutscenePriority, TransitionPriority, SceneLogicPriority, CollectiblePriority };

    // Asked exactly once for each point that arrives, so it may act on it.
    virtual bool isStoryPointDelayed(const std::string& point) { return false; }
    virtual ~StoryPointDistributeHandler();
    virtual int getPriority() = 0;

    // A point arrives; the call-back is run behind the last link.
    void handleDistributSotryPointCallback(const std::string& point, Callback callback);
    // Lets one held point travel on, or all in the order of their arrival. Those that arrive meanwhile wait for the next time.
    void distributeStoryPoint(const std::string& point);
    void distributeAllStorypoints();
    // Forgets what is held; the next start completes those points.
    void cleanupDeistributeCallbacks() { heldPoints_.clear(); }

    void setNextHandler(StoryPointDistributeHandler* handler) { nextHandler_ = handler; }
    // Somewhere behind this one, by its priority.
    void pushHandlerToChain(StoryPointDistributeHandler* handler);

private:
    friend class StoryLine;

    struct HeldPoint {
        std::string point;
        Callback callback;
    };

    // Whether a handler is this one or stands behind it.
    bool leadsTo(const StoryPointDistributeHandler* handler) const;
    // Before it is unlinked: holds nothing any more, not even what the released points give rise to.
    void releaseForGood();
    // Answers the new head of this part of the chain.
    StoryPointDistributeHandler* removeHandlerFromChain(StoryPointDistributeHandler* handler);

    std::vector<HeldPoint> heldPoints_;
    StoryPointDistributeHandler* nextHandler_ = nullptr;
    bool leaving_ = false;
    // Whoever hears of a released point may destroy the handler that is releasing it.
    std::shared_ptr<bool> alive_ = std::make_shared<bool>();
};
