#pragma once

#include "engine/scene/Node.h"

struct sPackFrame;

// Where the clouds go. Numbered as views store them.
enum class eQVCloudAnimationDirection { LEFT, RIGHT };

// Fills its rectangle with clouds that drift across it, its children; for each that leaves, another one enters.
// They are the frames of a texture pack, all used equally often. Every change starts it afresh.
class QVCloudAnimation : public engine::Node {
public:
    // Null for a pack without frames.
    static engine::RefPtr<QVCloudAnimation> create(const std::string& resourceID);
    QVCloudAnimation();
    bool init(const std::string& resourceID);

    void play() { reinitCloudAnimation(); }
    void stop() { removeAllChildren(); }
    void reinitCloudAnimation();

    void setCloudsCount(int count) { change(count_, count); }
    int getCloudsCount() const { return count_; }
    void setCloudsDirection(eQVCloudAnimationDirection direction) { change(direction_, direction); }
    eQVCloudAnimationDirection getCloudsDirection() const { return direction_; }
    // Seconds for the whole way, give or take the delta.
    void setMoveTime(float seconds) { change(moveTime_, seconds); }
    float getMoveTime() const { return moveTime_; }
    void setMoveTimeDelta(float seconds) { change(moveTimeDelta_, seconds); }
    float getMoveTimeDelta() const { return moveTimeDelta_; }
    // A cloud fades in for the first half of its way, and out for the second.
    void setIsUseCrossFade(bool use) { change(crossFade_, use); }
    bool isUseCrossFade() const { return crossFade_; }

    void setContentSize(const engine::Size& size) override;
    void pause() override;
    void resume() override;

protected:
    ~QVCloudAnimation() override;

private:
    // Both just outside the rectangle.
    struct Path {
        float entry, exit;
    };

    using Node::init;
    template <class Value> void change(Value& setting, Value value) {
        if (std::exchange(setting, value) != value) reinitCloudAnimation();
    }
    void preinitCloudAnimation();
    size_t getRandCloudIdx() const;
    Node& createCloud();
    Path pathOf(const Node& cloud) const;
    void launch(Node& cloud, float x);
    void onCloudFinishMovement(Node& cloud);

    std::vector<sPackFrame> images_;
    int count_ = 5;
    eQVCloudAnimationDirection direction_ = eQVCloudAnimationDirection::LEFT;
    float moveTime_ = 10, moveTimeDelta_ = 5;
    bool crossFade_ = false;
};
