#pragma once

#include "Classes/Audio/AudioProvider.h"
#include "Classes/Data/HiddenInfo.h"
#include "Classes/HiddenObjects/HiddenObjectListener.h"
#include "Classes/HiddenObjects/Modes/HOGameplayModifier.h"
#include "engine/core/RefCounted.h"

class HOSessionLogic;
class HOSessionModeBaseListener;

// Knows what is to be found in a scene and how each object stands: which may come on the list next, which a hint may point at,
// and when all is done. It shows nothing. Names that it doesn't know are ignored, and answered with no, null or nothing.
// A container is a close-up's name, or empty for the scene itself.
class HOSessionModeBase : public HiddenObjectListener, public AudioProvider, public HOGameplayModifier {
public:
    using Names = std::vector<std::string>;
    using Objects = std::vector<const sGHObjInfo*>;

    HOSessionModeBase();
    ~HOSessionModeBase() override;

    // ===== For the modes
    virtual void takeHiddenObject(HiddenObject* object) {}
    virtual bool canReplaceMultiObjectPanels() const { return true; }
    virtual int getMaxPanelsCount() const { return 0; }
    // The object whose set a hint should keep to.
    virtual std::string getPresavedSetObjectID() const { return {}; }
    virtual bool canGenerateHintsForAllSetObjects() const { return false; }
    virtual bool isAnyHOSelected() const { return false; }
    virtual void onSessionFactoryNodeConstructed(engine::Node* node) {}
    virtual void onHOItemCreatedExternal(const std::string& name) {}
    // Its nodes leave the scene.
    virtual void clearGHObjectWithRemove(const std::string& name);
    virtual void hideActiveAnimTakenHiddenObject() {}
    virtual void onSessionStateChanged(bool paused) {}
    virtual void cleanupSessionMode() { clearGHObjMap(); }
    void onHiddenObjectTaken(HiddenObject* object, const std::string& name) override;

    // ===== Setting up
    void setHOSessionModeBaseListener(HOSessionModeBaseListener* listener) { listener_ = listener; }
    void clearGHObjMap();
    void setupGHObjInfo(const sHiddenObjInfo& info, bool inTemplate);
    void setObjectsSets(const std::vector<sTemplateHOSet>& sets);
    void setObjectSetName(const std::string& name, const std::string& set);
    // The first list counts.
    void setTemplateTrashObjects(const Names& names);
    // An object or a set.
    void addNameToSequence(const std::string& name) { sequence_.push_back(name); }
    void setRelatedObjectsList(const std::vector<Names>& lists) { relatedObjectsLists_ = lists; }

    void setGHObjectContainerNameAndType(const std::string& name, const std::string& container, const std::string& type);
    void createGHObjInstance(const std::string& name, HiddenObject* object, const std::string& container);
    void setupGHObjInstance(const std::string& name);
    void addGHObjClone(const std::string& name, engine::Node* node, const std::string& container);
    void setupModeUI(engine::Node* bar) { onSetupModeUI(bar); }
    void notifyHOSessionOpened(HOSessionLogic* logic) { onHOSessionOpened(logic); }

    // ===== Changes. An object is preset once a panel has been promised it, and recorded while the panel asks for it.
    void setGHORecorded(const std::string& name, bool recorded);
    void setGHOPreSeted(const std::string& name, bool preset);
    void setGHOGatherable(const std::string& name, bool gatherable);
    // As it was saved.
    void setHidenObjIsTaken(const std::string& name, bool taken);
    void setCurContainerName(const std::string& container);
    void takeHOAutomatically(const std::string& name);
    // By so many fewer.
    void updateRequiredObjectsCount(int count) { requiredObjectsCount_ -= count; }
    // Forgets its nodes, which stay where they are.
    void clearGHObject(const std::string& name);
    void clearAllGHObjects();
    void clearGHObjectsAndClonesByContainerName(const std::string& container);
    // Lifts it over all else, or lays it down again; answers how long that takes.
    float updateHiddenObject(HiddenObject* object, bool selected, bool restoreZOrder);

    // ===== Questions
    const sGHObjInfo* getGHObjInfo(const std::string& name) const { return findById(ghObjMap_, name); }
    const ById<sGHObjInfo>& getGHObjMap() const { return ghObjMap_; }
    bool isGHObjExists(const std::string& name) const { return ghObjMap_.contains(name); }
    bool isGHOTaken(const std::string& name) const { return isGHObjExists(name) && getGHObjInfo(name)->taken; }
    bool isGHORecorded(const std::string& name) const { return isGHObjExists(name) && getGHObjInfo(name)->recorded; }
    bool isGHOGatherable(const std::string& name) const { return isGHObjExists(name) && getGHObjInfo(name)->gatherable; }
    bool isGHOExistInTemplate(const std::string& name) const;
    bool isTrashObjectExistInTemplate(const std::string& name) const;
    ById<engine::Node*> getGHObjClones(const std::string& name) const { return isGHObjExists(name) ? getGHObjInfo(name)->clones : ById<engine::Node*>(); }
    // All that the scene knows, and those that have a node.
    Names getTemplateGHO() const;
    Names getAllSpawnedItems() const;
    std::vector<sGHObjInfo> getRecordedHOList() const;

    // --- Sets
    sTemplateHOSet getObjectsSet(const std::string& set) const { return objectSets_.contains(set) ? objectSets_.at(set) : sTemplateHOSet(); }
    const ById<sTemplateHOSet>& getObjectSets() const { return objectSets_; }
    // What a name on the list stands for: a set's objects, or the one object.
    Objects getMembers(const std::string& name) const;
    // The name under which the list asks for it: its set's, or its own.
    static const std::string& listedAs(const sGHObjInfo& object) { return object.setName.empty() ? object.info.id : object.setName; }
    bool isThereGatherableSetItemsInContainer(const std::string& set, const std::string& container) const;
    bool isThereRecordedItemsForSet(const std::string& set) const;

    // --- Containers. What lies in a mini close-up counts only while it is listed.
    const std::string& getCurContainerName() const { return curContainerName_; }
    bool isMiniCloseup(const std::string& container) const;
    bool isThereExistNonTakenItemsInContainer(const std::string& container) const;
    bool isThereRecordedNonTakenItemsInContainer(const std::string& container) const;

    // --- Progress
    int getTakenObjectsCount() const;
    int getRequiredObjectsCount() const { return requiredObjectsCount_; }
    int getRemainingItemsCount() const { return requiredObjectsCount_ - getTakenObjectsCount(); }
    // Under modifiers, by their number.
    bool isAllGHOTaken() const;

    // --- What comes on the list next. A blitz keeps some back, to have something to swap.
    bool isThereAvailableObject() const;
    const sGHObjInfo* getGHObjInfoByCheckingCapabilityBeRecorded(const std::string& name) const;
    const sGHObjInfo* findInSetNextNonTakenGHObjInfo(const std::string& set) const;
    const sGHObjInfo* getNextNonTakenGHObjInfo() const;
    const sGHObjInfo* getNextNonTakenGHObjInfoByTakenHOName(const std::string& name) const;
    std::string getNextReleatedObjectName(const std::string& name) const;
    // At random.
    const sGHObjInfo* getObjectInfoForReplace() const;
    int getAvailableReplacingObjectsCount() const;

    // --- What a hint may point at
    const sGHObjInfo* getHintGHObjInfo(const std::string& name) const;
    const sGHObjInfo* getHintGHObjInfoForSet(const std::string& set) const;
    Objects getHintGHObjInfoVec() const;
    void getHintObjectsForNextSet(Objects& objects) const;

protected:
    virtual void onSetupModeUI(engine::Node* bar) {}
    virtual void onHOSessionOpened(HOSessionLogic* logic) {}
    virtual void onCurContainerChanged(const std::string& container) {}
    virtual void onHiddenObjectSetCanBeTaken(const std::string& name, bool canBeTaken) {}
    virtual void onHiddenObjectSetRecorded(const std::string& name, bool recorded) {}
    virtual void onHiddenObjectCreateInstance(const std::string& name, HiddenObject* object) {}
    virtual void onHOGatherAbilityChanged(const std::string& name) {}
    virtual void onHiddenObjectRemovedWithClear(const std::string& name) {}

    void notifyListenerSessionModeAllHOsTaken();
    void notifyListenerSessionModeHidenCompleted();

private:
    sGHObjInfo* find(const std::string& name) { return findById(ghObjMap_, name); }
    Objects where(const std::function<bool(const sGHObjInfo&)>& fits) const;
    Objects getSetMembers(const std::string& set) const;
    bool isFreeSet(const sTemplateHOSet& set) const;
    static bool isWithinReach(const sGHObjInfo& object, const std::string& container);

    HOSessionModeBaseListener* listener_ = nullptr;
    ById<sGHObjInfo> ghObjMap_;
    Names sequence_, trashObjects_;
    ById<sTemplateHOSet> objectSets_;
    std::vector<Names> relatedObjectsLists_;
    std::string curContainerName_;
    int requiredObjectsCount_ = 0, savedZOrder_ = 0;
    // Whatever the table points at lives as long as the mode, even if a script removes it from the scene.
    std::vector<engine::RefPtr<engine::Node>> heldNodes_;
    std::vector<HiddenObject*> listenedObjects_;
};
