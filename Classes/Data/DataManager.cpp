#include "Classes/Data/DataManager.h"

#include "Classes/Data/ContentFiles.h"
#include "Classes/Data/DataSurroundings.h"
#include "engine/scene/Scheduler.h"
#include "engine/scene/Stage.h"

namespace {

DataSurroundings noSurroundings;

} // namespace

DataManager::DataManager() : surroundings_(&noSurroundings), mainThread_(std::this_thread::get_id()) {}

DataManager::~DataManager() = default;

DataManager& DataManager::getInstance() {
    static DataManager manager;
    return manager;
}

void DataManager::setSurroundings(DataSurroundings* surroundings) { surroundings_ = surroundings ? surroundings : &noSurroundings; }

void DataManager::runOnMainThread(std::function<void()> function) const {
    if (std::this_thread::get_id() == mainThread_) return function();
    engine::Stage::get().scheduler().post(std::move(function));
}

void DataManager::loadItemInfos(const std::string& folder, const std::string& root) {
    for (const std::string& path : filesIn(folder, root)) loadSingleItemInfo(path);
}

void DataManager::loadCharacters(const std::string& folder, const std::string& root) {
    for (const std::string& path : filesIn(folder, root)) loadSingleCharInfo(path);
}

void DataManager::loadJournalNotes(const std::string& folder) {
    for (const std::string& path : filesIn(folder)) loadSingleDayJournalNotesInfo(path);
}

void DataManager::loadWindows(const std::string& folder) {
    for (const std::string& path : filesIn(folder)) loadSingleWindowInfo(path);
}

void DataManager::loadScenesConfigs(const std::string& folder, const std::string& root) {
    for (const std::string& path : filesIn(folder, root)) loadSingleSceneInfo(path);
}

void DataManager::registerSceneLogic(std::string_view sceneID, std::string_view modeID, SceneLogicFactory factory) {
    sSceneInfo* scene = findById(scenes_, sceneID);
    sSceneModeInfo* mode = scene ? findById(scene->modes, modeID) : nullptr;
    if (mode) mode->logicFactory = factory;
}

std::string DataManager::getDialogIDByCSID(std::string_view cutsceneID) const {
    const std::string* dialog = findById(cutsceneDialogs_, cutsceneID);
    return dialog ? *dialog : std::string();
}
