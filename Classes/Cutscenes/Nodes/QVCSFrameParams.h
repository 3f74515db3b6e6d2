#pragma once

#include "engine/scene/Node.h"

// The settings of one frame of a comic, for the player to read. It is never seen.
class QVCSFrameParams : public engine::Node {
public:
    // How the number moves on by which frames are reported and find their voices.
    enum eFrameCounterUpdateType { NO_UPDATE, AUTO, BY_FRAME_ID };
    // What the cutscene's random actions do from this frame on.
    enum eMainRACAction { NONE, STOP, RESUME };

    QVCSFrameParams() { setVisible(false); }

    void setFrameID(int id) { frameID_ = id; }
    int getFrameID() const { return frameID_; }
    void setFrameCounterUpdateType(eFrameCounterUpdateType type) { counterUpdate_ = type; }
    eFrameCounterUpdateType getFrameCounterUpdateType() const { return counterUpdate_; }
    void setIsSendMetricsEnabled(bool enabled) { sendMetrics_ = enabled; }
    bool isSendMetricsEnabled() const { return sendMetrics_; }
    void setMainRACAction(eMainRACAction action) { racAction_ = action; }
    eMainRACAction getMainRACAction() const { return racAction_; }
    void setMainRACActionNodeName(const std::string& name) { racNodeName_ = name; }
    const std::string& getMainRACActionNodeName() const { return racNodeName_; }
    void setUseFirstBubbleDelay(bool use) { useFirstBubbleDelay_ = use; }
    bool isUseFirstBubbleDelay() const { return useFirstBubbleDelay_; }
    void setFirstBubbleDelay(float seconds) { firstBubbleDelay_ = seconds; }
    float getFirstBubbleDelay() const { return firstBubbleDelay_; }

private:
    int frameID_ = 0;
    eFrameCounterUpdateType counterUpdate_ = AUTO;
    eMainRACAction racAction_ = NONE;
    std::string racNodeName_;
    bool sendMetrics_ = true, useFirstBubbleDelay_ = false;
    float firstBubbleDelay_ = 0;
};
