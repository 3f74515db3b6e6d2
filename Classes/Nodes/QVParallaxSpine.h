#pragma once

#include "Classes/Nodes/QVParallaxUnit.h"
#include "corvel/nodes/BSpineAnimation.h"

class QVParallaxSpine : public BSpineAnimation, public QVParallaxUnit {
public:
    // Always a node; where loading failed, an empty one that says why.
    static engine::RefPtr<QVParallaxSpine> createWithBinaryFile(const std::string& skeleton, const std::string& atlas, float scale = 1);
    QVParallaxSpine() : QVParallaxUnit(static_cast<engine::Node&>(*this)) {}
};
