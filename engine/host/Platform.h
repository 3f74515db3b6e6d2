#pragma once

#include <string>
#include <string_view>
#include <vector>

// What the game asks of the device around it.
namespace engine::platform {

// Opens an address in the player's browser or mail program; without a display it is only noted.
// Addresses come from texts and servers, so nothing but web and mail is taken; then the answer is true.
bool openUrl(const std::string& url);
const std::vector<std::string>& openedUrls();

// Tells the player something that the game can't show by itself. It must never hold the game up, so it goes to the log.
void showMessage(std::string_view title, std::string_view text);

// Without a display the game has a clipboard of its own.
void copyToClipboard(const std::string& text);
std::string clipboardText();

} // namespace engine::platform
