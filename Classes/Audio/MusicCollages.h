#pragma once

#include "Classes/Audio/AudioAction.h"
#include "corvel/value/BValue.h"

#include <deque>

// A small programme of music. Its parameters come from the sound configuration; what is missing there, or of another
// kind, is ignored.
class MusicCollage : public AudioAction {
public:
    virtual void initWithParams(const BValue::Map& parameters) {}

protected:
    void readMusic(const BValue::Map& parameters);
    void play(bool looped);
    void fadeOut();
    // Of a collage inside this one; null where the value describes none.
    engine::RefPtr<MusicCollage> createNested(const BValue& value) const;
};

// Plays one piece for a while.
class TimePlayCollage : public MusicCollage {
public:
    void initWithParams(const BValue::Map& parameters) override;
    void onActionStart() override { play(false); }
    void onActionStop() override { fadeOut(); }
    void onActionFinish() override { fadeOut(); }
};

// Plays one piece until it is stopped.
class LoopPlayCollage : public MusicCollage {
public:
    void initWithParams(const BValue::Map& parameters) override { readMusic(parameters); }
    void onActionStart() override { play(true); }
    void onActionStop() override { fadeOut(); }
    bool isFinish() const override { return false; }
};

// Plays a collage several times, or for ever. Without a number, and once stopped, it only begins it, and is over at once.
class RepeatCollage : public MusicCollage {
public:
    void initWithParams(const BValue::Map& parameters) override;
    void onActionStart() override;
    void onActionStop() override;
    void onTick(float seconds, float remaining, float duration) override;
    bool isFinish() const override { return !repeated_ || (!forever_ && left_ == 0); }

private:
    engine::RefPtr<MusicCollage> repeated_;
    int left_ = 0;
    bool forever_ = false;
};

// Plays one collage after the other.
class SequenceCollage : public MusicCollage {
public:
    void initWithParams(const BValue::Map& parameters) override;
    void onActionStart() override;
    void onActionStop() override;
    void onTick(float seconds, float remaining, float duration) override;
    bool isFinish() const override { return queue_.empty(); }

private:
    void stopFirst();

    std::deque<engine::RefPtr<MusicCollage>> queue_, played_;
};
