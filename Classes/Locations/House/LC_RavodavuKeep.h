#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// A pair of doors that can be opened and shut. Every visit finds them shut.
class LC_RavodavuKeep : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;
    void onDialogCompleted(Name dialog) override;

    enum class eDoorState { Closed, Opened };
    void updateDoorState(eDoorState state);
};
