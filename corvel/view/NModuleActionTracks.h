#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/actions/Action.h"
#include "engine/scene/Node.h"

// The named action tracks of a node, and those of them that run.
class NModuleActionTracks : public engine::NodeModule {
public:
    using Tracks = std::map<std::string, BGDTrack>;
    ~NModuleActionTracks() override;

    bool addActionTrack(const std::string& name, const BGDTrack& actions);
    bool renameActionTrack(const std::string& from, const std::string& to);
    bool delActionTrack(const std::string& name) { return tracks_.erase(name) > 0; }
    bool isActionTrackExists(const std::string& name) const { return tracks_.contains(name); }
    const Tracks& getActionsTracksMap() const { return tracks_; }
    void setActionsTracksMap(const Tracks& tracks) { tracks_ = tracks; }
    void clearActionsTracksMap() { tracks_.clear(); }
    const BGDTrack* getTrackActions(const std::string& name) const;

    // The action, followed by word of its completion; not started.
    engine::RefPtr<engine::Action> prepareActionTrack(const std::string& name, engine::RefPtr<engine::Action> action);
    engine::Action* playActionTrack(const std::string& name, engine::RefPtr<engine::Action> action);
    // Whether it ran. Nobody hears of a completion.
    bool stopActionTrack(const std::string& name);
    void onActionTrackCompleted(const std::string& name);
    void removeTrackFromCache(const std::string& name) { running_.erase(name); }
    void clearTracksCache() { running_.clear(); }

private:
    Tracks tracks_;
    std::map<std::string, engine::RefPtr<engine::Action>> running_;
    // Prepared tracks outlive this module; they look here before they call it.
    std::shared_ptr<NModuleActionTracks*> self_ = std::make_shared<NModuleActionTracks*>(this);
};
