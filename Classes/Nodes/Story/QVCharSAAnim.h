#pragma once

#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "corvel/nodes/BSpineAnimation.h"

#include <string>

// A character in the scene, as a skeleton.
class QVCharSAAnim : public BSpineAnimation, public QVCharSceneAvatar {
public:
    QVCharSAAnim() : QVCharSceneAvatar(static_cast<engine::Node&>(*this)) {}

    // The full paths of the files that it was made from.
    void setOwnResources(const std::string& skeletonPath, const std::string& atlasPath);
    bool checkIsOwnResources(const std::string& skeletonPath, const std::string& atlasPath) const {
        return skeletonPath == skeletonPath_ && atlasPath == atlasPath_;
    }

    void setContentSize(const engine::Size& size) override;
    void onNodeSetup() override;

private:
    std::string skeletonPath_, atlasPath_;
};
