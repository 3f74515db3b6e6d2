/*
 * Hooks for the start and end of a zoom, empty by default, so a listener overrides only what it
 * needs.
 */
#pragma once

class SessionZoomerNodeListener {
public:
    virtual ~SessionZoomerNodeListener() = default;
    virtual void onSessionZoomerStartZoomUp() {}
    virtual void onSessionZoomerEndsZoomUp() {}
    virtual void onSessionZoomerStartZoomDown() {}
    // Twice after normalizeSessionPosAndScale.
    virtual void onSessionZoomerEndsZoomDown() {}
};
