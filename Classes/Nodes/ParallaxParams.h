#pragma once

#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Nodes/QVParallaxUnit.h"

// The rows that parallax sprites and skeletons share, and further ones.
inline std::vector<NParam<QVParallaxUnit>> parallaxParams(std::initializer_list<NParam<QVParallaxUnit>> further = {}) {
    using Unit = QVParallaxUnit;
    std::vector<NParam<Unit>> rows{
        listParam("limit_side", Unit::NO_LIMIT, &Unit::setLimitSide, &Unit::getLimitSide, {{"LEFT", Unit::LEFT}, {"RIGHT", Unit::RIGHT}, {"NO_LIMIT", Unit::NO_LIMIT}}),
        param("smooth_slide", false, &Unit::setIsSmoothSlideEnable, &Unit::isSmoothSlideEnable),
        param("smooth_zone", 0.3f, &Unit::setSmoothStartRelativeZone, &Unit::getSmoothStartRelativeZone),
    };
    rows.insert(rows.end(), further);
    return rows;
}
