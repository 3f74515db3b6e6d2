#pragma once

#include "Classes/Gui/MainSessionGuiListener.h"
#include "Classes/Hud/Buttons/InfoBadgeListener.h"
#include "engine/ui/Layout.h"

#include <array>
#include <set>
#include <string>

class AchievementObject;
struct sCollectibleInfo;

// Announces achievements and found collectibles with badges that slide in, up to three at once, and leave together.
class InfoBadge : public engine::Layout, public engine::NodeExtListener, public MainSessionGuiListener {
public:
    static engine::RefPtr<InfoBadge> create() { return engine::make<InfoBadge>(); }

    void onNodeSetup() override;
    void onEnter() override;
    void setInfoBadgeListener(InfoBadgeListener* listener) { listener_ = listener; }
    void delInfoBadgeListener() { listener_ = nullptr; }

    // Nothing while three are showing.
    void showAchievementBadge(const AchievementObject* achievement);
    void showCollectibleBadge(const sCollectibleInfo* collectible);
    void hideCurrentlyShownBadges(eBadgeType type);
    void setBadgesTouchEnabled(bool enabled);
    bool isCollectibleBadgeShowing() const { return collectibleShowing_; }
    // Of the collectible shown last.
    const std::string& getCollectionID() const { return collectionID_; }
    // Clear of a display's cut-out.
    void updateCollectibleBadgePanelOffset();
    // The name of a sprite frame; empty for none.
    static std::string getAchievementBadgeIcon(const AchievementObject* achievement);

    void onNodeExtActionTrackCompleted(engine::NodeExt* node, const std::string& track) override;
    void onDeviceOrientationChanged(bool delayed) override;

protected:
    ~InfoBadge() override;

private:
    // -1 where all are taken.
    int takeSlot(eBadgeType type);
    engine::Widget* getSlotBadge(int slot) const;
    engine::Widget* getCollectibleBadge() const;
    void showBadge(engine::Widget& badge);
    void hideBadge(engine::Widget* badge);
    void onBadgeClick(engine::Widget& badge);

    std::array<eBadgeType, 3> slots_{};
    std::set<const engine::NodeExt*> appearing_; // whose track "show" runs
    bool collectibleShowing_ = false;
    std::string collectionID_;
    float collectibleBadgeX_ = 0;
    InfoBadgeListener* listener_ = nullptr;
};
