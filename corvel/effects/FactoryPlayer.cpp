/*
 * Makes a video player by its type name, which is matched exactly.
 */
#include "corvel/effects/FactoryPlayer.h"

#include "corvel/effects/TheoraPlayer.h"

std::unique_ptr<BVideoPlayerIntarface> FactoryPlayer::CreatePlayer(const std::string& type) {
    return type == "THEORA" ? std::make_unique<TheoraPlayer>() : nullptr;
}
