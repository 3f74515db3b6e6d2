/*
 * Holds the settings of a cutscene as plain values: ids of sounds, of a branch and of an episode,
 * and two switches. Nothing here acts on them; they are set from a view's parameters and handed
 * out again as they were stored, with the branch id as the one exception.
 */
#pragma once

#include "engine/scene/Node.h"

// The settings of a cutscene, for its player to read. It is never seen.
class QVCSParams : public engine::Node {
public:
    QVCSParams() { setVisible(false); }

    // Joined by "|".
    void setAmbientsForCache(const std::string& ids) { ambientsForCache_ = ids; }
    // Comes back as the one joined string, so the reader has to split it.
    const std::string& getAmbientsForCache() const { return ambientsForCache_; }
    void setCasualGroupID(const std::string& id) { casualGroupID_ = id; }
    const std::string& getCasualGroupID() const { return casualGroupID_; }
    // Sounds of the transitions; empty for silence.
    void setStartSoundID(const std::string& id) { startSoundID_ = id; }
    const std::string& getStartSoundID() const { return startSoundID_; }
    void setFinishSoundID(const std::string& id) { finishSoundID_ = id; }
    const std::string& getFinishSoundID() const { return finishSoundID_; }
    // The name "NONE" is stored as an empty string, so readers need to test only for that: "NONE"
    // and "" both give "", while "A" stays "A".
    void setComicBranchID(const std::string& id) { comicBranchID_ = id == "NONE" ? "" : id; }
    const std::string& getComicBranchID() const { return comicBranchID_; }
    // Empty: the current chapter.
    void setComicEpisodeID(const std::string& id) { comicEpisodeID_ = id; }
    const std::string& getComicEpisodeID() const { return comicEpisodeID_; }
    void setReplaceAmbiance(bool replace) { replaceAmbiance_ = replace; }
    bool getReplaceAmbiance() const { return replaceAmbiance_; }
    void setStopCollageOnCSEnd(bool stop) { stopCollageOnEnd_ = stop; }
    bool getStopCollageOnCSEnd() const { return stopCollageOnEnd_; }

private:
    std::string ambientsForCache_, casualGroupID_, startSoundID_, finishSoundID_, comicBranchID_, comicEpisodeID_;
    // These defaults, like the empty strings above, agree with the initial values in the parameter
    // table; change both together.
    bool replaceAmbiance_ = false, stopCollageOnEnd_ = false;
};
