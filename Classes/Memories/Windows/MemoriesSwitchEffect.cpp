#include "Classes/Cutscenes/Transitions/TransitionEffect.h"
#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Resources/SessionCreators.h"
#include "Classes/Story/StoryLine.h"
#include "corvel/text/BStringManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

#include <algorithm>

namespace {

const std::string startCard = "TT_MEM_START", endCard = "TT_MEM_END";

MemoriesManager& memories() { return MemoriesManager::getInstance(); }
std::string getString(const std::string& key) { return MemoriesManager::getString(key); }

// The last one whose moment has come.
std::string captionOf(std::string caption, const std::vector<sDayTimeOptions>& others) {
    for (const sDayTimeOptions& other : others)
        if (StoryLine::getInstance().isPointReached(other.triggerEvent)) caption = other.labelText;
    return caption;
}

// The card before an act, with the memory's name, the act's number and its time; and the one after it.
class MemoriesSwitchEffect : public TransitionEffect {
    void runTransitionEffect(const sTransitionEffectInfo& info) override {
        info_ = info;
        const sMemoriesActInfo act = memories().getCurrentMemorieActInfo();
        if (act.transitionSettings.contains(info_.id)) fades_ = act.transitionSettings.at(info_.id);
        initLabels(act);
        if (!info_.startSound.empty()) cacheSpecSound(SSG_TRANSITIONS, info_.startSound);
        stopAmbient();
        fadeIn();
    }

    std::string getSimpleTransitionID() const { return info_.id.starts_with(startCard) ? startCard : info_.id; }

    // The last one moves the card on.
    std::vector<std::string> getHeaders() const {
        if (info_.id == "TT_MEM_START_3") return {"mem_name", "act_number", "time_start"};
        if (info_.id == "TT_MEM_START_4") return {"mem_name", "act_number", "time_day", "time_number"};
        return {"act_ending"};
    }

    void initLabels(const sMemoriesActInfo& act) {
        const auto setLine = [this](const std::string& header, const std::string& text) { setLabelText(header + "|clipper|convar|current", text); };
        const int number = memories().getCurrentMemorieActNumber();
        setLine("mem_name", memories().getCurrentMemorieName());
        setLine("act_number", BStringManager::fillText(getString(info_.labelActStart), {number}));
        setLabelText("act_ending|clipper|current", BStringManager::fillText(getString(info_.labelActEnd), {number}));
        if (!act.strTime.empty()) return setLine("time_start", getString(act.strTime));
        setLine("time_day", getString(captionOf(act.strDay, act.strDayOptional)));
        setLine("time_number", captionOf(act.strDayTime, act.strDayTimeOptional));
    }

    // From one act straight into the next, it is the ending act that says how it is covered.
    bool usesFadeIn() const {
        if (!memories().isTransitionBetweenMemories() || getSimpleTransitionID() != startCard) return fades_.useFadeIn;
        const std::string& memory = memories().getCurrentMemID();
        const std::vector<sMemoriesActInfo> acts = memories().getMemoryActs(memory);
        const auto previous = std::ranges::find(acts, memories().getPreviousActName(memory, memories().getCurrentActID()), &sMemoriesActInfo::id);
        return previous != acts.end() && previous->transitionSettings.contains(endCard) ? previous->transitionSettings.at(endCard).useFadeIn : fades_.useFadeIn;
    }

    void fadeIn() {
        Node* background = getChildByName("background");
        const float seconds = background && usesFadeIn() ? info_.fadeInTime : 0;
        if (background) background->setOpacity(seconds > 0 ? 0 : 255);
        if (seconds > 0) background->runAction(engine::fadeIn(seconds));
        noticeAfter(seconds + info_.delayBeforeAnimation, "delay_before_animation");
        if (info_.delayBeforeSound != 0) noticeAfter(seconds + info_.delayBeforeSound, "delay_before_sound");
    }

    void fadeOut() {
        const float seconds = fades_.useFadeOut ? info_.fadeOutTime : 0;
        if (Node* background = getChildByName("background")) background->runAction(engine::fadeOut(seconds));
        noticeAfter(seconds, "faded_out");
    }

    void onStep(const std::string& header, const std::string& step) override {
        if (!header.empty() && header != getHeaders().back()) return;
        if (step == "delay_before_animation" || step == "delay_after_animation")
            for (const std::string& each : getHeaders()) playHeaderTrack(each, step == "delay_before_animation" ? "show" : "hide");

        if (step == (info_.delayBeforeSound == 0 ? "delay_before_animation" : "delay_before_sound")) {
            stopAllSounds();
            playStartSound();
        } else if (step == "show") {
            tell(&TransitionEffectListener::onTransitionEffectShowFinish);
            noticeAfter(info_.delayAfterAnimation, "delay_after_animation");
        } else if (step == "hide") {
            tell(&TransitionEffectListener::onTransitionEffectHideBegin);
            fadeOut();
        } else if (step == "faded_out") {
            distributeStoryPoint(info_.id + "@END");
            tell(&TransitionEffectListener::onTransitionEffectFinish);
        }
    }

    void tell(void (TransitionEffectListener::*event)(const std::string&)) {
        if (effectListener_) (effectListener_->*event)(getSimpleTransitionID());
    }

    sTransitionSeting fades_;
};

const SessionView<MemoriesSwitchEffect> switchEffect{ViewKey::ViewID, "MEM_SWITCH_EFFECT"};

} // namespace
