#pragma once

#include <deque>
#include <string>

// The photos that the player has taken.
class PhotoStorage {
public:
    static PhotoStorage& getInstance();

    void resetProgress() { photos_.clear(); }
    void loadStoredPhotos();

    // Newest first.
    const std::deque<std::string>& getStoredPhotos() const { return photos_; }

private:
    std::deque<std::string> photos_;
};
