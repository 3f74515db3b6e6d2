#pragma once

enum class eBadgeType { NONE, COLLECTIBLE, ACHIEVEMENT };

class InfoBadgeListener {
public:
    virtual ~InfoBadgeListener() = default;

    virtual void onCurrentlyShownBadgeStartHide() {}
    virtual void onCurrentlyShownBadgeFinishHide() {}
    virtual void onBadgeClicked(eBadgeType type) {}
};
