#include "Classes/HiddenObjects/HOSessionLogic.h"
#include "Classes/Sessions/GameSession.h"
#include "tools/walker/Player.h"
#include "tools/walker/Search.h"
#include "tools/walker/Sight.h"

namespace walker {

namespace {

bool turnCarousel(Player& player) {
    const auto& room = static_cast<const HOSessionLogic&>(*sight::session()->getSessionLogic());
    const engine::Node* swipe = sight::find("cr_swipe");
    const auto isWanted = [](const sGHObjInfo& listed) { return !listed.taken && listed.containerName == "cu_candy_carousel"; };
    if (!swipe || std::ranges::none_of(room.getRecordedHOList(), isWanted)) return false;
    const engine::Size size = swipe->getContentSize();
    player.slide(std::array{swipe->convertToWorldSpace({size.width * 0.8f, size.height / 2}), swipe->convertToWorldSpace({size.width * 0.2f, size.height / 2})});
    player.game().pass(1);
    return true;
}

const Knack carousel{"HO_DINING_HALL", "cu_candy_carousel", turnCarousel};

} // namespace

} // namespace walker
