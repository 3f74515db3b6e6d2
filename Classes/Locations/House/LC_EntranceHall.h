#pragma once

#include "Classes/Sessions/Scripts/RoomLogic.h"

// Two sculptures that a tap turns from one pose to the other, and a book to collect.
class LC_EntranceHall : public RoomLogic {
protected:
    void onLocationOpened() override;
    void onCatcherClickUp(Name catcher) override;

    void updateCollectibleCatcherState();

private:
    struct sAnimGeom {
        std::string node;
        bool isTurned = false;
    };

    void rest(const sAnimGeom& geometry);

    sAnimGeom geometries_[2]{{"anim_geometry_left"}, {"anim_geometry_right"}};
};
