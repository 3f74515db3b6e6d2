#include "Classes/Quests/QuestsManager.h"

#include "Classes/Data/JsonFields.h"
#include "Classes/Quests/QuestsVisualisationOrderController.h"

namespace {

const JsonFields<sObjectiveInfo> objectiveFields = {
    {"objective_id", &sObjectiveInfo::id},
    {"objective_desc_str_id", &sObjectiveInfo::descriptionStrID},
    {"wait_adding_finish", &sObjectiveInfo::waitAddingFinish},
    {"wait_removing_finish", &sObjectiveInfo::waitRemovingFinish},
    {"forbid_show_item_popup_throw_adding", &sObjectiveInfo::forbidShowItemPopupThrowAdding},
    {"forbid_show_item_popup_throw_remove", &sObjectiveInfo::forbidShowItemPopupThrowRemove},
    {"start_goal", &sObjectiveInfo::startGoal},
    {"finish_goal", &sObjectiveInfo::finishGoal},
    {"cmd_before_add", &sObjectiveInfo::cmdBeforeAdd},
    {"cmd_before_del", &sObjectiveInfo::cmdBeforeDel},
};

const JsonFields<sQuestInfo> questFields = {
    {"quest_id", &sQuestInfo::id},
    {"quest_name_str_id", &sQuestInfo::nameStrID},
    {"mem_act_id", &sQuestInfo::memActID},
    {"start_goal", &sQuestInfo::startGoal},
    {"finish_goal", &sQuestInfo::finishGoal},
    {"objectives", jsonList(&sQuestInfo::objectives, objectiveFields)},
};

} // namespace

QuestsManager& QuestsManager::getInstance() {
    static auto* const manager = new QuestsManager; // outlives the HUD
    return *manager;
}

void QuestsManager::loadQuestsConfig(const std::string& path) {
    const rapidjson::Document file = readJsonFile(path);
    const rapidjson::Value* quests = memberOf(file, "quests");
    if (!quests || !quests->IsArray()) return;
    for (const auto& quest : quests->GetArray())
        if (const char* id = textOf(quest, "quest_id")) readJson(quest, infos_[id], questFields);
}

void QuestsManager::reset() {
    cleanupDeistributeCallbacks();
    active_ = nullptr;
    quests_.clear();
}

void QuestsManager::loadProgress() {
    active_ = nullptr;
    quests_.clear();
    for (const auto& [id, info] : infos_) {
        Quest& quest = *quests_.emplace_back(std::make_unique<Quest>(info));
        quest.calculateState();
        if (!active_ && quest.isInProgress()) active_ = &quest;
    }
}

const sObjectiveInfo* QuestsManager::getObjectiveInfo(const std::string& questID, const std::string& objectiveID) const {
    const sQuestInfo* quest = getQuestInfo(questID);
    if (!quest) return nullptr;
    const auto found = std::ranges::find(quest->objectives, objectiveID, &sObjectiveInfo::id);
    return found == quest->objectives.end() ? nullptr : &*found;
}

sQuestsContent QuestsManager::getActiveContent() const { return active_ ? sQuestsContent{active_->getID(), active_->getObjectivesInProgress()} : sQuestsContent(); }

void QuestsManager::setQuestsVisualisationOrderController(QuestsVisualisationOrderController* controller) {
    if (controller_) controller_->delQuestsVisualisationOrderControllerListener(this);
    controller_ = controller;
    if (controller) controller->addQuestsVisualisationOrderControllerListener(this);
    // The former one won't end the wait any more. Not now: its HUD is being taken apart.
    if (engine::Stage::exists())
        engine::Stage::get().scheduler().post([this] {
            if (!controller_ || !controller_->isForbidStoryPointsPropagation()) distributeAllStorypoints();
        });
}

void QuestsManager::advanceQuests() {
    if (active_) active_->onStoryPointReached(listeners_);
    if (active_ && active_->isInProgress()) return;
    active_ = nullptr;
    for (const auto& quest : quests_) {
        quest->onStoryPointReached(listeners_);
        if (!quest->isInProgress()) continue;
        active_ = quest.get();
        return;
    }
}

bool QuestsManager::isStoryPointDelayed(const std::string&) {
    const sQuestsContent before = getActiveContent();
    advanceQuests();
    if (controller_ && getActiveContent() != before) controller_->updateQuestsVisualContent(getActiveContent());
    return controller_ && controller_->isForbidStoryPointsPropagation();
}
