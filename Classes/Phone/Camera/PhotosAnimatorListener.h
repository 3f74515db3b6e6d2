#pragma once

#include <string>

class PhotosAnimatorListener {
public:
    virtual ~PhotosAnimatorListener() = default;

    virtual void onPhotoAppearStart(size_t index) {}
    virtual void onAllPhotosStartFly() {}
    virtual void onPhotoFinishFly() {}
    // The animator may be removed here.
    virtual void onAllPhotosFinishFly(const std::string& photoGroupID) {}
};
