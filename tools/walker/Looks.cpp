#include "tools/walker/Looks.h"

#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Nodes/Story/QVCharSceneAvatar.h"
#include "Classes/Sessions/GameSession.h"
#include "corvel/particles/BMagicParticle.h"
#include "engine/render/DrawNode.h"
#include "engine/render/Sprite.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "tools/game-server/Json.h"
#include "tools/walker/Player.h"
#include "tools/walker/Sight.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

namespace walker {

namespace {

using Look = Looks::Look;
using Things = Looks::Things;

const std::string stirring = "~", pose = "(of a person)";
constexpr const char *keptName = "looks.json", *notesName = "other-looks.txt";

// Differences that are meant, and why.
const std::pair<std::string, const char*> meant[] = {
    {"POOL_PATIO_CH2_DARK_DAY/anim_board", "it floats there from the next visit on"},
    {"DINNING_HALL_CH3/closed_fb", "the box is carried off between two visits"},
    {"DINNING_HALL_CH3/open_fb_2", "the box is carried off between two visits"},
    {"DINNING_HALL_CH3/CHAR_FREDDIE", "gone by the next visit"},
    {"CAVE_ROOM_CH4/button_press", "the wardrobe's shut door hides it"},
    {"CAVE_ROOM_CH4/polo1", "the wardrobe's shut door hides it"},
    {"CAVE_ROOM_CH4/polo2", "the wardrobe's shut door hides it"},
    {"CAVE_ROOM_CH4/towel_patch_1", "the wardrobe's shut door hides it"},
    {"MASTER_SUITE_CH5/hand_with_recipe", "whoever has read the recipe has put it down"},
    {"WORKSHOP_CH6/c_kat_s4", "she has nothing in her hands yet, but next time it will be another thing"},
    {"COURTYARD_CH6/light_behind_door", "it is lit from the next visit on"},
    {"GAME_ROOM_CH8/pause", "he races on between two visits"},
    {"GAME_ROOM_CH8/pause_light", "he races on between two visits"},
    {"GAME_ROOM_CH8/pause_car_light_", "he races on between two visits"},
    {"GAME_ROOM_CH8/anim_videogame", "he races on between two visits"},
    {"FOYER_CH10/door_2st_d", "whoever leaves shuts it"},
    {"TERRACE_NIGHT became TERRACE_CH10", "chapter 10's own terrace opens before the explosion, too, when the game is started again there"},
    {"BOATHOUSE_CH10/CHAR_KAT", "gone by the next visit"},
    {"CAVE_ROOM_CH12/c_admiral_s1", "the gun that he has put away is shrunk to nothing from the next visit on"},
    {"DINNING_HALL_CH14/bandages", "the box is put away between two visits"},
    {"COURTYARD_CH14/light_behind_door", "it is lit from the next visit on"},
    {"OVERLOOK_CH15/anim_door_lighthouse", "the open door is another picture than the one that opens"},
    {"OVERLOOK_CH15/anim_door_lighthouse_2", "the open door is another picture than the one that opens"},
    {"AQUA_ROOM_CH16/cr_consumer", "the close-up has one of the same name, and both are remembered as one"},
    {"AQUA_ROOM_CH16/cr_cu_brush_hair_mirror", "the text that it waits for is still being read"},
    {"ABANDONED_HOUSE_CH17/box", "the moved box is another picture than the one that moves"},
    {"ABANDONED_HOUSE_CH17/box_2", "the moved box is another picture than the one that moves"},
    {"GARDEN_CH17/anim_door_r", "the open door is another picture than the one that opens"},
    {"GARDEN_CH17/anim_door_r_idle", "the open door is another picture than the one that opens"},
    {"GARDEN_CH17/anim_door_r2", "the open door is another picture than the one that opens"},
    {"GARDEN_CH17/cr_key_consumer", "the close-up has one of the same name, and both are remembered as one"},
    {"DINNING_HALL_CH18/aid_kit", "Kat takes it with her"},
    {"DINNING_HALL_CH18/cr_garden/shut", "the garden opens from the next visit on"},
    {"DINNING_HALL_CH18/CHAR_KAT", "gone by the next visit"},
    {"DINNING_HALL_CH18/CHAR_ZIVUZ", "gone by the next visit"},
    {"DINNING_HALL_CH18/CHAR_ADMIRAL", "gone by the next visit"},
    {"COURTYARD_CH19/CHAR_ZIVUZ", "gone by the next visit"},
    {"COURTYARD_CH19/light_behind_door", "it is lit from the next visit on"},
    {"SECURITY_CH21/screen_all", "the recording is over by the next visit"},
    {"POOL_PATIO_CH21/cr_gothic_door_item", "the key that it waits for is used up"},
    {"LIGHTHOUSE_CH24/cr_crowbar_consumer", "the close-up has one of the same name, and both are remembered as one"},
    {"GARDEN_CH25/anim_door_l", "the open door is another picture than the one that opens"},
    {"GARDEN_CH25/anim_door_l2", "the open door is another picture than the one that opens"},
    {"HALLWAY_CH26/CHAR_ZIVUZ", "gone by the next visit"},
    {"LIBRARY_CH28/canvas2", "the slides are put away between two visits"},
    {"LIBRARY_CH28/canvas3", "the slides are put away between two visits"},
    {"LIBRARY_CH28/mg2_4/light", "the slides are put away between two visits"},
    {"VAULT_CH30/anim_door", "the open door is another picture than the one that opens"},
    {"VAULT_CH30/door_op_l", "the open door is another picture than the one that opens"},
    {"VAULT_CH30/door_op_r", "the open door is another picture than the one that opens"},
    {"CLIFFSIDE_CH30/CHAR_ZIVUZ", "gone by the next visit"},
    {"ENTRANCE_HALL_CH33/cr_cu_entrance_hall_book", "it can be had again from the next visit on"},
    {"RAVODAVU_KEEP_CH34/CHAR_ZIVUZ", "gone by the next visit"},
    {"SECURITY_CH35/chair_2", "it is put back between two visits"},
    {"SECURITY_CH35/chair_3", "it is put back between two visits"},
    {"AQUA_ROOM_CH40/cr_purse_consumer", "the close-up has one of the same name, and both are remembered as one"},
    {"VAULT_CH40/CHAR_ZIVUZ", "gone by the next visit"},
    {"FOYER_CH40/CHAR_VOVIR", "gone by the next visit"},
    {"FOYER_CH40/bags", "they are carried off between two visits"},
    {"DINNING_HALL_CH40/CHAR_ZIVUZ", "gone by the next visit"},
    {"TERRACE_CH40/CHAR_ZIVUZ", "gone by the next visit"},
};

// Also what hangs on it.
bool isMeant(const std::string& name) {
    return std::ranges::any_of(meant, [&](const auto& difference) { return (name + "/").starts_with(difference.first + "/"); });
}

// Of a skeleton, the pictures that it shows, and roughly where.
std::string pictureOf(engine::Node& node) {
    auto* skeleton = dynamic_cast<engine::SkeletonRenderer*>(&node);
    std::string picture;
    if (!skeleton || !skeleton->getSkeleton()) return picture;
    for (const auto& slot : skeleton->getSkeleton()->getSlots()) {
        if (!slot.getAttachment() || slot.getColor().a < 0.05f || !skeleton->isSlotVisible(slot.getName())) continue;
        const engine::Vec2 place = slot.getBone().getWorldPosition() * (1 / 25.0f);
        picture += slot.getName() + ":" + slot.getAttachment()->name + "@" + std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y)) + " ";
    }
    return picture;
}

// What a hint has put over the room is gone in a moment.
bool isOfHint(const std::string& name) { return name.starts_with("hint_") || (!name.empty() && name.find_first_not_of("0123456789") == std::string::npos); }

// They move with the view.
constexpr std::string_view arrowsOfWays = "teleports_controller";

// Layers without a name only scroll.
void gather(const engine::Node& outer, const std::string& outerName, Things& things) {
    for (const auto& child : outer.getChildren()) {
        if (!child->isVisible() || child->getDisplayedOpacity() < 12 || dynamic_cast<BMagicParticle*>(child.get())) continue;
        if (outerName.find('/') == std::string::npos && (isOfHint(child->getName()) || child->getName() == arrowsOfWays)) continue;
        const bool isBare = std::ranges::all_of(child->getChildren(), [](const auto& inner) { return dynamic_cast<engine::DrawNode*>(inner.get()) != nullptr; }); // a catcher's outline
        if (isBare && !dynamic_cast<engine::Sprite*>(child.get()) && !dynamic_cast<engine::SkeletonRenderer*>(child.get())) continue; // nothing to see
        std::string name = outerName;
        if (!child->getName().empty()) {
            name += "/" + child->getName();
            while (things.contains(name)) name += "'";
            things[name] = {{child->getPositionX(), child->getPositionY(), child->getRotation(), child->getScaleX(), child->getScaleY(), static_cast<float>(child->getOpacity())}, pictureOf(*child)};
        }
        if (const auto* avatar = dynamic_cast<QVCharSceneAvatar*>(child.get())) {
            things[name].second += pose;
            things.try_emplace(outerName.substr(0, outerName.find('/')) + "/" + avatar->getCSACharID()); // in whatever pose
        } else gather(*child, name, things);
    }
}

bool isSame(const Look& one, const Look& other) {
    constexpr std::array<float, 6> tolerances{10, 10, 6, 0.1f, 0.1f, 60};
    for (size_t i = 0; i < tolerances.size(); ++i)
        if (std::abs(one.first[i] - other.first[i]) >= tolerances[i]) return false;
    return one.second == other.second;
}

// The words that only the first has.
std::string wordsWithout(const std::string& words, const std::string& others) {
    std::istringstream stream(words);
    std::string rest;
    for (std::string word; stream >> word;)
        if ((" " + others).find(" " + word + " ") == std::string::npos) rest += " " + word;
    return rest;
}

std::string describe(const Look& look) {
    const auto& [x, y, rotation, scaleX, scaleY, opacity] = look.first;
    char text[120];
    std::snprintf(text, sizeof text, "at %.0f,%.0f turned by %.0f scaled by %.1f,%.1f opacity %.0f", x, y, rotation, scaleX, scaleY, opacity);
    return text;
}

Things lookAround(GameRun& game) {
    Things things;
    for (int glance = 0; glance < 5 && sight::session(); ++glance) {
        Things now;
        const engine::Node& room = *sight::session()->getContainerNode();
        gather(room, room.getName(), now);
        if (glance == 0) things = now;
        for (auto& [name, look] : things)
            if (!now.contains(name) || !isSame(look, now[name])) look.second = stirring;
        for (const auto& [name, look] : now)
            if (!things.contains(name)) things[name] = {look.first, stirring};
        game.pass(0.45);
    }
    return things;
}

std::string roomOf(const Things& things) { return things.begin()->first.substr(0, things.begin()->first.find('/')); }

// A line for each thing that went, came, or looks different; of a whole branch only its topmost.
std::string differences(const Things& before, const Things& after) {
    if (!before.empty() && !after.empty() && roomOf(before) != roomOf(after)) {
        const std::string change = roomOf(before) + " became " + roomOf(after);
        return isMeant(change) ? "" : "    " + change + "\n";
    }
    std::string all;
    const auto tellMissing = [&all](const Things& from, const Things& in, const char* what) {
        for (const auto& [name, look] : from) {
            const std::string outer = name.substr(0, name.rfind('/'));
            // What stirs may be out of sight for a moment, and people take other poses between two visits.
            if (look.second != stirring && !look.second.ends_with(pose) && !in.contains(name) && (outer.find('/') == std::string::npos || in.contains(outer)) && !isMeant(name)) all += "    " + name + what + "\n";
        }
    };
    tellMissing(before, after, " went");
    tellMissing(after, before, " came");
    for (const auto& [name, look] : before) {
        const auto now = after.find(name);
        if (now == after.end() || look.second == stirring || now->second.second == stirring || isSame(look, now->second) || isMeant(name)) continue;
        all += "    " + name + " was " + describe(look) + wordsWithout(look.second, now->second.second) + "\n      and is " + describe(now->second) + wordsWithout(now->second.second, look.second) + "\n";
    }
    return all;
}

} // namespace

Looks::Looks(Player& player, const std::filesystem::path& home) : player_(player), kept_(home / keptName), notes_(home / notesName) {}

// Empty unless a room is all there is to see.
Things Looks::lookAtRest() {
    const double restsFor = std::exchange(player_.restsFor, 3); // what comes next in the story may take a moment to begin
    const bool isAtRest = player_.settle();
    player_.restsFor = restsFor;
    const bool awaitsGift = !InventorySystem::getInstance().getLastReceivedItemID().empty(); // which leads the story on, once the quests have shown what is new
    // A player in haste doesn't wait for texts, but the story does.
    return isAtRest && !awaitsGift && sight::isInPlainView() && !sight::blackBar() ? lookAround(player_.game()) : Things();
}

bool Looks::haveChanged(const std::string& deed) {
    const Things now = lookAtRest();
    if (now.empty() || differences(last_, now).empty()) return false;
    std::ofstream(kept_) << gameserver::Json{deed, now};
    return true;
}

void Looks::compareWithKept() {
    std::ifstream file(kept_);
    if (!file) return;
    const auto [deed, before] = gameserver::Json::parse(file).get<std::pair<std::string, Things>>();
    std::filesystem::remove(kept_); // another restart comes at another moment
    last_ = lookAtRest();
    const std::string others = last_.empty() ? "" : differences(before, last_);
    if (!others.empty()) std::ofstream(notes_, std::ios::app) << "After a restart, " << sight::sceneID() << " looks different, since " << deed << "\n" << others;
}

std::string Looks::notesIn(const std::filesystem::path& home) {
    std::ifstream notes(home / notesName);
    return {std::istreambuf_iterator<char>(notes), {}};
}

} // namespace walker
