#pragma once

#include "corvel/value/BValue.h"

#include <string>

class IConditionsChecker;

// What the game's data needs of the rest of the game. As it stands: a 16:9 screen, and no story yet.
class DataSurroundings {
public:
    virtual ~DataSurroundings() = default;

    // Asked from the loading thread too.
    // 1 is 4:3, 2 is 4.3:3, 3 is 16:9, 4 is 19.5:9, 5 is 18.5:9, 6 is 20:9.
    virtual int nearestScreenRatio() { return 3; }
    virtual bool isScreenWide() { return true; }

    // The story line: answers conditions.
    virtual IConditionsChecker* storyLine() { return nullptr; }
    // A condition may hold a little earlier than its point is reached.
    virtual bool isStoryPointReached(const std::string& point) { return false; }
    // Empty outside the memories.
    virtual std::string currentMemoryAct() { return {}; }

    // On the main thread only.
    virtual void applyTempoParams(const BValue::Map& params) {}
    // The player's own choice; without one, what the server says.
    virtual bool loadAutoPlayDialogEnable(bool otherwise) { return otherwise; }
    virtual bool loadAutoPlayComicsEnable(bool otherwise) { return otherwise; }
    // The link with the player's id filled in.
    virtual std::string withPlayerID(const std::string& deeplink) { return deeplink; }
};
