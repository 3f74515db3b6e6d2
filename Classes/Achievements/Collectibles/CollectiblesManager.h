#pragma once

#include <string>
#include <vector>

class QuestsVisualisationOrderController;
struct sCollectibleInfo;
struct sCollectionInfo;
struct sCollectionsPackInfo;

// The things that lie about in the locations to be collected, in collections, in packs. Records stay where they are.
class CollectiblesManager {
public:
    static CollectiblesManager& getInstance();

    void initWithCollectiblesConfig(const std::string& path);
    void parseLocationsLinks(const std::string& path);
    void loadProgress();
    void resetProgress();

    // Null where there is none.
    sCollectionInfo* getCollectionInfo(const std::string& collectionID);
    sCollectibleInfo* getCollectibleInfo(const std::string& collectionID, const std::string& collectibleID);
    bool isCollectibleCanBeTaken(const std::string& collectionID, const std::string& collectibleID);
    bool isThereAnyCollectionsReadyForClaim() const;
    // The close-ups that a location's collectibles lie in, and the way back; empty for another close-up.
    std::vector<std::string> getAllCUInLoc(const std::string& locationID, bool all);
    std::string getCollectionLocByCUID(const std::string& closeupID) const;

    // A pack that is complete, which the player hasn't been shown yet; finalizing it begins the next.
    sCollectionsPackInfo* getNotFinalizedCollectedPack();
    void finalizeCurrentCollectedPack();
    sCollectibleInfo* getLastTakenCollectibleInfo() const { return lastTaken_; }
    void resetLastTakenCollectibleInfo() { lastTaken_ = nullptr; }

    // --- Exploring, once the story has ended
    bool isExplorationModeOn() const;
    bool isCollectiblesShowBlocked() { return isExplorationModeOn() && getNotFinalizedCollectedPack(); }
    sCollectibleInfo* getTrackedCollectibleInfo() const { return tracked_; }
    void generateHint();
    void setGeneratingHintAvailable(bool available) {}
    int getHintsTutorialState() const { return 0; }
    void executeSceneEnteringLogic();
    // Around the rebuilding of a scene's collectibles.
    void onReinitingCollectiblesStart();
    void onReinitingCollectiblesFinish();
    void setQuestsVisualisationOrderController(QuestsVisualisationOrderController* controller) { questsController_ = controller; }
    QuestsVisualisationOrderController* getQuestsVisualisationOrderController() const { return questsController_; }

private:
    CollectiblesManager() = default;

    QuestsVisualisationOrderController* questsController_ = nullptr;
    sCollectibleInfo* lastTaken_ = nullptr;
    sCollectibleInfo* tracked_ = nullptr;
};
