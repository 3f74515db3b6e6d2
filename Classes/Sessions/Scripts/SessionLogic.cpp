#include "Classes/Sessions/Scripts/SessionLogic.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Data/DataManager.h"
#include "Classes/Dialogs/DialogElementsContainer.h"
#include "Classes/Dialogs/DialogNode.h"
#include "Classes/Gui/Keyboard/KeyboardManager.h"
#include "Classes/Sessions/GameCloseup.h"
#include "Classes/Sessions/GameSession.h"
#include "Classes/Sessions/SessionServices.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/NModuleActionTracks.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Stage.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace sessions;
using engine::Stage;

namespace {

constexpr int speechTimerTag = 120;
const std::string dialogLock = "DIALOG";

} // namespace

SessionLogic::~SessionLogic() {
    configuration().delConfigurationDelegate(this);
    if (hud()) hud()->delMainGuiListener(this);
    story().removeDistributeSPHandlerFromChain(this);
    if (Stage::exists()) Stage::get().scheduler().unscheduleAll(this);
}

void SessionLogic::init(const sSceneInfo* scene, const sSceneModeInfo* mode) {
    if (scene && mode && !getContainer()) {
        fillSessionParams(*scene, *mode);
        sceneType_ = scene->type;
        sceneID_ = scene->id;
        modeID_ = mode->id;
        saveKey_ = mode->saveKey;
        casualSoundGroups_ = scene->soundsGroups;
        casualSoundGroups_.insert(casualSoundGroups_.end(), mode->soundsGroups.begin(), mode->soundsGroups.end());
        for (const std::string& group : casualSoundGroups_) cacheCasualSoundGroup(group);
        onSessionLogicInited(sceneID_, params_);
    }
    if (hud()) hud()->addMainGuiListener(this);
    story().pushDistributeSPHandlerToChain(this);
}

void SessionLogic::fillSessionParams(const sSceneInfo& scene, const sSceneModeInfo& mode) {
    params_ = mode.params;
    params_.insert(scene.params.begin(), scene.params.end());
}

void SessionLogic::setGameSession(GameSession* session) {
    session_ = session;
    setContainer(session);
}

void SessionLogic::open() {
    onSessionLogicOpened(sceneID_, params_, session_);
    configuration().addConfigurationDelegate(this);
    KeyboardManager::getInstance().addHandlerToChain(this);
}

void SessionLogic::close(const std::string& nextSceneID) {
    onSessionLogicClosed(sceneID_, session_, nextSceneID);
    KeyboardManager::getInstance().delHandlerFromChain(this);
}

void SessionLogic::onSessionLogicClosed(const std::string&, GameSession*, const std::string& nextSceneID) {
    if (!nextSceneID.empty()) onLeaveCurrentScene(nextSceneID);
    session_ = nullptr;
}

engine::RefPtr<engine::Node> SessionLogic::onBGDFactoryCreateNodeHook(const std::vector<std::string>&, sBGDNodeInfo&, const std::string&, const std::string&) {
    return nullptr;
}

const sSceneInfo* SessionLogic::getSceneInfo() const { return DataManager::getInstance().getSceneInfo(sceneID_); }

const sSceneModeInfo* SessionLogic::getSceneModeInfo() const {
    const sSceneInfo* scene = getSceneInfo();
    return scene ? findById(scene->modes, modeID_) : nullptr;
}

const BValue& SessionLogic::getSessionParam(std::string_view key) const {
    const BValue* value = findById(params_, key);
    return value ? *value : BValue::Null;
}

void SessionLogic::onAnimateSceneAppearanceEnded() {
    appearanceEnded_ = true;
    if (session_) session_->delUniqueTouchLock("WAIT_FOR_SCENE_APPEARANCE");
}

void SessionLogic::teleportBack() {
    if (!session_) return;
    session_->teleportToPrevScene();
    playSpecSound(SSG_TRANSITIONS, "TRANSITION_DEFAULT");
    onBackTeleportTriggered();
}

void SessionLogic::setIsNeedToOpenNewScene(bool needed) {
    if (session_) session_->setIsNeedToOpenNewScene(needed);
}

// --- Sounds

void SessionLogic::onPauseTurnOn() {
    Stage::get().scheduler().pause(this);
    for (const std::string& group : casualSoundGroups_) pauseCasualGroupSounds(group);
    if (const std::string group = getCasualSoundGroup(blackBarVoice_); !group.empty()) stopCasualSound(group, blackBarVoice_);
}

void SessionLogic::onPauseTurnOff() {
    Stage::get().scheduler().resume(this);
    for (const std::string& group : casualSoundGroups_) resumeCasualGroupSounds(group);
}

void SessionLogic::onCloseupClosed(const std::string&, GameCloseup* closeup) {
    // The close-up is gone before a track of its own could run.
    const std::string track = "stop_cu_sounds";
    const NModuleActionTracks* tracks = BGDHelper::getModuleActionTracks(closeup, false);
    const BGDTrack* actions = tracks ? tracks->getTrackActions(track) : nullptr;
    if (!session_ || !actions) return;
    BGDHelper::getModuleActionTracks(session_, true)->addActionTrack(track, *actions);
    views().playActionTrack(session_, track);
}

void SessionLogic::runSoundAction(eSoundType type, eSoundActionType action, const std::string& group, const std::string& sound) {
    // In the order of eSoundActionType.
    static constexpr std::array casual{&AudioProvider::playCasualSound, &AudioProvider::pauseCasualSound, &AudioProvider::resumeCasualSound,
                                       &AudioProvider::stopCasualSound};
    static constexpr std::array special{&AudioProvider::playSpecSound, &AudioProvider::pauseSpecSound, &AudioProvider::resumeSpecSound,
                                        &AudioProvider::stopSpecSound};
    const auto index = static_cast<size_t>(action);
    if (index >= casual.size()) return;
    if (type == SOUND_CASUAL) return (this->*casual[index])(group, sound);
    const eSpecSoundsGroup specialGroup = getSpecGroupEnumByStr(group);
    if (type == SOUND_SPEC && specialGroup != SSG_NONE) (this->*special[index])(specialGroup, sound);
}

std::string SessionLogic::getCasualSoundGroup(const std::string& sound) const {
    const auto group = std::ranges::find_if(casualSoundGroups_, [&](const std::string& name) { return isCasualSoundCached(name, sound); });
    return group == casualSoundGroups_.end() ? std::string() : *group;
}

void SessionLogic::playBBTVoiceSound(const std::string& voiceID) {
    if (const std::string group = getCasualSoundGroup(voiceID); !group.empty()) playCasualSound(group, voiceID);
    blackBarVoice_ = voiceID;
}

void SessionLogic::stopBBTVoiceSound(const std::string& voiceID) {
    if (const std::string group = getCasualSoundGroup(voiceID); !group.empty()) stopCasualSound(group, voiceID);
    blackBarVoice_.clear();
}

// --- Dialogs

void SessionLogic::onDialogCreate(const std::string& dialogID) {
    GameContainerDelegate::onDialogCreate(dialogID);
    if (session_) session_->setParallaxerLocked(dialogLock, true);
}

void SessionLogic::onDialogCompleted(DialogNode* dialog, const std::string& dialogID) {
    GameContainerDelegate::onDialogCompleted(dialog, dialogID);
    if (session_) session_->setParallaxerLocked(dialogLock, false);
}

void SessionLogic::onDialogShowNextSpeech(DialogNode* dialog, const sDialogSpeechInfo* speech) {
    if (!dialog || !speech || !session_) return;
    const std::string dialogID = dialog->getDialogID(), group = dialog->getDialogSoundGroupID();
    const std::string voice = dialogID + "_" + std::to_string(speech->id);
    if (voice == speechVoice_) return;
    finishSpeechVoice(dialogID, group);

    playCasualSound(group, voice);
    float seconds = getCasualSoundDuration(group, voice);
    setDialogAutoPlayDelay(*speech, seconds);
    const auto timer = engine::sequence(engine::delay(seconds), engine::call([this, dialogID, voice] {
        // Over, before the next speech looks whether it still runs.
        if (session_) session_->stopActionByTag(speechTimerTag);
        onDialogSpeechVOFinish(dialogID, voice);
    }));
    timer->setTag(speechTimerTag);
    session_->runAction(timer);
    speechVoice_ = voice;
}

void SessionLogic::onDialogStartCompleting(DialogNode* dialog, const std::string& dialogID) {
    finishSpeechVoice(dialogID, dialog ? dialog->getDialogSoundGroupID() : std::string());
}

bool SessionLogic::isSpeaking() const { return session_ && session_->getActionByTag(speechTimerTag); }

void SessionLogic::finishSpeechVoice(const std::string& dialogID, const std::string& soundGroup) {
    const std::string voice = std::exchange(speechVoice_, {});
    if (voice.empty()) return;
    if (isSpeaking()) {
        session_->stopActionByTag(speechTimerTag);
        // The player has moved the dialog on already; auto-play would skip the speech that comes.
        voiceCutShort_ = true;
        onDialogSpeechVOFinish(dialogID, voice);
        voiceCutShort_ = false;
    }
    stopCasualSound(soundGroup, voice);
}

void SessionLogic::setDialogAutoPlayDelay(const sDialogSpeechInfo& speech, float& delay) {
    const DataManager& data = DataManager::getInstance();
    if (!data.getDialogAutoPlayEnable()) return;
    if (speech.localDelay != 0) delay += speech.localDelay;
    else if (delay < 1) delay = std::max(data.getGameMainInfo().minimalDialoguesPlayTime, 1 + dataHelper::getReadingTime(speech.text));
    else delay += data.getGameMainInfo().globalDialoguesDelay;
}

void SessionLogic::onDialogSpeechVOFinish(const std::string&, const std::string&) {
    if (hud() && hud()->getCurrentMainGuiViewState() != MGVS_DIALOG_HISTORY) autoPlayContinueDialog();
}

void SessionLogic::onDialogHistoryStartToClose() {
    if (!isSpeaking()) autoPlayContinueDialog();
}

void SessionLogic::autoPlayContinueDialog() {
    if (voiceCutShort_ || !DataManager::getInstance().getDialogAutoPlayEnable() || !hud() || !hud()->isAutoPlayEnabled()) return;
    DialogElementsContainer* dialogs = session_ ? session_->getDialogElementsContainer() : nullptr;
    if (dialogs && dialogs->isDialogActive() && !dialogs->isCovered()) dialogs->continueDialog();
}

// --- Dragging

void SessionLogic::startDragNodeByDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::string& destination, eDragTrackingType tracking) {
    if (session_) session_->startDragNodeByDragger(start, node, catcher, destination, tracking);
}

void SessionLogic::startMultipleDestDragger(const Vec2& start, Node* node, QVCatcherNode* catcher, const std::vector<std::string>& destinations,
                                            const std::vector<std::string>& fakes, eDragTrackingType tracking) {
    if (session_) session_->startMultipleDestDragger(start, node, catcher, destinations, fakes, tracking);
}

void SessionLogic::stopDragNodeByDragger() {
    if (session_) session_->stopDragNodeByDragger();
}

void SessionLogic::setDraggerLocalZOrder(int z) {
    if (session_) session_->setDraggerLocalZOrder(z);
}

bool SessionLogic::isDraggerEmpty() const { return !session_ || session_->isDraggerEmpty(); }
