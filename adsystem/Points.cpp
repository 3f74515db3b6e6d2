/*
 * Connects a listener for points to Java through a single native method, whose answer goes back as
 * a jboolean.
 */
#include "adsystem/Points.h"

#include "adsystem/Native.h"

namespace adsystem {

IPoints::IPoints() {
    connect("Points", this, {native<&IPoints::OnPointsReceived>("nativeOnPointsReceived")});
}

} // namespace adsystem
