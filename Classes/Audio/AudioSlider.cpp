#include "Classes/Audio/AudioSlider.h"

#include "Classes/Audio/AudioManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Resources/SessionCreators.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"

#include <algorithm>

using engine::Vec2;

namespace {
const SessionNode<AudioSlider> audioSlider{"AUDIO_SLIDER"};
}

void AudioSlider::onNodeSetup() {
    AudioManager::getInstance()->loadLocalProgress();
    if (getName() == "music_bar") type_ = SLIDER_MUSIC;
    if (getName() == "effect_bar") type_ = SLIDER_EFFECTS;
    if (getName() == "voice_bar") type_ = SLIDER_VOICE;
    bar_ = getChildByName(getName());
    dot_ = bar_ ? bar_->getChildByName("circle") : nullptr;
    if (dot_) dotStartX_ = dot_->getPositionX();

    const auto touches = engine::TouchListener::create();
    touches->onBegan = [this](engine::Touch& touch, engine::Event&) { return onTouchBegan(touch.location); };
    touches->onMoved = [this](engine::Touch& touch, engine::Event&) {
        if (isLive()) setSliderByTouchLoc(touch.location);
    };
    touches->onEnded = touches->onCancelled = [this](engine::Touch&, engine::Event&) { onTouchEnded(); };
    engine::Stage::get().events().add(touches, *this);
    setSliderStartPos();
}

void AudioSlider::setAdditionalPercent(int extra, int minEffectsVolume) {
    if (extra < 0 || extra > 100) return;
    extraPercent_ = extra;
    minEffectsVolume_ = minEffectsVolume;
    setSliderStartPos();
}

void AudioSlider::setSliderStartPos() {
    if (!dot_) return;
    const PlayerProfile& profile = PlayerProfile::getInstance();
    const int saved = type_ == SLIDER_VOICE ? profile.loadVoiceVolume() : type_ == SLIDER_EFFECTS ? profile.loadSoundVolume() : profile.loadMusicVolume();
    const int volume = std::min(saved, 100);
    const float part = volume > extraPercent_ ? static_cast<float>(volume - extraPercent_) / static_cast<float>(100 - extraPercent_) : 0;
    dot_->setPositionX(dotStartX_ + travel() * part);
}

void AudioSlider::setVolume(int volume) {
    AudioManager& audio = *AudioManager::getInstance();
    switch (type_) {
    case SLIDER_MUSIC: return audio.setGlobalMusicVolume(volume);
    case SLIDER_EFFECTS: return audio.setGlobalSoundVolume(volume, volume == 0 ? 0 : std::max(volume, minEffectsVolume_));
    case SLIDER_VOICE: return audio.setGlobalVoiceVolume(volume);
    }
}

bool AudioSlider::isNear(const Node& part, const Vec2& point) const {
    const Vec2 margin = dot_->getContentSize().toVec() * 0.34f;
    const engine::Rect box = part.getBoundingBox();
    return engine::Rect(box.origin - margin, engine::Size(box.size.toVec() + margin * 2)).contains(point);
}

bool AudioSlider::onTouchBegan(const Vec2& world) {
    if (!isLive()) return false;
    if (checkIfSliderDotTouched(bar_->convertToNodeSpace(world))) return true;
    if (!checkIfSliderTouched(convertToNodeSpace(world))) return false;
    setSliderByTouchLoc(world);
    return true;
}

void AudioSlider::onTouchEnded() {
    if (enabled_) BGameManager::getInstance()->getProfileManager()->flushData();
}

void AudioSlider::setSliderByTouchLoc(const Vec2& world) {
    if (travel() <= 0) return;
    const float way = std::clamp(bar_->convertToNodeSpace(world).x - dotStartX_, 0.0f, travel()), part = way / travel();
    dot_->setPositionX(dotStartX_ + way);
    setVolume(part <= 0.004 ? 0 : static_cast<int>(part * static_cast<float>(100 - extraPercent_) + static_cast<float>(extraPercent_)));
}
