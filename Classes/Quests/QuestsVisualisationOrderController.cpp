#include "Classes/Quests/QuestsVisualisationOrderController.h"

#include "Classes/Achievements/Collectibles/CollectibleInfo.h"
#include "Classes/Achievements/Collectibles/CollectiblesManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Quests/QuestsManager.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/input/EventDispatcher.h"
#include "engine/ui/Widget.h"

using sessions::hud;

namespace {

const std::string& textOf(const std::string& key) { return BGameManager::getInstance()->getStringManager()->getString(key); }

} // namespace

void QuestsVisualisationOrderController::onNodeSetup() {
    BaseGuiLayer::onNodeSetup();
    if ((panel_ = dynamic_cast<TasksVisualisator*>(getChildByName("tasks_visualisator")))) {
        panel_->setTasksVisualisatorListener(this);
        panel_->setVisible(false);
    }
    if ((button_ = getRegisteredWidgetByName("btn_quests"))) {
        buttonScale_ = button_->getScale();
        button_->setNodeExtListener(this);
        Node *icon = button_->getChildByName("icon"), *pressed = button_->getChildByName("icon_press");
        if (icon && pressed) {
            icon->setOpacity(255);
            pressed->setOpacity(0);
        }
    }
    if (hud()) hud()->addMainGuiListener(this);
    QuestsManager::getInstance().setQuestsVisualisationOrderController(this);
    CollectiblesManager::getInstance().setQuestsVisualisationOrderController(this);
    exploring_ = CollectiblesManager::getInstance().isExplorationModeOn();
    resetFormingUpdater(getActualQuestsContentFromManager());

    touchReceiver_ = engine::TouchListener::create();
    touchReceiver_->onBegan = [this](engine::Touch&, engine::Event&) { return onTouchBegan(), true; };
    touchReceiver_->setEnabled(false);
    engine::Stage::get().events().add(touchReceiver_, -5);
}

QuestsVisualisationOrderController::~QuestsVisualisationOrderController() {
    const auto leave = [this](auto& manager) {
        if (manager.getQuestsVisualisationOrderController() == this) manager.setQuestsVisualisationOrderController(nullptr);
    };
    leave(QuestsManager::getInstance());
    leave(CollectiblesManager::getInstance());
    if (hud()) hud()->delMainGuiListener(this);
    if (engine::Stage::exists() && touchReceiver_) engine::Stage::get().events().remove(touchReceiver_.get());
}

void QuestsVisualisationOrderController::setQuestsPanelEnable(bool enabled) {
    panelEnabled_ = enabled;
    setVisible(enabled);
}

// --- What it shows

sQuestsContent QuestsVisualisationOrderController::getActualQuestsContentFromManager() const {
    if (!exploring_) return QuestsManager::getInstance().getActiveContent();
    const sCollectibleInfo* tracked = CollectiblesManager::getInstance().getTrackedCollectibleInfo();
    if (!tracked) return {};
    sQuestsContent content{tracked->collectionID, {tracked->id}};
    if (const sCollectionInfo* collection = CollectiblesManager::getInstance().getCollectionInfo(tracked->collectionID))
        for (const sCollectibleInfo& other : collection->collectibles)
            if (other.id != tracked->id && other.state == COLLECTIBLE_NOT_TAKEN) content.objectives.push_back(other.id);
    return content;
}

std::string QuestsVisualisationOrderController::getQuestNameText(const std::string& questID) const {
    if (exploring_) return textOf("TT_CL_" + questID + "_NAME");
    const sQuestInfo* quest = QuestsManager::getInstance().getQuestInfo(questID);
    return quest ? textOf(quest->nameStrID) : "";
}

std::string QuestsVisualisationOrderController::getObjectiveDescText(const std::string& questID, const std::string& objectiveID) const {
    if (exploring_) return textOf("TT_CL_" + questID + "_" + objectiveID);
    const sObjectiveInfo* objective = QuestsManager::getInstance().getObjectiveInfo(questID, objectiveID);
    return objective ? textOf(objective->descriptionStrID) : "";
}

std::vector<std::string> QuestsVisualisationOrderController::getObjectiveTexts(const std::string& questID, const std::vector<std::string>& ids) const {
    std::vector<std::string> texts;
    for (const std::string& id : ids) texts.push_back(getObjectiveDescText(questID, id));
    return texts;
}

void QuestsVisualisationOrderController::setupPanel(const std::string& header, const std::vector<std::string>& rows, std::vector<std::string> toCome) {
    toCome.insert(toCome.begin(), rows.begin(), rows.end());
    toCome.insert(toCome.begin(), header);
    panel_->adaptContentWidthForString(std::ranges::max(toCome, {}, &std::string::size));
    panel_->setupPanelStartState(header, rows);
    panel_->setVisible(true);
}

// --- Changes

void QuestsVisualisationOrderController::updateQuestsVisualContent(const sQuestsContent& content) {
    forming_ = {forming_.previous, content};
    processContentDiffsForUpdater();
    updateIsForbidStoryPointsPropagation();
    pushFormingUpdaterToQueue();
}

void QuestsVisualisationOrderController::processContentDiffsForUpdater() {
    sContentUpdater& change = forming_;
    const auto stays = [&](const std::string& id, const sQuestsContent& other) {
        return change.previous.questID == change.next.questID && std::ranges::count(other.objectives, id) > 0;
    };
    const auto take = [&](bool waits, bool forbidsItemPopup, const BValue& command) {
        change.waits |= waits;
        change.forbidsItemPopup &= forbidsItemPopup;
        change.skipsToNewData |= command.at("cmd_name").getString() == "CLEAR_VISUALISATION_QUEUE_AND_NEW_DATA";
    };
    for (const std::string& id : change.previous.objectives) (stays(id, change.next) ? change.kept : change.removed).push_back(id);
    for (const std::string& id : change.next.objectives)
        if (!stays(id, change.previous)) change.added.push_back(id);

    const QuestsManager& quests = QuestsManager::getInstance();
    for (const std::string& id : change.removed)
        if (const auto* info = quests.getObjectiveInfo(change.previous.questID, id)) take(info->waitRemovingFinish, info->forbidShowItemPopupThrowRemove, info->cmdBeforeDel);
    for (const std::string& id : change.added)
        if (const auto* info = quests.getObjectiveInfo(change.next.questID, id)) take(info->waitAddingFinish, info->forbidShowItemPopupThrowAdding, info->cmdBeforeAdd);
}

void QuestsVisualisationOrderController::updateIsForbidStoryPointsPropagation() {
    const bool held = std::exchange(holdsStory_, forming_.waits || std::ranges::any_of(queue_, &sContentUpdater::waits));
    if (held && !holdsStory_) listeners_.each([](Listener& listener) { listener.onObjectiveWithWaitOptionRemovinFinish(); });
}

bool QuestsVisualisationOrderController::isForbidShowItemPopupThrowAutoUpdate() const {
    return forming_.forbidsItemPopup && std::ranges::all_of(queue_, &sContentUpdater::forbidsItemPopup);
}

bool QuestsVisualisationOrderController::isEnableShowAutoUpdate() const {
    return !closeupOpen_ && !itemShowing_ && !textShowing_ && InventorySystem::getInstance().getLastReceivedItemID().empty();
}

void QuestsVisualisationOrderController::actualizeNextContentForFormingUpdater() {
    if (isEnableShowAutoUpdate()) updateQuestsVisualContent(getActualQuestsContentFromManager());
}

void QuestsVisualisationOrderController::pushFormingUpdaterToQueue() {
    if (forming_.previous == forming_.next || !isEnableShowAutoUpdate()) return;
    if (!isTasksVisualisatorExistOnScene()) {
        resetFormingUpdater(forming_.next);
        return updateIsForbidStoryPointsPropagation();
    }
    if (manualState_ != eTVManuallyState::Closed) shutPanel();
    if (forming_.skipsToNewData) return clearQueue();

    queue_.push_back(forming_);
    resetFormingUpdater(forming_.next);
    if (queue_.size() > 1) return;
    showQuestsContentUpdate(queue_.front());
    if (holdsStory_) setTouchReceiver(true, true); // the player mustn't act while the story waits
    listeners_.each([this](Listener& listener) { listener.onQuestsAutoUpdateStart(isForbidShowItemPopupThrowAutoUpdate(), getNewestObjective()); });
}

void QuestsVisualisationOrderController::showQuestsContentUpdate(const sContentUpdater& change) {
    using Panel = TasksVisualisator;
    const std::string& before = change.previous.questID;
    const std::string& after = change.next.questID;
    const std::vector<std::string> added = getObjectiveTexts(after, change.added);
    if (before.empty() && !after.empty()) {
        setupPanel(getQuestNameText(after), added);
        panel_->pushAnimUnitsOperations(Panel::WAIT_LONG, Panel::KEEP);
        panel_->pushAnimUnitsOperations(Panel::HIDE, Panel::HIDE);
        return panel_->openPanelManually();
    }

    // A new task takes the row of one that is done, while there are such.
    std::vector<std::string> rows = getObjectiveTexts(before, change.kept);
    Panel::Operations operations(rows.size(), {Panel::KEEP});
    for (size_t i = 0; i < std::max(change.removed.size(), added.size()); ++i) {
        const bool goes = i < change.removed.size(), comes = i < added.size();
        rows.push_back(goes ? getObjectiveDescText(before, change.removed[i]) : "");
        operations.push_back({!goes ? Panel::ADD : comes ? Panel::REPLACE : Panel::REMOVE, comes ? added[i] : ""});
    }
    std::vector<std::string> toCome = added;
    toCome.push_back(getQuestNameText(after));
    setupPanel(getQuestNameText(before), rows, toCome);
    panel_->pushAnimUnitsOperations({before == after ? Panel::KEEP : after.empty() ? Panel::REMOVE : Panel::REPLACE, toCome.back()}, operations);
    if (!after.empty()) {
        panel_->pushAnimUnitsOperations(Panel::WAIT, Panel::KEEP);
        panel_->pushAnimUnitsOperations(Panel::HIDE, Panel::HIDE);
    }
    panel_->openPanelManually();
}

void QuestsVisualisationOrderController::onTasksVisualisatorAutoSequencePlayFinish() {
    if (queue_.empty()) return;
    queue_.pop_front();
    if (!queue_.empty()) {
        showQuestsContentUpdate(queue_.front());
    } else {
        shutPanel();
        listeners_.each([this](Listener& listener) { listener.onQuestsAutoUpdateFinish(getNewestObjective()); });
    }
    // Last, since the story points that this releases may bring the next change.
    updateIsForbidStoryPointsPropagation();
}

void QuestsVisualisationOrderController::clearQueue() {
    resetFormingUpdater(forming_.next);
    if (!std::exchange(queue_, {}).empty()) {
        shutPanel();
        listeners_.each([this](Listener& listener) { listener.onQuestsAutoUpdateFinish(getNewestObjective()); });
    }
    updateIsForbidStoryPointsPropagation();
}

// --- The HUD

void QuestsVisualisationOrderController::setBlocker(bool& blocker, bool blocks) {
    blocker = blocks;
    actualizeNextContentForFormingUpdater();
}

void QuestsVisualisationOrderController::onItemReceivedWndOpening() {
    itemShowing_ = true;
    if (isAutoUpdateActive() && !isForbidShowItemPopupThrowAutoUpdate()) clearQueue();
}

void QuestsVisualisationOrderController::onSceneStartClosing() {
    if (std::exchange(sceneClosing_, true)) return;
    // They go with the scene, not always with a word.
    closeupOpen_ = textShowing_ = false;
    clearQueue();
    shutPanel();
}

// What changes from now on is news.
void QuestsVisualisationOrderController::endSceneChange() {
    if (!std::exchange(sceneClosing_, false)) return;
    resetFormingUpdater(getActualQuestsContentFromManager());
    updateIsForbidStoryPointsPropagation();
}

void QuestsVisualisationOrderController::onMainGuiViewSwitchingEnded(eMainGuiViewState current, eMainGuiViewState) {
    // A talk may begin as one comes in.
    if ((current == MGVS_LOCATION || current == MGVS_DIALOG) && sceneClosing_) {
        endSceneChange();
    } else if (current == MGVS_LOCATION && std::exchange(needToShowCollection_, false)) {
        actualizeNextContentForFormingUpdater();
    }
}

void QuestsVisualisationOrderController::setNeedToShowCollectionTracked(bool needed) {
    const bool atOnce = needed && hud() && hud()->getCurrentMainGuiViewState() == MGVS_LOCATION;
    needToShowCollection_ = needed && !atOnce;
    if (atOnce) actualizeNextContentForFormingUpdater();
}

const GuiLayerClass<QuestsVisualisationOrderController> questsLayerClass{"quests", "quests_mem"};
