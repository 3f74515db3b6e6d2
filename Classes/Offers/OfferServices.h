#pragma once

#include "Classes/Director/GameDirector.h"
#include "Classes/Gui/GuiManager.h"
#include "Classes/Gui/IMainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Server/ServerCommunicator.h"

// Short ways to those whom ads, offers and their windows talk to in every other line. For their source files only.
namespace offerServices {

// No amount from outside is believed beyond this.
constexpr int largestReward = 10'000'000;

using metrics::report;

inline PlayerProfile& profile() { return PlayerProfile::getInstance(); }
inline InventorySystem& inventory() { return InventorySystem::getInstance(); }
inline GuiManager& windows() { return GuiManager::getInstance(); }
// Null while there is none.
inline IMainSessionGui* hud() { return windows().getMainGui(); }
inline int64_t serverTime() { return GameDirector::getInstance().getCurrentTime(); }

inline ServerCommunicator& server() {
    static ServerCommunicator nobody;
    ServerCommunicator* link = GameDirector::getInstance().getServerCommunicator();
    return link ? *link : nobody;
}

// Of the tag "PLAYER", and of "STATIC_VAR", which outlasts a jump in the story.
inline bool playerFlag(const std::string& key) { return profile().getBoolFromTag("PLAYER", key, false); }
inline void setPlayerFlag(const std::string& key, bool on) { profile().setBoolToTag("PLAYER", key, on); }
inline int playerNumber(const std::string& key) { return profile().getIntFromTag("PLAYER", key, 0); }
inline void setPlayerNumber(const std::string& key, int number) { profile().setIntToTag("PLAYER", key, number); }
inline bool staticFlag(const std::string& key) { return profile().getBoolFromTag("STATIC_VAR", key, false); }
inline void setStaticFlag(const std::string& key, bool on) { profile().setBoolToTag("STATIC_VAR", key, on); }

// The player has been told of the maker's account, and has neither signed up nor had its reward.
inline bool isAccountOnOffer() { return !server().isSablewrightIDInited() && staticFlag("SWID_WELC_SHOWED") && !staticFlag("SWID_reward"); }

} // namespace offerServices
