#pragma once

#include "Classes/Server/Point.h"
#include "Classes/Server/VXNCmdSender.h"

#include <deque>
#include <optional>

class VXNPointsCheckerListener {
public:
    virtual ~VXNPointsCheckerListener() = default;

    // The game answers with removePoint, once it has done what the point says.
    virtual void processPoint(const sPoint& point) = 0;
    virtual void processInitPoint(const sPoint& point) = 0;
};

// Fetches the points that the server keeps for the player and hands them to the game one at a time, oldest first.
class VXNPointsChecker : public VXNCmdSender {
public:
    void setVXNPointCheckerListener(VXNPointsCheckerListener* listener) { listener_ = listener; }
    void removeVXNPointCheckerListener(VXNPointsCheckerListener* listener);

    // While the session is sound.
    void setActive(bool active);
    void startProcessingPoints();
    // For a new player.
    void reset();
    void loadStartPoints(const BValue::Map& points);
    // From a session that opens anew: a removal that the server hasn't heard of is due again, as is the progress.
    void checkGivenPoint(const BValue& playInfo);
    // Asks with the next batch.
    void checkPointsInfo();
    // The game has done what the point says. The server hears of it in one batch with what that has changed.
    void removePoint(unsigned id);
    void sendRemoval();
    bool isAnyPointInQueue() const { return !queue_.empty(); }

private:
    void parsePointsInfoFromBValueMap(const BValue::Map& points);
    void processInitPoints();
    void processPoints();
    void clearCurrentPoint();
    void dropQueue() { dropped_ = std::exchange(queue_, {}); }
    void onSuccessfullPointsUpdated(const BValue& response);
    void onSuccessfulPointRemoved(int id);
    void onFailPointRemoved(int id);

    // A video's reward waits until the server has counted it.
    void updateMonitoringVar(const std::string& name, bool atOnce = false);
    void onSuccessfullUpdateMonitoringVar(const std::string& name, const BValue& response);
    bool processVideoRewardIfWasValidated(const std::string& name, int serverValue);

    VXNPointsCheckerListener* listener_ = nullptr;
    int nextPointId_ = 0;
    bool active_ = false, started_ = false;
    std::optional<sPoint> currentPoint_; // with the game, and not yet removed
    bool removalIsDue_ = false;
    std::deque<sPoint> queue_;
    std::deque<sPoint> dropped_; // until the server lists them again
    std::optional<sPoint> given_; // whose removal failed
    std::string varToAskAgain_; // the question for it failed
    bool comparedBefore_ = false;
};
