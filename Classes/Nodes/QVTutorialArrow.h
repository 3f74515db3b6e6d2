#pragma once

#include "Classes/Gui/Locks/TrackedLocker.h"
#include "corvel/nodes/BAnimationIface.h"
#include "engine/render/Sprite.h"

#include <vector>

enum class eQVTutorialArrowPathType { LINE, CIRCLE };

// Shows a gesture: an arrow head with a trail of ever smaller dots crosses the node, or circles in it, fading in and out.
// It holds a lock while it plays.
class QVTutorialArrow : public engine::Node, public BAnimationIface, public TrackedLocker {
public:
    // The tracker may be null.
    static engine::RefPtr<QVTutorialArrow> create(LockersTracker* tracker);
    bool init() override;
    // From frames that are loaded; in this order.
    void createArrowSprite(const std::string& frame);
    void createDotSprites(const std::string& frame);
    void prepareMoveAction();

    static std::string getStringFromPathType(eQVTutorialArrowPathType type) { return type == eQVTutorialArrowPathType::CIRCLE ? "CIRCLE" : "LINE"; }
    static eQVTutorialArrowPathType getPathTypeFromString(std::string_view name) { return eQVTutorialArrowPathType(name == "CIRCLE"); }

    // --- Shape
    void setDotsCount(int count); // 2 to 9
    int getDotsCount() const { return dotsCount_; }
    void setScaleOfSmallestDot(float scale); // 0.1 to 1
    float getScaleOfSmallestDot() const { return smallestDotScale_; }
    void setPathType(eQVTutorialArrowPathType type);
    eQVTutorialArrowPathType getPathType() const { return pathType_; }
    // How far round the circle it goes, clockwise from the left, in degrees.
    void setSegmentAngle(float angle);
    float getSegmentAngle() const { return segmentAngle_; }
    void setContentSize(const engine::Size& size) override;

    // --- Timing. Each dot starts a step later, and is eased a step harder, than what goes before it.
    void setDelayTime(float seconds);
    float getDelayTime() const { return delay_; }
    void setDelayTimeStep(float seconds);
    float getDelayTimeStep() const { return delayStep_; }
    void setEaseRate(float rate);
    float getEaseRate() const { return easeRate_; }
    void setEaseRateStep(float step);
    float getEaseRateStep() const { return easeRateStep_; }
    void setFadeTime(float seconds);
    float getFadeTime() const { return fadeTime_; }
    void setMoveTime(float seconds);
    float getMoveTime() const { return moveTime_; }
    float getPlayTime() const { return playTime_; }

    // --- Playing
    void play();
    void stop();
    void setPlayPercent(float part); // 0 to 1
    void setLocked(bool locked);
    void update(float seconds) override;
    void cleanup() override;

    void animIfaceSetIsLooped(bool looped) override { repeats_ = looped; }
    void animIfacePlay(bool looped, const std::string& track) override;
    void animIfaceStop() override { stop(); }
    void animIfaceResume() override;
    void animIfacePause() override;
    bool animIfaceIsSupportTracks() override { return false; }
    bool animIfaceIsSupportFrames() override { return true; }
    bool animIfaceIsFinished() override { return !playing_; }
    float animIfaceGetCurrentFrame() override { return time_ / playTime_; }
    float animIfaceGetMaxFrame() override { return 1; }
    void animIfaceSetCurrentFrame(float frame) override { setPlayPercent(frame); }

protected:
    virtual void onPlayEnded();

private:
    struct Piece {
        engine::RefPtr<engine::Sprite> sprite;
        float lead = 0; // ahead of the last dot: in points on a line, in radians on a circle
    };

    bool isWhole() const { return pieces_.size() == static_cast<size_t>(dotsCount_) + 1; }
    float radius() const { return std::min(getContentSize().width, getContentSize().height) / 2; }
    void addPiece(engine::SpriteFrame* frame);
    void scaleDots();
    void reshape();
    void retime();
    float progressOf(size_t piece) const;
    void refresh();

    std::vector<Piece> pieces_; // the head, then the dots
    int dotsCount_ = 4;
    float smallestDotScale_ = 0.5f, segmentAngle_ = 180;
    eQVTutorialArrowPathType pathType_ = eQVTutorialArrowPathType::LINE;
    float delay_ = 0, delayStep_ = 0, easeRate_ = 1, easeRateStep_ = 0;
    float fadeTime_ = 0.1f, moveTime_ = 2, playTime_ = 2, time_ = 0;
    bool playing_ = false, repeats_ = false, locked_ = false;
};
