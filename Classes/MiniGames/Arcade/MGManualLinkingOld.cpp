#include "Classes/MiniGames/Arcade/MGManualLinkingOld.h"

#include "Classes/Cutscenes/TranstionCSManager.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "Classes/Sessions/SessionServices.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/input/Events.h"

using engine::Node;
using engine::randomInt;
using engine::Vec2;
using sessions::profile;

namespace {

constexpr const char* iconTemplates[] = {"", "l0_error", "l1", "l2", "l3"};
constexpr const char* iconTracks[] = {"show_correct", "show_wrong", "show_first", "auto_hide", "hide_by_tap", "hide_by_tap_wrong",
                                      "wrong_transition", "correct_transition", "hide_wrong_level"};

template <class T> T anyOf(const std::vector<T>& all) { return all.empty() ? T{} : all[static_cast<size_t>(randomInt(0, static_cast<int>(all.size()) - 1))]; }

} // namespace

// --- Opening

void MGManualLinkingOld::onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) {
    MGSessionLogic::onMGLogicOpened(sceneID, params, session);
    initMGWithConfig();
    initField();
    currentLevel_ = static_cast<size_t>(savedLevel.get());
    const auto isWinnable = [](const sLevelInfo& each) { return each.whole("points_to_complete") > 0 && !each.correctIcons.empty(); };
    if (cells_.empty() || currentLevel_ >= levels_.size() || !std::ranges::all_of(levels_, isWinnable)) {
        levels_.clear();
        return engine::logError("[MGManualLinkingOld] %s has no field, or no level to win", sceneID.c_str());
    }
    for (size_t i = 0; i < levels_.size(); ++i) {
        setProgress(levels_[i], i < currentLevel_ ? 1 : 0);
        if (i <= currentLevel_) act(levels_[i].levelNode, i < currentLevel_ ? "set_win" : "set_on");
    }
    listenToTouches("field", {.began = [](Touch&) { return true; }, .ended = [this](Touch& touch) { onTap(touch); }, .swallows = false});
    scheduleSpawn();
    runAfter(1, [this] { spawnFirstLevelIcon(); });
    startCurrentLevelLogic();
}

void MGManualLinkingOld::initMGWithConfig() {
    const auto key = param("template").valueOr(std::string());
    isProgress_ = key == "PROGRESS";
    setting(key)["max_filled_cells"].into(maxFilledCells_);
    const auto iconsOf = [](Setting names) {
        Icons icons;
        for (const std::string& name : names.valueOr(std::vector<std::string>()))
            icons.push_back(name == "LEVEL_1" ? ICON_LEVEL_1 : name == "LEVEL_2" ? ICON_LEVEL_2 : name == "LEVEL_3" ? ICON_LEVEL_3 : ICON_NONE);
        return icons;
    };
    for (const Setting entry : setting(key)["levels"].entries()) {
        const std::string number = std::to_string(levels_.size() + 1);
        Node *sign = nodeOf("level_" + number), *bar = nodeOf("level_progress_" + number);
        levels_.push_back({entry, sign, bar, bar ? bar->getContentSize().width : 0, iconsOf(entry["correct_icons"]), iconsOf(entry["wrong_icons"])});
        levels_.back().wrongIcons.push_back(ICON_ERROR);
        lendTracks("level_actions", sign);
    }
}

void MGManualLinkingOld::initField() {
    Node* field = shown("field");
    if (!field) return;
    for (const auto& cell : field->getChildren())
        if (const std::string& name = cell->getName(); !name.empty())
            cells_.push_back({cell.get(), {static_cast<float>(name.back() - '0'), static_cast<float>(name.front() - '0')}});
    std::ranges::sort(cells_, {}, [](const sCellInfo& cell) { return std::pair(cell.place.y, cell.place.x); });
}

// --- Levels and points

void MGManualLinkingOld::startCurrentLevelLogic() {
    const int points = level().whole("points_for_time");
    const float period = level().real("time_points_period");
    if (points != 0 && period > FLT_EPSILON) every("POINTS_TIMER", period, [this, points](float) { updateScore(points); });
    else stopTimer("POINTS_TIMER");
}

void MGManualLinkingOld::switchLevel() {
    updateIconsOnSwitch(levels_[currentLevel_ + 1]);
    act(level().levelNode, "win");
    savedLevel.set(static_cast<int>(++currentLevel_));
    score_ = 0;
    act(level().levelNode, "on");
    spawnFirstLevelIcon();
    startCurrentLevelLogic();
}

void MGManualLinkingOld::updateIconsOnSwitch(const sLevelInfo& next) {
    for (sCellInfo& cell : cells_) {
        const bool isObsolete = !next.isWrong(cell.icon) && (level().isCorrect(cell.icon) || level().isWrong(cell.icon));
        if (next.isCorrect(cell.icon)) {
            if (cell.isShown()) switchCellState(cell, CORRECT_TRANSITION);
        } else if (cell.state == AUTO_HIDE) {
            switchCellState(cell, HIDE_NOT_TOUCHABLE);
        } else if (cell.state != EMPTY && (isObsolete || cell.isShown())) {
            switchCellState(cell, isProgress_ && !isObsolete ? WRONG_TRANSITION : HIDE_WRONG_LEVEL);
        }
    }
}

void MGManualLinkingOld::updateScore(int points) {
    if (isMGComplete()) return;
    const int goal = level().whole("points_to_complete");
    score_ = std::clamp(score_ + points, 0, goal);
    setProgress(level(), static_cast<float>(score_) / static_cast<float>(goal));
    if (score_ < goal) return;
    if (currentLevel_ + 1 < levels_.size()) switchLevel();
    else completeMG();
}

void MGManualLinkingOld::setProgress(const sLevelInfo& level, float share) {
    if (Node* bar = level.progressNode) bar->setContentSize({level.fullWidth * share, bar->getContentSize().height});
}

float MGManualLinkingOld::calculateTimeWithProgression(const char* start, const char* final) const {
    return std::lerp(level().real(start), level().real(final), static_cast<float>(score_) / level().real("points_to_complete"));
}

void MGManualLinkingOld::onTap(const Touch& touch) {
    const auto cell = std::ranges::find_if(cells_, [&](const sCellInfo& each) {
        return (each.isShown() || each.state == AUTO_HIDE) && each.iconNode->getBoundingBox().contains(each.cellNode->convertToNodeSpace(touch.location));
    });
    if (cell == cells_.end() || isMGComplete()) return;
    const bool isCorrect = level().isCorrect(cell->icon);
    const int points = level().whole(isCorrect ? "points_for_correct" : cell->icon == ICON_ERROR ? "points_for_error" : "points_for_wrong");
    const int bonus = isCorrect && cell->isFirstIcon ? level().whole("start_points") : 0;
    switchCellState(*cell, HIDE_BY_TAP);
    updateScore(points + bonus);
    stop(level().progressNode, "wrong");
    act(level().progressNode, isCorrect ? "correct" : "wrong");
}

Node* MGManualLinkingOld::findCorrectIcon() const {
    const auto cell = std::ranges::find_if(cells_, [this](const sCellInfo& each) { return each.state == ICON_SHOWED && level().isCorrect(each.icon); });
    return cell == cells_.end() ? nullptr : cell->iconNode;
}

// --- Icons come

void MGManualLinkingOld::scheduleSpawn() {
    runAfter(std::max(calculateTimeWithProgression("start_spawn_time", "final_spawn_time"), 0.1f), [this] {
        if (isMGComplete()) return;
        spawnIcons();
        scheduleSpawn();
    });
}

void MGManualLinkingOld::spawnIcons() {
    const int fewest = level().whole("min_spawn_count"), room = maxFilledCells_ - static_cast<int>(cells_.size() - emptyCells().size());
    for (int count = std::min(room, randomInt(fewest, std::max(fewest, level().whole("max_spawn_count")))); count > 0; --count) {
        runAfter(std::lerp(level().real("min_spawn_delay"), level().real("max_spawn_delay"), engine::randomFloat()), [this] {
            if (sCellInfo* cell = anyOf(emptyCells()); cell && spawnAllowed_ && !isMGComplete()) spawnIconInCell(*cell, getRandomIconType());
        });
    }
}

// It stays in the middle until it is tapped, and no other comes meanwhile.
void MGManualLinkingOld::spawnFirstLevelIcon() {
    std::vector<sCellInfo*> free = emptyCells();
    if (free.empty() || isMGComplete()) return;
    std::ranges::shuffle(free, engine::randomEngine());
    const Vec2 middle = cells_.back().place / 2;
    sCellInfo& cell = *std::ranges::min(free, {}, [&](const sCellInfo* each) { return std::abs(each->place.x - middle.x) + std::abs(each->place.y - middle.y); });
    cell.isFirstIcon = true;
    spawnIconInCell(cell, anyOf(level().correctIcons));
    cell.isFirstIcon = cell.iconNode != nullptr;
    spawnAllowed_ = !cell.isFirstIcon;
}

std::vector<MGManualLinkingOld::sCellInfo*> MGManualLinkingOld::emptyCells() {
    std::vector<sCellInfo*> free;
    for (sCellInfo& cell : cells_)
        if (cell.state == EMPTY) free.push_back(&cell);
    return free;
}

MGManualLinkingOld::eIconType MGManualLinkingOld::getRandomIconType() const {
    Icons icons = level().correctIcons;
    if (incorrectInARow_ < level().whole("max_incorrect_in_a_row")) icons.insert(icons.end(), level().wrongIcons.begin(), level().wrongIcons.end());
    return anyOf(icons);
}

void MGManualLinkingOld::spawnIconInCell(sCellInfo& cell, eIconType icon) {
    cell.iconNode = build(iconTemplates[icon], cell.cellNode);
    if (!cell.iconNode) return;
    cell.icon = icon;
    cell.iconNode->setPosition(sessions::middleOf(cell.cellNode->getContentSize()));
    if (icon != ICON_ERROR) lendTracks("icon_actions", cell.iconNode);
    incorrectInARow_ = level().isCorrect(icon) ? 0 : incorrectInARow_ + 1;
    switchCellState(cell, SHOWING_ICON);
}

// --- Icons go

void MGManualLinkingOld::switchCellState(sCellInfo& cell, eCellState state) {
    cell.state = state;
    stopTimer(cell.hideTimer());
    const bool isCorrect = level().isCorrect(cell.icon);
    const Sequel empty = [this, &cell] { emptyCell(cell); };
    switch (state) {
    case SHOWING_ICON: runIconNodeAction(cell, cell.isFirstIcon ? "show_first" : isCorrect ? "show_correct" : "show_wrong"); break;
    case ICON_SHOWED:
        if (cell.isFirstIcon || isMGComplete()) break;
        onceAfter(cell.hideTimer(), calculateTimeWithProgression("start_lifetime", "final_lifetime"), [this, &cell] { switchCellState(cell, AUTO_HIDE); });
        break;
    case AUTO_HIDE:
        runIconNodeAction(cell, "auto_hide").then([this, &cell] {
            const bool isMissed = level().isCorrect(cell.icon);
            emptyCell(cell);
            if (isMissed) updateScore(level().whole("points_for_missing"));
        });
        break;
    case HIDE_BY_TAP: runIconNodeAction(cell, isCorrect ? "hide_by_tap" : "hide_by_tap_wrong").then(empty); break;
    case HIDE_WRONG_LEVEL: runIconNodeAction(cell, "hide_wrong_level").then(empty); break;
    case WRONG_TRANSITION: runIconNodeAction(cell, "wrong_transition"); break;
    case CORRECT_TRANSITION: runIconNodeAction(cell, "correct_transition"); break;
    case EMPTY:
    case HIDE_NOT_TOUCHABLE: break;
    }
}

void MGManualLinkingOld::emptyCell(sCellInfo& cell) {
    if (!cell.iconNode) return;
    cell.iconNode->removeFromParent();
    spawnAllowed_ |= cell.isFirstIcon;
    cell = {cell.cellNode, cell.place};
    fillFieldOnceEmpty();
}

Playing MGManualLinkingOld::runIconNodeAction(const sCellInfo& cell, Name track) {
    for (const char* other : iconTracks) stop(cell.iconNode, other);
    return act(cell.iconNode, track);
}

void MGManualLinkingOld::onNodeCallStrAction(Node* node, const std::string& text) {
    const auto cell = std::ranges::find(cells_, node, &sCellInfo::iconNode);
    if (text == "tap_on" && cell != cells_.end()) switchCellState(*cell, ICON_SHOWED);
}

// --- The end

void MGManualLinkingOld::completeMG() {
    lockTouches();
    stopTimer("POINTS_TIMER");
    MGCompleteFinishCondition();
    if (profile().getCurrentChapterID() == "CH29") {
        TranstionCSManager::getInstance().addTransitionCS("LABORATORY", "CH29", "CS_SYSTEM_GOES_BEEP", TranstionCSManager::TT_OPTIONAL);
        profile().saveLastVisitScene("LABORATORY");
    }
    if (levels_.empty()) return leaveMG();
    for (size_t i = currentLevel_; i < levels_.size(); ++i) {
        act(levels_[i].levelNode, "win");
        setProgress(levels_[i], 1);
    }
    for (sCellInfo& cell : cells_)
        if (cell.state != EMPTY && cell.state != AUTO_HIDE && cell.state != HIDE_BY_TAP) switchCellState(cell, AUTO_HIDE);
    clearing_ = true;
    fillFieldOnceEmpty();
}

// One error stays among the icons.
void MGManualLinkingOld::fillFieldOnceEmpty() {
    if (!clearing_ || emptyCells().size() < cells_.size()) return;
    clearing_ = false;
    const sCellInfo* faulty = anyOf(emptyCells());
    float delay = 0.5f;
    for (sCellInfo& cell : cells_) {
        const eIconType icon = &cell == faulty ? ICON_ERROR : anyOf(Icons{ICON_LEVEL_1, ICON_LEVEL_2, ICON_LEVEL_3});
        runAfter(delay, [this, &cell, icon] { spawnIconInCell(cell, icon); });
        delay += 0.1f;
    }
    runAfter(delay + 0.5f, [this] { act("background", "final_action").then(leaving()); });
}

const SceneLogic<MGManualLinkingOld> manualLinkingOld{"MG_MANUAL_LINKING_OLD", {"DEFAULT", "TPL_2"}};
