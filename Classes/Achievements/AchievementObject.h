#pragma once

#include <string>
#include <utility>

// Something that the player can achieve. What the player is shown lags behind the truth until it has been announced.
class AchievementObject {
public:
    virtual ~AchievementObject() = default;

    const std::string& getID() const { return id_; }
    // What was fulfilled has been announced.
    virtual void flushProgress() = 0;

protected:
    explicit AchievementObject(std::string id) : id_(std::move(id)) {}

private:
    std::string id_;
};
