#pragma once

#include <string>

class QuestsManagerListener {
public:
    virtual ~QuestsManagerListener() = default;
    virtual void onQuestStart(const std::string& questID) {}
    virtual void onQuestFinish(const std::string& questID) {}
    virtual void onQuestObjectiveStart(const std::string& questID, const std::string& objectiveID) {}
    virtual void onQuestObjectiveFinish(const std::string& questID, const std::string& objectiveID) {}
};
