#pragma once

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Data/ById.h"
#include "Classes/Profile/PlayerProfileListener.h"
#include "Classes/Tutorials/TutorialsSystemListener.h"

#include <memory>
#include <string>
#include <vector>

class CollectibleHintsService;
class QuestsVisualisationOrderController;

// How far the three tutorials of the hints have come. Saves know only the steps that are "due", and the end.
enum eCollectiblesHintsTutorialState : int {
    CHTS_NONE,
    CHTS_FIRST_DUE, CHTS_FIRST_STARTED, CHTS_FIRST_DONE, CHTS_FIRST_DONE_AND_TRACKED,
    CHTS_SECOND_DUE, CHTS_SECOND_STARTED, CHTS_SECOND_DONE,
    CHTS_THIRD_DUE, CHTS_SECOND_REMOVED, CHTS_THIRD_DONE,
    CHTS_ALL_DONE,
};

// The things that lie about in the locations to be collected, in collections, in packs. Records stay where they are.
class CollectiblesManager : private PlayerProfileListener, private TutorialsSystemListener {
public:
    using Collections = std::vector<sCollectionInfo*>;

    static CollectiblesManager& getInstance();

    // On the loading thread.
    void initWithCollectiblesConfig(const std::string& path);
    void parseLocationsLinks(const std::string& path);
    void loadProgress();
    void resetProgress();

    // --- Looking up; null where there is none
    sCollectionInfo* getCollectionInfo(const std::string& collectionID) { return findById(collections_, collectionID); }
    sCollectibleInfo* getCollectibleInfo(const std::string& collectionID, const std::string& collectibleID);
    static sCollectibleInfo* getCollectibleInfo(sCollectionInfo* collection, const std::string& collectibleID);
    sCollectionsPackInfo* getCollectionsPackInfo(const std::string& packID) { return findById(packs_, packID); }
    const ById<sCollectionInfo>& getCollectionsInfos() const { return collections_; }
    const ById<sCollectionsPackInfo>& getCollectionsPacksInfos() const { return packs_; }
    // The close-ups that a location's collectibles lie in, and the way back; empty for another close-up.
    std::vector<std::string> getAllCUInLoc(const std::string& locationID, bool all);
    std::string getCollectionLocByCUID(const std::string& closeupID) const;
    // As the window lists them.
    Collections getSortedCollections(const std::vector<std::string>& packIDs);
    void sortCollections(Collections& collections) const;

    // --- Collecting
    bool isCollectibleCanBeTaken(const std::string& collectionID, const std::string& collectibleID);
    void takeCollectible(sCollectibleInfo* collectible);
    sCollectibleInfo* getLastTakenCollectibleInfo() const { return lastTaken_; }
    void resetLastTakenCollectibleInfo() { lastTaken_ = nullptr; }
    bool isThereAnyCollectionsToCollect();
    bool isCollectionReadyForClaim(const std::string& collectionID);
    bool isThereAnyCollectionsReadyForClaim() const;
    // Nothing unless it is ready for that.
    void claimRewardForCollection(const std::string& collectionID);

    // --- Packs. Their state is told by two story points.
    static std::string getPackCollectedSP(const std::string& packID) { return packID + "@COLLECTED"; }
    static std::string getPackEndSP(const std::string& packID) { return packID + "@END"; }
    // Those of a game part's order that have ended, and the first that hasn't.
    static std::vector<std::string> getUnlockedPacks(const std::vector<std::string>& order);
    static bool isCollectionAvailableByOrder(const std::string& packID);
    bool isCollectionsPackClaimed(const std::string& packID);
    // A pack that is complete, which the player hasn't been shown yet; finalizing it begins the next.
    sCollectionsPackInfo* getNotFinalizedCollectedPack();
    void finalizeCurrentCollectedPack();

    // --- Exploring, once the story has ended
    bool isExplorationModeOn() const;
    bool isCollectiblesShowBlocked() { return isExplorationModeOn() && getNotFinalizedCollectedPack(); }
    void setCollectionTracked(const std::string& collectionID);
    sCollectibleInfo* getTrackedCollectibleInfo() const { return tracked_; }
    sCollectibleInfo* calculateNearestCollectible(const std::string& collectionID);
    // For the hint button; and for free, with no questions asked.
    void generateHint();
    void generateHintInternally();
    const CollectibleHintsService& getHintsService() const { return *hints_; }
    void setGeneratingHintAvailable(bool available) { hintsAvailable_ = available; }
    eCollectiblesHintsTutorialState getHintsTutorialState() const { return tutorialState_; }
    void setHintsTutorialState(eCollectiblesHintsTutorialState state) { tutorialState_ = state; }
    static void saveHintsTutorialState(eCollectiblesHintsTutorialState state);
    void executeSceneEnteringLogic();
    void onCollectibleWndClosed();
    // Around the rebuilding of a scene's collectibles.
    void onReinitingCollectiblesStart() { reiniting_ = true; }
    void onReinitingCollectiblesFinish();
    void setQuestsVisualisationOrderController(QuestsVisualisationOrderController* controller) {
        questsController_ = controller;
        reiniting_ = false; // the curtain has gone with the former HUD
    }
    QuestsVisualisationOrderController* getQuestsVisualisationOrderController() const { return questsController_; }

private:
    CollectiblesManager();
    ~CollectiblesManager() override;

    void onCollectionCollected(sCollectionInfo& collection);
    static void determineCurrentCollectionsPack();
    static void savePackAsCollected(const std::string& packID);
    static void savePackAsFinalized(const std::string& packID);
    static void saveCollectionState(const sCollectionInfo& collection);
    void parseCollectionSaveData(sCollectionInfo& collection, const BValue& saved);
    void restorePacksProgress();
    static void restoreCollectionProgress(const sCollectionInfo& collection);
    void fixBrokenCollectibles();
    void onPlayerProfileGamePartSwitched(const std::string& gamePartID) override;

    // Null for none.
    void track(sCollectibleInfo* collectible, bool restoreHints = false);
    void showTrackedCollection();
    bool isAtTrackedCollectible() const;
    void processExpHintTutorialsNecessity();
    void onTutorialComplete(const std::string& id) override;
    void onTutorialRemoved(const std::string& id) override;

    ById<sCollectionInfo> collections_;
    ById<sCollectionsPackInfo> packs_;
    std::unique_ptr<CollectibleHintsService> hints_;
    QuestsVisualisationOrderController* questsController_ = nullptr;
    sCollectibleInfo* lastTaken_ = nullptr;
    sCollectibleInfo* tracked_ = nullptr;
    eCollectiblesHintsTutorialState tutorialState_ = CHTS_NONE;
    bool hintsAvailable_ = true, reiniting_ = false;
};
