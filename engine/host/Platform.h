#pragma once

#include <string>
#include <vector>

// What the game asks of the device around it.
namespace engine::platform {

// Opens an address in the player's browser or mail program, or in another app; without a display it is only noted.
// Addresses come from texts and servers, so nothing but web, mail and the apps named here before is taken; then the
// answer is true.
bool openUrl(const std::string& url);
// Names an app by a link into it: "sibling://play" lets all links be opened that begin with "sibling://".
void allowAppOf(const std::string& link);
const std::vector<std::string>& openedUrls();

// Without a display the game has a clipboard of its own.
void copyToClipboard(const std::string& text);
std::string clipboardText();

} // namespace engine::platform
