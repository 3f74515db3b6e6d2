#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A ball to collect, out of reach while the electronic case stands here.
class LC_GameRoom : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onInvItemConsumed(Name item) override;

    void collectibleCatcherUpdate();
};
