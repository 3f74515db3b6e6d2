#pragma once

#include "Classes/Hints/InterestPoint.h"
#include "Classes/Hints/InterestPointsManagerListener.h"
#include "engine/core/ListenerList.h"

#include <string>
#include <vector>

class HintsServiceBase;

// Knows where the story goes on, and leads the player there with hints.
class InterestPointsManager {
public:
    static InterestPointsManager& getInstance();

    void loadPointsOfInterestsConfig(const std::string& path);
    void loadMemoriesPointOfInterestsConfig(const std::string& path);
    void parseLocationsLinks(const std::string& path);
    void loadProgress();
    void resetProgress();

    void addInterestPointsManagerListener(InterestPointsManagerListener* listener) { listeners_.add(listener); }
    void delInterestPointsManagerListener(InterestPointsManagerListener* listener) { listeners_.remove(listener); }

    const std::vector<sInterestPoint>& getActiveInterestPoints() const { return activePoints_; }
    bool isPointOfInterestSceneID(const std::string& sceneID) const;
    // Whether a step of an active point is still to be done.
    bool checkIsHintActive(const std::string& pointID, const std::string& hintID) const;
    void setHintCompleted(const std::string& pointID, const std::string& hintID);

    // Who gives the hints: the story's own service, unless a scene puts another in charge.
    void setHintsService(HintsServiceBase* service);
    void restorHintsService();
    // Pays for a hint and shows it; false where it is refused or there is none.
    bool generateHint();
    void interruptHintToPhone();
    void interruptHintToInvItem(const std::string& itemID);
    void interruptHintToInventoryPanel();

private:
    InterestPointsManager() = default;

    std::vector<sInterestPoint> activePoints_;
    engine::ListenerList<InterestPointsManagerListener> listeners_;
};
