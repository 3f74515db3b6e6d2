#pragma once

#include "corvel/value/BValue.h"

#include <string>

class ServerCommunicator;

// What the player's profile needs of the rest of the game. As it stands: no server, no memories, nobody who listens.
class ProfileSurroundings {
public:
    virtual ~ProfileSurroundings() = default;

    // The one in use now; null for none.
    virtual ServerCommunicator* getServerCommunicator() { return nullptr; }

    // --- The memory being played: its current act keeps values of its own
    virtual void setMemSaveValue(const std::string& name, const BValue& value) {}
    // Of this act alone; other values are those of an earlier act until this one has its own.
    virtual std::string getMemSaveString(const std::string& name, const std::string& otherwise) { return otherwise; }
    virtual BValue getMemSaveBValue(const std::string& name, const BValue& otherwise) { return otherwise; }
    virtual void setMemDialogHistory(const std::string& key, const BValue& value) {}
    virtual BValue getMemDialogHistory(const std::string& key, const BValue& otherwise) { return otherwise; }
    virtual void setActLocation(const std::string& sceneID) {}

    // --- Scenes
    // In the scene's own mode.
    virtual void openGameScene(const std::string& sceneID, bool closeAnimated) {}
    virtual void reloadViewsForChapter() {}

    // --- Reports
    virtual void reportEvent(int metricType, const BValue::Map& parameters) {}
    // To the attribution service and to the analytics service.
    virtual void reportEpisodeStart(const std::string& episode) {}
    virtual void setPlayerIdForFirebase(const std::string& playerID) {}

    virtual bool isInventoryDataLoaded() { return true; }
};
