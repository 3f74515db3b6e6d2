#pragma once

#include "engine/core/Geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine { class Node; }
class BlackBarNode;
class CSPlayer;
class DialogElementsContainer;
class DialogNode;
class GameContainer;
class GameSession;
class MainSessionGui;

// What a player sees on the screen. Nothing here changes the game.
namespace walker::sight {

// Null while there is none.
GameSession* session();
MainSessionGui* hud();
// The open close-up, or else the scene.
GameContainer* innermost();
// Empty between scenes.
std::string sceneID();
bool isInCloseup();
// Who tells the story: a comic, the layer of the dialogs, the one that runs, and the narrator.
CSPlayer* comic();
DialogElementsContainer* dialogs();
DialogNode* dialog();
BlackBarNode* blackBar();
// What the running lesson says, and its step.
std::string lesson();
// Whether a room of the story is all there is to see.
bool isInPlainView();

// A node that shows, by its name, by names with slashes between them that each lie somewhere below the one before, or by a
// character's id. One in the open close-up comes first. Without a root, the whole screen is searched.
engine::Node* find(std::string_view name, engine::Node* root = nullptr);
// All that can be read on it.
std::string wordsOn(const engine::Node& node);
// Whether it listens for touches itself, and whether it would take one.
bool isControl(engine::Node& node);
bool takesTouches(engine::Node& node);
engine::Vec2 middleOf(const engine::Node& node);
bool isOnScreen(const engine::Vec2& place);
// Where a finger best meets it: inside its shape, and beside the catchers that lie on it.
engine::Vec2 placeToTouch(engine::Node& node);

// False while it is still dark.
bool isSceneOpen();
// Who keeps the player from acting; nobody when the game is at rest.
std::vector<std::string> locks();
// For a report: the scene, the locks, and what could be touched.
std::string describe();

} // namespace walker::sight
