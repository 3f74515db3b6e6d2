#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

class IPoints : public virtual Listener {
public:
    IPoints();
    virtual ~IPoints() { Release(); }

    // Whether the points were taken.
    virtual bool OnPointsReceived(const std::string& name, int count, int type) { return false; }
};

// Points that the player was given outside the game.
class Points : public ListenedModule {
public:
    Points(const Communicator& communicator, const IPoints* listener) : ListenedModule("Points", communicator, listener) {}

    // Points arrive without being asked for.
    void Check() {}
};

} // namespace adsystem
