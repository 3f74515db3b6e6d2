#pragma once

#include <string>
#include <vector>

class StoreWindow;

// The way from a resource's button to its offers in the store.
namespace storeShortcut {

// Null unless it is open.
StoreWindow* findOpenStore();
// Where the buttons lead to the store even when they could do something else.
bool isMenuOpen();
// Scrolled to a group of offers: "tickets", "shards", "time_boosters".
void open(const std::string& offers, const std::vector<std::string>& windowsToClose);

} // namespace storeShortcut
