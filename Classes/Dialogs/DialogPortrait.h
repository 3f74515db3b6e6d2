#pragma once

#include "engine/render/Sprite.h"

#include <string>

struct sCharacterAvatarInfo;
struct sDialogSpeechInfo;

// The speaker of a speech, as dialogs and their history show them.
namespace dialogPortrait {

// Of the character whose name is shown: "CHAR_MIRA_PHONE" goes by that of "CHAR_MIRA". Null where neither is known.
const sCharacterAvatarInfo* findSpeaker(const sDialogSpeechInfo& speech);
// Empty for nobody.
std::string speakerName(const sDialogSpeechInfo& speech);

// Both put the portrait into an empty holder, which takes its size.
// A body with the head of the speech's emotion, from a character's texture pack.
void showFromRecord(engine::Node& holder, const sCharacterAvatarInfo& character, const sDialogSpeechInfo& speech);
// A sprite of the view "AVATARS" with a child for each emotion, for speeches of another part of the game. Null where there is none.
engine::Sprite* showFromView(engine::Node& holder, const sDialogSpeechInfo& speech);

} // namespace dialogPortrait
