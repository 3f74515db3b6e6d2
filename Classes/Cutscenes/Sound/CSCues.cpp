/*
 * Makes the sound cue, converts its duration limit between number and name, and registers the five
 * kinds of audio cue as actions that views can hold. For each kind a description gives the name,
 * the parameters and a function that builds the cue from stored values. The cues are built without
 * a listener, which has to be set before they do anything.
 */
#include "Classes/Cutscenes/Sound/CSCues.h"

#include "Classes/Nodes/GameAdapters.h"

using engine::RefPtr;

RefPtr<CSSound> CSSound::create(const std::string& soundID, const std::string& maxDurationName) {
    auto cue = RefPtr<CSSound>::adopt(new CSSound);
    cue->soundID_ = soundID;
    cue->maxDuration_ = getMaxSoundDurationTypeFromStr(maxDurationName);
    return cue;
}

// The limit goes out as a name and comes back as the same number. Loop and delay have to be copied
// by hand, since create() doesn't take them; the listener is copied by clone(). A new field must
// be added here, or clones lose it.
RefPtr<CSAudioFunc> CSSound::copy() const {
    const auto cue = create(soundID_, getMaxSoundDurationStrFromType(maxDuration_));
    cue->setLoop(loop_);
    cue->setLoopDelay(loopDelay_);
    return cue;
}

// The place of a name is its number in eCSMaxSoundDuration, so the order matters. The list is made
// on first use, which lets the static description below ask for it while it is itself being set
// up.
const std::vector<std::string>& CSSound::getMaxSoundDurationTypesVec() {
    static const std::vector<std::string> names{"SINGLE_FRAME", "NOT_RESTRICTED"};
    return names;
}

eCSMaxSoundDuration CSSound::getMaxSoundDurationTypeFromStr(const std::string& name) {
    // Any other name, an empty one included, gives the stricter limit, a single frame.
    return name == getMaxSoundDurationStrFromType(CSMSD_NOT_RESTRICTED) ? CSMSD_NOT_RESTRICTED : CSMSD_SINGLE_FRAME;
}

std::string CSSound::getMaxSoundDurationStrFromType(eCSMaxSoundDuration type) {
    // The cast turns a negative number into a huge one, so a single comparison guards both ends: 1
    // gives "NOT_RESTRICTED", while 2 and -1 give an empty string.
    return static_cast<size_t>(type) < getMaxSoundDurationTypesVec().size() ? getMaxSoundDurationTypesVec()[type] : std::string();
}

// --- In views

namespace {

using Built = RefPtr<engine::Action>;

// Positions in the params list of AACSSound; reorder both together.
enum eCSSoundParam { CSP_LOOP_DELAY, CSP_LOOPED, CSP_SOUND_ID, CSP_MAX_DURATION };

const AType AACSSound{
    .type = AT_CS_SOUND, .name = "CSSound", .schema = {AT_ACTION},
    .params = {{"loop_delay", PK_FLOAT, 0.0f}, {"looped", PK_BOOL, false}, {"sound_id", PK_STRING, ""},
               {"max_sound_duration", PK_STRING_LIST, "SINGLE_FRAME", CSSound::getMaxSoundDurationTypesVec()}},
    .edit = {0, 1, 2, 3}, .save = {0, 1, 2, 3},
    .build = [](ATableAdapter& adapter, const sBGDActionInfo& info, engine::Node*) -> Built {
        // Stored by name or by number.
        BValue duration = adapter.getParam(CSP_MAX_DURATION, info);
        // A stored 1 becomes "NOT_RESTRICTED". An unknown number such as 7 becomes an empty name,
        // which create() then takes as a single frame.
        if (duration.checkType(BValue::INT)) duration = CSSound::getMaxSoundDurationStrFromType(eCSMaxSoundDuration(duration.getInt()));
        const auto cue = CSSound::create(adapter.getParam(CSP_SOUND_ID, info).getString(), duration.getString());
        cue->setLoop(adapter.getParam(CSP_LOOPED, info).getBool());
        cue->setLoopDelay(adapter.number(CSP_LOOP_DELAY, info));
        return cue;
    },
};

// For cues that need just an id: the one parameter, number 0, is stored under the given key and
// handed to the cue's create().
template <class Cue> AType startCueType(eActionType type, const char* name, const char* key) {
    return {.type = type, .name = name, .schema = {AT_ACTION}, .params = {{key, PK_STRING, ""}}, .edit = {0}, .save = {0},
            .build = [](ATableAdapter& adapter, const sBGDActionInfo& info, engine::Node*) -> Built { return Cue::create(adapter.getParam(0, info).getString()); }};
}

template <class Cue> AType stopCueType(eActionType type, const char* name) {
    return {.type = type, .name = name, .schema = {AT_ACTION}, .params = {}, .edit = {}, .save = {},
            .build = [](ATableAdapter&, const sBGDActionInfo&, engine::Node*) -> Built { return Cue::create(); }};
}

const AType AACSAmbientON = startCueType<CSAmbientON>(AT_CS_AMBIENT_ON, "CSAmbientON", "ambient_id");
const AType AACSAmbientOFF = stopCueType<CSAmbientOFF>(AT_CS_AMBIENT_OFF, "CSAmbientOFF");
const AType AACSMusicCollage = startCueType<CSMusicCollage>(AT_CS_MUSIC_COLLAGE, "CSMusicCollage", "collage_id");
const AType AACSStopMusicCollage = stopCueType<CSStopMusicCollage>(AT_CS_STOP_MUSIC_COLLAGE, "CSStopMusicCollage");

// Holds pointers to the descriptions above, so each must outlive it; a new cue type has to be
// added to this list as well.
const GameActionTypes cueTypes{&AACSSound, &AACSAmbientON, &AACSAmbientOFF, &AACSMusicCollage, &AACSStopMusicCollage};

} // namespace
