#include "Classes/Sessions/Scripts/Saved.h"

#include "Classes/Memories/MemoriesManager.h"
#include "Classes/Sessions/Scripts/ActSaved.h"
#include "Classes/Sessions/SessionServices.h"

using namespace sessions;

namespace saved {

bool load(const char* tag, const char* name, bool otherwise) {
    if (tag == currentAct) return MemoriesManager::getInstance().getMemSaveBool(name, otherwise);
    return tag ? profile().getBoolFromTag(tag, name, otherwise) : profile().getSessionBool(name, otherwise);
}

int load(const char* tag, const char* name, int otherwise) {
    if (tag == currentAct) return MemoriesManager::getInstance().getMemSaveInt(name, otherwise);
    return tag ? profile().getIntFromTag(tag, name, otherwise) : profile().getSessionInt(name, otherwise);
}

float load(const char* tag, const char* name, float otherwise) {
    return tag ? profile().getFloatFromTag(tag, name, otherwise) : profile().getSessionFloat(name, otherwise);
}

std::string load(const char* tag, const char* name, const char* otherwise) {
    if (tag == currentAct) return MemoriesManager::getInstance().getMemSaveString(name, otherwise);
    return tag ? profile().getStringFromTag(tag, name, otherwise) : profile().getSessionString(name, otherwise);
}

void store(const char* tag, const char* name, bool value) {
    if (tag == currentAct) return MemoriesManager::getInstance().setMemSaveValue(name, value);
    tag ? profile().setBoolToTag(tag, name, value) : profile().setSessionBool(name, value);
}

void store(const char* tag, const char* name, int value) {
    if (tag == currentAct) return MemoriesManager::getInstance().setMemSaveValue(name, value);
    tag ? profile().setIntToTag(tag, name, value) : profile().setSessionInt(name, value);
}

void store(const char* tag, const char* name, float value) { tag ? profile().setFloatToTag(tag, name, value) : profile().setSessionFloat(name, value); }

void store(const char* tag, const char* name, const std::string& value) {
    if (tag == currentAct) return MemoriesManager::getInstance().setMemSaveValue(name, value);
    tag ? profile().setStringToTag(tag, name, value) : profile().setSessionString(name, value);
}

} // namespace saved

Mark::operator bool() const { return isPoint_ ? story().isPointReached(name_) : Flag{name_}; }

void Mark::set() const {
    if (!isPoint_) Flag{name_}.set();
    else if (!*this) story().notifyStoryPointReached(name_);
}
