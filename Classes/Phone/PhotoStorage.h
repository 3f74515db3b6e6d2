#pragma once

#include "Classes/Data/ById.h"

#include <deque>
#include <string>

// The photos that the player has taken, and which big picture belongs to which small one. Photos are ids of resources.
class PhotoStorage {
public:
    static PhotoStorage& getInstance();

    void loadPhotoStorageConfig(const std::string& path);
    void resetProgress() { photos_.clear(); }
    void loadStoredPhotos();
    void saveStoredPhotos() const;

    // Newest first.
    const std::deque<std::string>& getStoredPhotos() const { return photos_; }
    void addNewPhotoIDToStore(const std::string& id);

    // A photo that has no other size stands for itself.
    std::string getSmallPhotoID(const std::string& id) const;
    std::string getBigPhotoID(const std::string& id) const;

private:
    PhotoStorage();

    std::deque<std::string> photos_;
    ById<std::string> bigBySmall_;
};
