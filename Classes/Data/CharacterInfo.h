/*
 * Plain data for a character's avatar: its names, its body frame, the head's place and a frame for
 * each emotion given.
 */
#pragma once

#include "engine/core/Geometry.h"

#include <map>
#include <string>

/* DSCE_DEFAULT must stay 0, since the avatar loader takes a zero emotion for a key it doesn't
   know. */
enum eDialogSpeechCharacterEmotion {
    DSCE_DEFAULT, DSCE_ANGRY, DSCE_NORMAL, DSCE_SAD, DSCE_SMILING, DSCE_SURPRISED, DSCE_THOUGHTFUL, DSCE_LAUGH,
};

struct sCharacterAvatarInfo {
    std::string id, nameID;
    std::string packID, bodyFrameID;
    engine::Vec2 headPos;
    eDialogSpeechCharacterEmotion defaultEmotion = DSCE_DEFAULT;
    std::map<eDialogSpeechCharacterEmotion, std::string> emotionFrames;
};
