#pragma once

#include "Classes/Hints/HintBase.h"
#include "Classes/Hints/HintsServiceBase.h"
#include "Classes/Hints/LocationLinks.h"

#include <memory>

struct sHintInfo;
struct sInterestPoint;

// The hints of the rooms: the next step of the nearest interest point, or the exit that leads there.
class StoryHintsService : public HintsServiceBase, public LocationLinks {
public:
    // With the steps that aren't done yet.
    void addActiveInterestPoint(const sInterestPoint& point);
    void delActiveInterestPoint(const std::string& pointID) { points_.erase(pointID); }
    void setHintCompleted(const std::string& pointID, const std::string& hintID);

    // One in the player's own scene, best the one whose close-up is open; else the fewest exits away. Empty for none.
    std::string getNearestInterestPointID() const;
    // Adds nothing where the player is there already, or no way leads there.
    void directToHintExecutionPlace(const HintBase& hint, HintComponents& components) const;
    // Null for an unknown type.
    static std::unique_ptr<HintBase> createHint(const sHintInfo& info);

private:
    struct sInterestPointInfo {
        std::string sceneID, metricID, closeupID;
        std::vector<std::unique_ptr<HintBase>> hints = {};
    };

    void generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) override;

    ById<sInterestPointInfo> points_;
};
