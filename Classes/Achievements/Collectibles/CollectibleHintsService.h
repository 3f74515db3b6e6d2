#pragma once

#include "Classes/Hints/HintBase.h"
#include "Classes/Hints/HintsServiceBase.h"
#include "Classes/Hints/LocationLinks.h"

#include <map>
#include <memory>

struct sCollectibleInfo;

// The hints that lead to the tracked collectible: the way to its location, and there three that come closer and closer.
class CollectibleHintsService : public HintsServiceBase, public LocationLinks {
public:
    // Numbered as saves know them.
    enum eCollectibleHintType : int { CHT_NONE, CHT_WAY, CHT_PERIMETER, CHT_AREA, CHT_SPOT };

    static std::string getCurrentLocationID();

    // Null for none. Restored, the hints go on where the player left them.
    void createHintsForCollectible(const sCollectibleInfo* collectible, bool restore);
    // Where the last hint showed the way, the next follows unasked.
    bool tryGenerateRepeatedHInt();
    eCollectibleHintType getCurrentHintType() const { return active_.level; }

private:
    struct sActiveHintsData {
        eCollectibleHintType level = CHT_NONE;
        const sCollectibleInfo* collectible = nullptr;
        std::map<eCollectibleHintType, std::unique_ptr<HintBase>> hints;

        static eCollectibleHintType getHintTypeById(const std::string& hintID);
    };

    void generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) override;
    eCollectibleHintType chooseLevelInLocation() const;
    void directToHintExecutionPlace(const HintBase& hint, HintComponents& components) const;
    static eCollectibleHintType loadLastCollectibleHintType(const sCollectibleInfo& collectible);
    static void saveCollectibleHintType(const sCollectibleInfo& collectible, eCollectibleHintType level);

    sActiveHintsData active_;
    bool repeating_ = false;
};
