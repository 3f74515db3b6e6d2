#pragma once

#include <string>

// Hears how a cutscene goes, in this order.
class CSPlayerListener {
public:
    virtual ~CSPlayerListener() = default;

    virtual void onCSStarted(const std::string& cutsceneID) {}
    virtual void onCSStartShowFirstPage(const std::string& cutsceneID) {}
    virtual void onCSStartShowFirstPageForMonitoring(const std::string& cutsceneID) {}
    // The last page is over, or skipped; the player still covers the screen.
    virtual void onCSFinishShowLastPage(const std::string& cutsceneID) {}
    // The player has faded, and is about to remove itself.
    virtual void onCSEnded(const std::string& cutsceneID) {}
    virtual void onCSDestroyed(const std::string& cutsceneID) {}
};
