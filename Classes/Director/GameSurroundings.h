#pragma once

// Lets the game's data, the player's profile and the audio manager reach the rest of the game, of which they know nothing.
void connectSurroundings();
