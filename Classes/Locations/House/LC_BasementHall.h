#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"
#include "engine/scene/Node.h"

// The doors to the workshop and the security office, and a washing machine.
class LC_BasementHall : public RoomLogic, public engine::NodeExtListener {
protected:
    void onLocationOpened() override;
    void onSpineAnimTrackComplete(Name node, Name track) override;
    void onNodeExtCallStrAction(engine::NodeExt* extension, Name text) override;

private:
    bool washerHums_ = false;
};
