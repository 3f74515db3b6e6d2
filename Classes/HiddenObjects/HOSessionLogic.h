#pragma once

#include "Classes/Data/HiddenInfo.h"
#include "Classes/HiddenObjects/HOSessionModeBaseListener.h"
#include "Classes/Hints/HintsServiceBase.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"

#include <memory>

class BSpineAnimation;
class HOSessionModeBase;
class TutorialGameSessionProxy;
enum class eMetricType;

// The base of every hidden-object scene's script; the story's rooms build on HORoom. It sets the scene up from its template, saves what
// is found, gives the hints and the reward, and leaves. How the list asks for things is up to its session mode.
// A scene that the game's data has no template for has no mode: then every question is answered with no, and nothing is done.
class HOSessionLogic : public SessionLogic, public HOSessionModeBaseListener, public HintsServiceBase {
public:
    using Strings = std::vector<std::string>;
    enum eHintVisualType { HVT_NONE, HVT_CIRCLE };
    struct sHintData {
        std::string id;
        eHintVisualType type = HVT_NONE;
        Node* node = nullptr;
    };
    using Hints = std::vector<sHintData>;

    HOSessionLogic();
    ~HOSessionLogic() override;

    // ===== Hooks
    virtual void setupHiddenInfoTemplate(const std::string& sceneID, const std::string& templateID);
    // For a session without a mode's id.
    virtual std::string getCustomTemplate() { return "TPL_1"; }
    // Asked after each find.
    virtual bool isOpenedCloseupCanBeClosed();
    virtual void onHiddenObjectInstanceCreated(const std::string& name, HiddenObject* object) {}
    virtual void onHiddenObjectTaken(HiddenObject* object) {}
    // The list has come to ask for the object.
    virtual void onHiddenObjectSetRecorded(const std::string& name) {}
    // Once; the reward is given by now.
    virtual void onAllHiddenObjectsTaken() {}
    virtual void onHiddenSessionCompleted() {}

    // --- A hint goes to the first that gives one: the hooks "Before", a listed object, a close-up with something listed, the hooks "After",
    // any other close-up that can be opened.
    virtual void generateHintsDataForCUInteractiveObjBeforeAutoGenerateHint(const std::string& closeup, Hints& hints) {}
    virtual void generateHintsDataForInteractiveObjBeforeAutoGenerateHint(Hints& hints) {}
    virtual void generateHintsDataForCUInteractiveObjAfterAutoGenerateHintFailed(const std::string& closeup, Hints& hints) {}
    virtual void generateHintsDataForInteractiveObjAfterAutoGenerateHintFailed(Hints& hints) {}
    // Whether a hint at a close-up's catcher is reported as opening it; if not, the other hook is called. The name is in capitals.
    virtual bool isGenerateHitToOpenCU(const std::string& closeup) { return false; }
    virtual void onGenerateHitOverCONotForOpenCU(const std::string& closeup) {}

    // ===== Operations
    // --- The template
    const std::string& getTemplateID() const { return templateID_; }
    const std::string& getRewardItemID() const { return rewardItemID_; }
    const sHiddenInfo* getHiddenInfo() const;
    Strings getAllHOObjectsIDs() const;
    HOSessionModeBase* getSessionMode() const { return mode_.get(); }

    // --- Objects. One of the template can be taken until it is found, whether or not it is listed or within reach.
    bool isTemplateHO(const std::string& name) const;
    bool isHOTaken(const std::string& name) const;
    bool isHOCanBeTaken(const std::string& name) const { return isTemplateHO(name) && !isHOTaken(name); }
    // A decoy: in the picture, but on no list.
    bool isTrashHO(const std::string& name) const;
    // A decoy, or still to be found.
    bool isToBeSeen(const std::string& name) const { return isTemplateHO(name) ? !isHOTaken(name) : isTrashHO(name); }
    // On the list now.
    bool isHORecorded(const std::string& name) const;
    std::vector<sGHObjInfo> getRecordedHOList() const;
    std::string getNextReleatedObjectName(const std::string& name) const;
    // Within reach, which all are at first.
    bool isHOGatharable(const std::string& name) const;
    void setHOGatherable(const std::string& name, bool gatherable);
    // As if it had been tapped, and at the same price.
    void takeHOAutomatically(const std::string& name);
    // A finger lies on one.
    bool isAnyHOSelected() const;

    // --- Close-ups and catchers
    // Something is still to be found in it.
    bool isCUEnabled(const std::string& closeup) const;
    const Strings& getCloseupContainerNames() const { return closeupContainerNames_; }
    static std::string catcherOf(const std::string& closeup) { return "cr_" + closeup; }
    void setCloseupCatcherEnabled(const std::string& closeup, bool enabled) { setEnabled(catcherOf(closeup), enabled); }
    void setAllCatchersSkipGestures(bool skip);
    using GesturePointInitializer = std::function<void(const std::string& gesture, sQVCatcherGesturePoint& point, const engine::Size& size)>;
    void initCatcherSwipeGesture(const std::string& catcher, const GesturePointInitializer& initializer, const std::string& polygon);

    // --- Hints
    // Where an open close-up has nothing to show, it closes for what lies behind it.
    bool generateHint() override;
    void generateHintsDataToVisualization(Hints& hints);
    static sHintData createHintData(eHintVisualType type, Node* node);
    static std::string getHintIDForNode(const Node* node);
    void interruptHintToNode(const Node* node);
    void interruptAllHints() { interruptProcessingHint(); }
    // The object, or the catcher of the close-up that holds it; null where neither can be reached from here.
    Node* getNodeToHint(const std::string& name) const;
    // From the container's child down to the node; empty where no path of names leads there.
    static Strings getParentsNamesRegardingToContainerNode(const Node* node, const Node* container);

    // --- Reports
    void generateInteractiveHintMetric(const std::string& action) const;
    // A step of a prop's use; 0 stands for a remark about it. No report is made of these at present.
    void reportCustomHOInteractionMetric(const std::string& name, int step) const {}

    // ===== What it hears. Whoever overrides one of these calls it too.
    void onSessionLogicInited(const std::string& sceneID, const BValue::Map& params) override;
    void onSessionSaveTagPushed() override;
    engine::RefPtr<Node> onBGDFactoryCreateNodeHook(const Strings& path, sBGDNodeInfo& info, const std::string& skin, const std::string& closeup) override;
    void onBGDFactoryNodeConstructed(Node* node, const std::string& closeup) override;
    void onBGDFactoryCUNodeSkipped(const sBGDNodeInfo& info) override;
    void onSessionLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void onSessionLogicClosed(const std::string& sceneID, GameSession* session, const std::string& nextSceneID) override;
    void onGuiBeforeRelease() override;

    void onCloseupBeforeOpened(const std::string& name, GameCloseup* closeup) override;
    void onCloseupBeforeClosed(const std::string& name, GameCloseup* closeup) override;
    void onGameContainersStartZoomUp() override { setAllCatchersSkipGestures(true); }
    void onGameContainersEndsZoomDown() override { setAllCatchersSkipGestures(false); }
    void onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState previous) override;
    void onSessionFreeze() override;
    void onBackTeleportTriggered() override;
    bool handleBackButtonReleaseEvent() override;

    void onSessionModeHiddenObjectTaken(HiddenObject* object) override;
    void onSessionModeHiddenObjectSetRecorded(const std::string& name, const std::string& container) override;
    void onSessionModeAllHiddenObjectsTaken() override;
    void onSessionModeHidenCompleted() override;
    void generateHintIDAndVisualComponents(std::string& hintID, HintComponents& components) override;

protected:
    // --- For a scene that makes up its own template
    static std::unique_ptr<HOSessionModeBase> createHOModeDelegate(const std::string& modeName);
    void setSessionMode(std::unique_ptr<HOSessionModeBase> mode);
    void addObjectHint(const std::string& object, Node* node, Hints& hints);
    void setCustomTemplateInfo(const std::string& templateID, const std::string& rewardItemID);
    void setupTemplateSimpleObjects(const Strings& objects, const ById<sHiddenObjInfo>& infos);
    void setupTemplateSetsObjects(const std::vector<sTemplateHOSet>& sets, const ById<sHiddenObjInfo>& infos);
    void setupObjectsSequence(const Strings& objects, const std::vector<sTemplateHOSet>& sets);

private:
    // The scene's id, "@" and the mode's.
    std::string templateName() const { return getSessionSceneID() + "@" + getSessionSceneModeID(); }
    void reportMetric(eMetricType type, BValue::Map params = {}) const;
    TutorialGameSessionProxy* tutorial() const;
    void completeIfFoundEarlier();

    bool savesFinds() const { return templateID_.find("HO_MEM") == std::string::npos; }
    std::string takenKey(const std::string& name) const { return templateID_ + "#" + name + "_T"; }
    bool checkIsItemTaken(const std::string& name) const;
    void setupItemTaken(const std::string& name);
    void setupConstructedHONode(Node& node, const std::string& closeup);
    void setupConstructedSpineAnim(BSpineAnimation& animation, const std::string& closeup);
    void setContainerNameAndTypeToAllHOChildren(const sBGDNodeInfo& closeup, const sBGDNodeInfo& below);
    void hideHOClones(const std::string& name);

    enum class CloseupWith { SomethingListed, Anything };
    void addObjectHints(Hints& hints);
    void addCloseupHint(Hints& hints, CloseupWith content);
    bool isCloseupOnOffer(const std::string& closeup) const;

    Strings closeupContainerNames_;
    std::string templateID_, rewardItemID_;
    bool trackTakenObjects_ = true, rewarded_ = false;
    std::unique_ptr<HOSessionModeBase> mode_;
};
