/*
 * Gives a sound manager made without arguments the Android implementation.
 */
#include "corvel/audio/BSoundManager.h"

#include "corvel/audio/BSoundImplementation_Android.h"

BSoundManager::BSoundManager() : BSoundManager(std::make_unique<BSoundImplementation_Android>()) {}
