#include "Classes/Phone/PhotoStorage.h"

PhotoStorage& PhotoStorage::getInstance() {
    static PhotoStorage instance;
    return instance;
}

void PhotoStorage::loadStoredPhotos() {}
