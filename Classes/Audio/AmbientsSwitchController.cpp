#include "Classes/Audio/AmbientsSwitchController.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Data/ValueFields.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Resources/Packs/DlcGroupsManager.h"
#include "Classes/Sessions/Scripts/LCSessionLogic.h"
#include "Classes/Story/StoryLine.h"

namespace {

const std::string ambientFadeOutName = "ABIENT_SWITCH_CONTROLLER_ACTION";

engine::RefPtr<FadeSoundTo> ambientFadeTo(int volume) { return FadeSoundTo::create(0.5f, volume, FadeSoundTo::LINEAR); }

} // namespace

AmbientsSwitchController::AmbientsSwitchController() : AudioProvider(AudioManager::getInstance()) { StoryLine::getInstance().addStoryLineListener(this); }

AmbientsSwitchController::~AmbientsSwitchController() {
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->delMainGuiListener(this);
}

// --- Which ambient

void AmbientsSwitchController::resetData() {
    defaultAmbientId_.clear();
    activePoint_ = nullptr;
    switchPoints_.clear();
}

void AmbientsSwitchController::parceModeSwitchPoints(const std::vector<BValue::Map>& points) {
    for (const BValue::Map& values : points) {
        const auto text = [&](const char* key) {
            const BValue* value = valueOf(values, key, BValue::STRING);
            return value ? value->getString() : std::string();
        };
        sAmbSwitchPoint& point = switchPoints_.emplace_back();
        point.startCondition.setupCheckedExpression(text("start_condition"));
        point.finishCondition.setupCheckedExpression(text("finish_condition"));
        for (Goal* goal : {&point.startCondition, &point.finishCondition}) goal->setConditionsChecker(&StoryLine::getInstance());
        point.dlcGroupForCache = text("dlc_group_for_cache");
        point.ambientId = text("ambinet_id");
        point.switchInEffect = getEffectFromStr(text("switch_in_effect"));
        point.switchOutEffect = getEffectFromStr(text("switch_out_effect"));
    }
}

// The first point that has begun keeps its place until it is over.
void AmbientsSwitchController::defineActivePoint() {
    switchPoints_.remove_if([this](const sAmbSwitchPoint& point) {
        const bool over = (&point == activePoint_ || point.startCondition.isReached()) && point.finishCondition.isReached();
        if (over && &point == activePoint_) activePoint_ = nullptr;
        return over;
    });
    for (const sAmbSwitchPoint& point : switchPoints_)
        if (!activePoint_ && point.startCondition.isReached()) activePoint_ = &point;
}

void AmbientsSwitchController::onStoryPointReached(const std::string&) {
    const std::string before = getAmbientForMustPlay();
    const eSwitchEffect outEffect = activePoint_ ? activePoint_->switchOutEffect : SE_NONE;
    defineActivePoint();
    if (getAmbientForMustPlay() == before) return;

    cancelFadeSwitch();
    if ((activePoint_ ? activePoint_->switchInEffect : outEffect) == SE_FADE) fadeOutAmbient(getAmbientForMustPlay());
    else playAmbient(getAmbientForMustPlay());
}

// --- From location to location

void AmbientsSwitchController::applyAmbForNewSession(const std::string& sceneID, const std::string& modeID, bool applyNow) {
    if (IMainSessionGui* hud = GuiManager::getInstance().getMainGui()) hud->addMainGuiListener(this);
    const std::string before = getAmbientForMustPlay();
    cancelFadeSwitch();
    resetData();
    freeUnusedAmbients();

    const sSceneInfo* scene = DataManager::getInstance().getSceneInfo(sceneID);
    if (const sSceneModeInfo* mode = scene ? findById(scene->modes, modeID) : nullptr) {
        defaultAmbientId_ = mode->ambient;
        parceModeSwitchPoints(mode->ambientSwitchPoints);
        defineActivePoint();
    }
    applyOnOpen_ = applyNow;
    if (applyNow && !before.empty() && getCurrentAmbient() != getAmbientForMustPlay()) fadeOutAmbient({});
}

void AmbientsSwitchController::onNewSessionStartOpen(SessionLogic* session) {
    cacheAmbientsForNewSession();
    auto* room = dynamic_cast<LCSessionLogic*>(session);
    if (!applyOnOpen_ || (room && !room->isNeedToPlayAmbientOnStart())) return;
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    if (getAmbientForMustPlay().empty() || (hud && hud->getCurrentMainGuiViewState() == MGVS_MEMORIES_HO)) return;
    cancelFadeSwitch();
    fadeInAmbient(getAmbientForMustPlay());
}

void AmbientsSwitchController::runAmbient() {
    const IMainSessionGui* hud = GuiManager::getInstance().getMainGui();
    applyOnOpen_ = true;
    onNewSessionStartOpen(hud ? hud->getSessionLogic() : nullptr);
}

void AmbientsSwitchController::onSceneCurtainFadeOutBegin(const std::string& curtainID) {
    if (curtainID == "OPEN_MEM_MENU") runAmbient();
}

void AmbientsSwitchController::cacheAmbientsForNewSession() {
    if (!defaultAmbientId_.empty()) cacheAmbient(defaultAmbientId_);
    for (const sAmbSwitchPoint& point : switchPoints_)
        if (&point == activePoint_ || point.dlcGroupForCache.empty() || DlcGroupsManager::getInstance().isDLCGroupReady(point.dlcGroupForCache))
            cacheAmbient(point.ambientId);
}

// --- Fades

void AmbientsSwitchController::fadeInAmbient(const std::string& ambientID) {
    if (getCurrentAmbient() != ambientID) {
        playAmbient(ambientID);
        setAmbientVolume(0);
    }
    if (getAmbientVolume() != getAmbientStartVolume()) runAmbientAction(ambientFadeTo(getAmbientStartVolume()).get());
}

void AmbientsSwitchController::fadeOutAmbient(const std::string& nextAmbientID) {
    if (getCurrentAmbient().empty()) return fadeInAmbient(nextAmbientID);
    fadeSwitching_ = {getCurrentAmbient(), nextAmbientID};
    const auto fade = ambientFadeTo(0);
    fade->setName(ambientFadeOutName);
    runAmbientAction(fade.get());
}

void AmbientsSwitchController::cancelFadeSwitch() {
    if (std::exchange(fadeSwitching_, std::nullopt)) stopAudioActionByName(ambientFadeOutName);
}

void AmbientsSwitchController::onActionFinish(const std::string& actionName) {
    if (!fadeSwitching_ || actionName != ambientFadeOutName) return;
    const auto [faded, next] = *std::exchange(fadeSwitching_, std::nullopt);
    // A cutscene may have brought its own meanwhile.
    if (getCurrentAmbient() == faded) stopAmbient();
    if (!next.empty()) fadeInAmbient(next);
}
