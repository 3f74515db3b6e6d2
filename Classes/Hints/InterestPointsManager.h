#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Hints/InterestPoint.h"
#include "Classes/Hints/InterestPointsManagerListener.h"
#include "Classes/Story/StoryLineListener.h"
#include "engine/core/ListenerList.h"

#include <memory>

class HintsManager;
class HintsServiceBase;

// Knows where the story goes on, and leads the player there with hints. Only the steps that are done are saved.
class InterestPointsManager : public StoryLineListener {
public:
    static InterestPointsManager& getInstance();

    void loadPointsOfInterestsConfig(const std::string& path);
    void loadMemoriesPointOfInterestsConfig(const std::string& path);
    void parseLocationsLinks(const std::string& path);
    // For a step whose parameters are its whole record.
    static void initHintInfoFromSelfParams(sHintInfo& hint);

    void loadProgress();
    void resetProgress();
    void onStoryPointReached(const std::string& point) override;

    void addInterestPointsManagerListener(InterestPointsManagerListener* listener) { listeners_.add(listener); }
    void delInterestPointsManagerListener(InterestPointsManagerListener* listener) { listeners_.remove(listener); }

    const std::vector<sInterestPoint>& getActiveInterestPoints() const { return activePoints_; }
    bool isPointOfInterestSceneID(const std::string& sceneID) const;
    bool isMemoriesPoint(const std::string& pointID) const;
    bool isMemoriesActID(const std::string& actID) const { return memoryActs_.contains(actID); }
    bool isPointOfMemoriesAct(const std::string& pointID, const std::string& actID) const;
    // Null where there is none.
    const sInterestPoint* findInterestPointInfo(const std::string& pointID) const;
    const sHintInfo* findHintInfo(const std::string& pointID, const std::string& hintID) const;

    // Whether a step of an active point is still to be done.
    bool checkIsHintActive(const std::string& pointID, const std::string& hintID) const;
    // Also ahead of its time.
    void setHintCompleted(const std::string& pointID, const std::string& hintID);

    // Who gives the hints: the story's own service, unless a scene puts another in charge.
    void setHintsService(HintsServiceBase* service);
    void restorHintsService();
    const HintsServiceBase& getHintsService() const;

    // Pays for a hint and shows it; false where it is refused or there is none.
    bool generateHint();
    void interruptHintToPhone();
    void interruptHintToInvItem(const std::string& itemID);
    void interruptHintToInventoryPanel();

private:
    InterestPointsManager();
    ~InterestPointsManager() override;

    // Whether any has moved on.
    bool advancePoints();
    void notifyChanges();

    std::vector<sInterestPoint> pendingPoints_, activePoints_, finishedPoints_;
    ById<std::vector<std::string>> memoryActs_; // their points
    engine::ListenerList<InterestPointsManagerListener> listeners_;
    std::unique_ptr<HintsManager> hints_;
};
