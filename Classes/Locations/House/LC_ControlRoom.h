/*
 * Declares a room that offers its container and screen steps to subclasses, while the
 * containerOffered flag stays private to the class.
 */
#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// The screens, and the container of tranquilizers.
class LC_ControlRoom : public RoomLogic {
protected:
    void onLocationOpened() override;

    void initCUTranquilizerContainer();
    void updateScreens();

    static constexpr Flag wardrobeOpened{"WARDROBE_DOOR_OPENED"};

private:
    static constexpr Flag containerOffered{"CU_TRANQUILIZE_CONTAINER_INITED"};
};
