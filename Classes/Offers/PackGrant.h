#pragma once

#include "Classes/Offers/PackGrantListener.h"
#include "engine/core/ListenerList.h"

#include <map>

namespace engine {
class Node;
}

struct sPackContents {
    int energy = 0, hints = 0, boosters = 0, shards = 0, tickets = 0;
};

// Which cards of the store are marked.
struct sPackBadges {
    std::string popularCard;
    bool popular = false, bestValue = false;
};

// Hands out the packs of the store and of special offers. Nothing is paid for them.
class PackGrant {
public:
    static PackGrant& getInstance();
    void addListener(PackGrantListener* listener) { listeners_.add(listener); }
    void delListener(PackGrantListener* listener) { listeners_.remove(listener); }

    // As the store's configuration has it, whatever the season; null for an unknown one.
    const sPackContents* getPack(const std::string& packID) const;
    const sPackBadges& getBadges() const { return badges_; }
    // The contents fly from the node, which may be null.
    void takePack(std::string packID, engine::Node* from);

private:
    PackGrant();
    sPackContents contentsToday(const std::string& packID) const;

    std::map<std::string, sPackContents> packs_;
    sPackBadges badges_;
    engine::ListenerList<PackGrantListener> listeners_;
};
