#include "Classes/MiniGames/Arcade/LockContact.h"
#include "Classes/MiniGames/Arcade/MGKatSuitcase.h"
#include "Classes/Sessions/Scripts/SceneLogic.h"
#include "engine/actions/Instants.h"
#include "engine/scene/Node.h"

#include <algorithm>

// The kinder lock of Bird's memory: the pick snaps under the nearest pin, and only a pin that it stands under can be the wrong one.
class MGBirdLuggage : public MGKatSuitcase {
    TimedAction getMoveUnderPinFunc() override {
        const Vec2 anchor = lockpick_->getAnchorPoint();
        return engine::setAnchor({std::ranges::min(lockpickFixAnchors_, {}, [&](float fix) { return std::abs(fix - anchor.x); }), anchor.y});
    }

    bool isPickedWrongPin(int index) const override {
        const auto pin = static_cast<size_t>(index);
        if (pin >= pins_.size()) return true;
        const float anchor = lockpick_->getAnchorPoint().x;
        const float upper = pin == 0 ? 1 : lockpickFixAnchors_[pin - 1];
        const float lower = pin + 1 == lockpickFixAnchors_.size() ? 0 : lockpickFixAnchors_[pin + 1];
        return lower < anchor && anchor <= upper && MGKatSuitcase::isPickedWrongPin(index);
    }

    bool checkContactPoint(const Vec2& point) const override { return point.x > lock_contact::nowhere; }

    void achieveWin() override {}
};

const SceneLogic<MGBirdLuggage> birdLuggage{"MG_BIRD_LUGGAGE", {"MEM_BIRD"}};
