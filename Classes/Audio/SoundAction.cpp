/*
 * Builds sound actions, translates their enums to and from the names used in views, and describes
 * the action to the view system. An action holds only what to ask for; when its track reaches it,
 * perform passes that on to the listener. The name lists, the enums and the parameter table all
 * depend on the same numbering, so they have to be changed together.
 */
#include "Classes/Audio/SoundAction.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Nodes/GameAdapters.h"

#include <algorithm>

using engine::RefPtr;

namespace {

int placeAmong(const std::vector<std::string>& names, const std::string& name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? 0 : static_cast<int>(found - names.begin());
}

// A negative place turns into a huge size_t and so fails the range check as well: with the four
// action names, both -1 and 7 give "PLAY". The list must not be empty.
const std::string& nameAmong(const std::vector<std::string>& names, int place) { return names[static_cast<size_t>(place) < names.size() ? place : 0]; }

} // namespace

RefPtr<SoundAction> SoundAction::create(eSoundType type, eSoundActionType action, const std::string& group, const std::string& sound) {
    auto made = RefPtr<SoundAction>::adopt(new SoundAction);
    made->type_ = type;
    made->action_ = action;
    made->group_ = group;
    made->sound_ = sound;
    // Settled here once and for all: an action made during the transition stays silent even if it
    // is performed after it.
    made->silent_ = MemoriesManager::getInstance().isMemTransitionRunning();
    return made;
}

RefPtr<engine::Action> SoundAction::clone() const {
    const auto copy = create(type_, action_, group_, sound_);
    // create has just looked at the transition anew, so the copy has to get the original's answer
    // back, or a clone would differ from what it was cloned from.
    copy->silent_ = silent_;
    copy->listener_ = listener_;
    return copy;
}

void SoundAction::perform() {
    if (!silent_ && getSoundActionListener()) getSoundActionListener()->runSoundAction(type_, action_, group_, sound_);
}

const std::vector<std::string>& SoundAction::getStringListFromSoundTypeEnum() {
    static const std::vector<std::string> names{"CASUAL", "SPEC"};
    return names;
}

const std::vector<std::string>& SoundAction::getStringListFromActionTypeEnum() {
    // The order is that of eSoundActionType, as places are cast straight to the enum.
    static const std::vector<std::string> names{"PLAY", "PAUSE", "RESUME", "STOP"};
    return names;
}

eSoundType SoundAction::getSoundTypeFromString(const std::string& name) { return eSoundType(placeAmong(getStringListFromSoundTypeEnum(), name)); }
// "STOP" is at place 3 and gives SOUND_STOP. "stop" isn't found, as case counts, and gives place
// 0, SOUND_PLAY.
eSoundActionType SoundAction::getActionTypeFromString(const std::string& name) { return eSoundActionType(placeAmong(getStringListFromActionTypeEnum(), name)); }
std::string SoundAction::getStringFromSoundTypeEnum(eSoundType type) { return nameAmong(getStringListFromSoundTypeEnum(), type); }
std::string SoundAction::getStringFromActionTypeEnum(eSoundActionType action) { return nameAmong(getStringListFromActionTypeEnum(), action); }

// --- In views

namespace {

// Places in the params list below, whose order has to match.
enum eSoundActionParam { SAP_SOUND_TYPE, SAP_GROUP_ID, SAP_SOUND_ID, SAP_ACTION_TYPE };

// The name lists come from function-local statics, so they are ready whenever this constant is
// initialised.
const AType soundActionType{
    .type = AT_SOUND_ACTION, .name = "SoundAction", .schema = {AT_ACTION},
    .params = {{"sound_type", PK_STRING_LIST, 0, SoundAction::getStringListFromSoundTypeEnum()}, {"group_id", PK_STRING, ""},
               {"sound_id", PK_STRING, ""}, {"action_type", PK_STRING_LIST, 0, SoundAction::getStringListFromActionTypeEnum()}},
    .edit = {3, 2, 1, 0}, .save = {3, 2, 1, 0},
    .build = [](ATableAdapter& adapter, const sBGDActionInfo& info, engine::Node*) -> RefPtr<engine::Action> {
        // Stored by number or by name.
        const auto chosen = [&](int id) { return adapter.getListStringForParamValue(id, adapter.getParam(id, info)); };
        return SoundAction::create(SoundAction::getSoundTypeFromString(chosen(SAP_SOUND_TYPE)), SoundAction::getActionTypeFromString(chosen(SAP_ACTION_TYPE)),
                                   adapter.getParam(SAP_GROUP_ID, info).getString(), adapter.getParam(SAP_SOUND_ID, info).getString());
    },
};

// What its lists don't know counts as their first.
class AASoundAction : public AAGameAction {
public:
    AASoundAction() : AAGameAction(soundActionType) {}

private:
    void fillParamValueForListStringInternal(int id, const std::string& name, BValue& value) override {
        value = placeAmong(soundActionType.params[id].names, name);
    }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        // A stored name that the list knows is returned as it is. Anything else is read as a
        // number and used as a place, so 2 in the action list gives "RESUME".
        const std::vector<std::string>& names = soundActionType.params[id].names;
        const auto named = value.checkType(BValue::STRING) ? std::ranges::find(names, value.getString()) : names.end();
        return named != names.end() ? *named : nameAmong(names, value.getInt());
    }
};
const GameActionAdapter<AASoundAction> soundActionAdapter;

} // namespace
