#pragma once

#include "Classes/Hints/InterestPoint.h"
#include "Classes/Hints/StoryHintsService.h"

// Takes the payment for a hint, and knows who gives it: the story's own service, unless a scene puts another in charge.
class HintsManager {
public:
    // False where it is refused, or there is none; the latter costs nothing, not even the reload.
    bool generateHint();

    void setHintsService(HintsServiceBase* service);
    void restorHintsService() { setHintsService(&story_); }
    HintsServiceBase& getHintsService() const { return *inCharge_; }
    void interruptHintToPhone() { inCharge_->interruptHintToPhone(); }
    void interruptHintToInvItem(const std::string& itemID) { inCharge_->interruptHintToInvItem(itemID); }

    // --- Always the story's
    void addActiveInterestPoint(const sInterestPoint& point) { story_.addActiveInterestPoint(point); }
    void delActiveInterestPoint(const std::string& pointID) { story_.delActiveInterestPoint(pointID); }
    void setHintCompleted(const std::string& pointID, const std::string& hintID) { story_.setHintCompleted(pointID, hintID); }
    void parseLocationsLinks(const std::string& path) { story_.parseLocationsLinks(path); }
    std::vector<std::string> getNeighborScenes(const std::string& sceneID) const { return story_.getNeighborScenes(sceneID); }

    static eHintType getHintTypeFromStr(std::string_view name);
    static eHintComponentType getHintComponentTypeFromStr(std::string_view name);

private:
    StoryHintsService story_;
    HintsServiceBase* inCharge_ = &story_;
};
