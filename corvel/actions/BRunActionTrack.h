#pragma once

#include "engine/actions/Action.h"
#include "engine/scene/Node.h"

#include <string>

// Plays a named track of a node, mostly of another than its own, and lasts as long as that.
class BRunActionTrack : public engine::IntervalAction {
public:
    // Null where the node has no such track.
    static engine::RefPtr<BRunActionTrack> create(const std::string& track, engine::Node* node);
    bool initWithActionTrack(const std::string& track, engine::Node* node);
    // Starts the track at once, without steps.
    virtual void execute();

    engine::RefPtr<engine::Action> clone() const override;
    // Tracks don't run backwards.
    engine::RefPtr<engine::Action> reverse() const override { return clone(); }
    bool isDone() const override { return !trackAction_ || !trackNode_ || trackAction_->isDone(); }
    void startWithTarget(engine::Node* target) override;
    void stop() override;
    void update(double progress) override;
    double getElapsed() const override { return ownElapsed_; }
    void setElapsed(double seconds) override { ownElapsed_ = seconds; }
    void setTimeScale(float scale) override;

private:
    bool build();

    std::string track_;
    engine::WeakPtr<engine::Node> trackNode_;
    engine::RefPtr<engine::Action> trackAction_;
    double ownElapsed_ = 0;
};
