/*
 * Describes a cutscene's settings to the view system: a table of keys with their accessors, the
 * type info that lists which rows are edited and saved, and an adapter object built from the two.
 * All the rows are plain ones but the branch, which is picked from a list.
 */
#include "Classes/Cutscenes/Nodes/QVCSParams.h"

#include "Classes/Nodes/GameAdapters.h"

namespace {

// One number for each of the eight rows of csParamsParams, to be kept in step with it.
const ParamIds allCSParams{0, 1, 2, 3, 4, 5, 6, 7};
const NTypeInfo csParamsInfo{.type = NT_CS_PARAMS, .name = "CSParams", .schema = {NT_CS_PARAMS}, .edit = allCSParams, .save = allCSParams, .crossTarget = allCSParams};

// Starts as an ordinary string row and is then turned into a list, keeping its accessors. The
// choice "NONE" stands for an empty string, which is also the initial value.
NParam<QVCSParams> branchParam() {
    NParam<QVCSParams> row = param("comic_branch_id", "", &QVCSParams::setComicBranchID, &QVCSParams::getComicBranchID);
    row.kind = PK_STRING_LIST;
    row.names = {{"NONE", ""}, {"A", "A"}, {"B", "B"}, {"SINGLE", "SINGLE"}};
    return row;
}

const std::vector<NParam<QVCSParams>> csParamsParams{
    param("finish_sound_id", "", &QVCSParams::setFinishSoundID, &QVCSParams::getFinishSoundID),
    param("start_sound_id", "", &QVCSParams::setStartSoundID, &QVCSParams::getStartSoundID),
    param("sound_casual_group", "", &QVCSParams::setCasualGroupID, &QVCSParams::getCasualGroupID),
    branchParam(),
    param("ambients_for_cache", "", &QVCSParams::setAmbientsForCache, &QVCSParams::getAmbientsForCache),
    param("comic_episode_id", "", &QVCSParams::setComicEpisodeID, &QVCSParams::getComicEpisodeID),
    param("replace_ambiance", false, &QVCSParams::setReplaceAmbiance, &QVCSParams::getReplaceAmbiance),
    param("stop_collage_on_end", false, &QVCSParams::setStopCollageOnCSEnd, &QVCSParams::getStopCollageOnCSEnd),
};

class NAQVCSParams : public NAGameNode<QVCSParams> {
public:
    NAQVCSParams() : NAGameNode(csParamsInfo, csParamsParams) {}

private:
    CreationSchema createCreationSchemaInternal() override { return {}; }
};
const GameNodeAdapter<NAQVCSParams> csParamsAdapter;

} // namespace
