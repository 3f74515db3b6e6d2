#pragma once

#include "Classes/Audio/CueListener.h"
#include "Classes/Cutscenes/Sound/CSAudioListener.h"
#include "engine/actions/Action.h"

// A cue in a cutscene's track. Whoever builds the track tells it of the player; without one it does nothing.
class CSAudioFunc : public engine::InstantAction {
public:
    void setCSAudioListener(const CueListener<CSAudioListener>& listener) { listener_ = listener; }
    CSAudioListener* getCSAudioListener() const { return listener_.get(); }

    engine::RefPtr<engine::Action> clone() const final {
        const auto cue = copy();
        cue->listener_ = listener_;
        return cue;
    }
    engine::RefPtr<engine::Action> reverse() const final { return clone(); }

private:
    virtual engine::RefPtr<CSAudioFunc> copy() const = 0;
    virtual void tell(CSAudioListener& listener) const = 0;

    void perform() final {
        if (CSAudioListener* listener = getCSAudioListener()) tell(*listener);
    }

    CueListener<CSAudioListener> listener_;
};
