#pragma once

#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/Story/QVStoryLineBBTListener.h"
#include "Classes/Nodes/Story/StoryGate.h"

// A place in the scene that answers a tap with a black-bar text, its custom id, for a stretch of the story.
class QVStoryLineBBT : public QVCatcherNode, private QVCatcherNodeListener, public StoryGate {
public:
    bool init() override;
    // It deals with its own taps.
    void setCatcherNodeListener(QVCatcherNodeListener*) override {}
    void setQVStoryLineBBTListener(QVStoryLineBBTListener* listener) { textListener_ = listener; }

    // Once for each visit of the scene.
    void setIsShowOnce(bool once) { showOnce_ = once; }
    bool isShowOnce() const { return showOnce_; }
    // Taps are ignored meanwhile.
    void setShowBBTLock(bool locked) { showLock_ = locked; }

    // Asked when the scene is built; false where this visit has no use for the node.
    bool checkTopicalityForStoryLine();
    void onStoryPointReached(const std::string& point) override;

private:
    void onQVCatcherNodeTouchEnded(QVCatcherNode*, eQVCatcherType, engine::Touch*, engine::Event*) override;
    void finish();

    QVStoryLineBBTListener* textListener_ = nullptr;
    bool showOnce_ = false, showLock_ = false;
};
