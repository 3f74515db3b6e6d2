#include "Classes/Audio/MusicCollages.h"

#include "Classes/Audio/IAudioManager.h"

namespace {

const BValue* parameter(const BValue::Map& parameters, std::string_view name, BValue::Type type) {
    const auto found = parameters.find(name);
    return found != parameters.end() && found->second.checkType(type) ? &found->second : nullptr;
}

} // namespace

void MusicCollage::readMusic(const BValue::Map& parameters) {
    if (const BValue* id = parameter(parameters, "music_id", BValue::STRING)) setMusicID(id->getString());
}

void MusicCollage::play(bool looped) {
    if (getAudioManager()) getAudioManager()->playMusic(getMusicID(), looped);
}

void MusicCollage::fadeOut() {
    if (getAudioManager()) getAudioManager()->stopMusic(0);
}

engine::RefPtr<MusicCollage> MusicCollage::createNested(const BValue& value) const {
    if (!getAudioManager() || !value.isStringMap()) return nullptr;
    const BValue* const type = parameter(value.getValueMap(), "type", BValue::STRING);
    return type ? getAudioManager()->createMusicCollageByType(type->getString(), value.getValueMap()) : nullptr;
}

void TimePlayCollage::initWithParams(const BValue::Map& parameters) {
    readMusic(parameters);
    for (const BValue::Type number : {BValue::INT, BValue::FLOAT, BValue::DOUBLE})
        if (const BValue* duration = parameter(parameters, "duration", number)) setDuration(duration->getFloat());
}

void RepeatCollage::initWithParams(const BValue::Map& parameters) {
    if (const BValue* collage = parameter(parameters, "repeated_collage", BValue::MAP)) repeated_ = createNested(*collage);
    if (const BValue* count = parameter(parameters, "repeat_count", BValue::INT)) left_ = count->getInt();
    if (const BValue* endless = parameter(parameters, "repeat_forever", BValue::BOOL)) forever_ = endless->getBool();
}

void RepeatCollage::onActionStart() {
    if (repeated_) repeated_->run();
}

void RepeatCollage::onActionStop() {
    left_ = 0;
    if (repeated_) repeated_->stop();
}

void RepeatCollage::onTick(float seconds, float, float) {
    if (isFinish()) return;
    repeated_->update(seconds);
    if (!repeated_->isFinish()) return;
    if (!forever_ && --left_ == 0) return;
    repeated_->stop();
    repeated_->run();
}

void SequenceCollage::initWithParams(const BValue::Map& parameters) {
    const BValue* const collages = parameter(parameters, "nested_collages", BValue::VECTOR);
    if (!collages) return;
    for (const BValue& description : collages->getValueVector())
        if (auto collage = createNested(description)) queue_.push_back(std::move(collage));
}

void SequenceCollage::onActionStart() {
    queue_.insert(queue_.begin(), played_.begin(), played_.end());
    played_.clear();
    if (queue_.empty()) onActionFinish();
    else queue_.front()->run();
}

void SequenceCollage::onActionStop() {
    while (!queue_.empty()) stopFirst();
}

void SequenceCollage::onTick(float seconds, float, float) {
    if (queue_.empty()) return;
    queue_.front()->update(seconds);
    if (queue_.empty() || !queue_.front()->isFinish()) return;
    stopFirst();
    if (!queue_.empty()) queue_.front()->run();
}

void SequenceCollage::stopFirst() {
    const engine::RefPtr<MusicCollage> first = queue_.front();
    queue_.pop_front();
    played_.push_back(first);
    first->stop();
}
