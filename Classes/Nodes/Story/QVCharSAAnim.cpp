#include "Classes/Nodes/Story/QVCharSAAnim.h"

#include "Classes/Nodes/Story/TapOutline.h"

void QVCharSAAnim::setContentSize(const engine::Size& size) {
    BSpineAnimation::setContentSize(size);
    updateDebugInfo();
}

void QVCharSAAnim::onNodeSetup() {
    tapOutline::prepare(*this);
    updateDebugInfo();
}

void QVCharSAAnim::setOwnResources(const std::string& skeletonPath, const std::string& atlasPath) {
    skeletonPath_ = skeletonPath;
    atlasPath_ = atlasPath;
}
