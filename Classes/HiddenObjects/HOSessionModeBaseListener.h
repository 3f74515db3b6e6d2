#pragma once

#include <string>

class HiddenObject;

class HOSessionModeBaseListener {
public:
    virtual ~HOSessionModeBaseListener() = default;
    virtual void onSessionModeHiddenObjectTaken(HiddenObject* object) {}
    // The list has come to ask for the object; of a set, each member is told.
    virtual void onSessionModeHiddenObjectSetRecorded(const std::string& name, const std::string& container) {}
    // May come twice: at the last find, and when the list has come to rest.
    virtual void onSessionModeAllHiddenObjectsTaken() {}
    // The scene may be left.
    virtual void onSessionModeHidenCompleted() {}
    virtual void onRemovePatches(const std::string& name) {}
    // The objects of the memories have sounds of their own.
    virtual bool isMemoriesRound() const { return false; }
};
