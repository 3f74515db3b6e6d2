#include "Classes/MiniGames/Lab/Rations.h"

#include <algorithm>
#include <set>

namespace rations {

namespace {

struct Dealer {
    std::span<const Foods> badFoods;
    size_t places;
    std::vector<Row> rows = std::vector<Row>(badFoods.size());
    std::set<std::multiset<size_t>> hopelessTrays = {};

    bool serveFrom(size_t eater, const Row& tray) {
        if (eater == rows.size()) return true;
        return hopelessTrays.emplace(tray.begin(), tray.end()).second && fillRow(eater, tray, badFoods[eater]);
    }

    // A food that has been tried in this row stays refused for the places after it.
    bool fillRow(size_t eater, const Row& tray, Foods refused) {
        if (rows[eater].size() == places) return serveFrom(eater + 1, tray);
        for (const size_t food : tray) {
            if (refused[food]) continue;
            refused.set(food);
            Row rest = tray;
            rest.erase(std::ranges::find(rest, food));
            rows[eater].push_back(food);
            if (fillRow(eater, rest, refused)) return true;
            rows[eater].pop_back();
        }
        return false;
    }
};

} // namespace

std::optional<std::vector<Row>> deal(const Row& tray, std::span<const Foods> badFoods, size_t places) {
    Dealer dealer{badFoods, places};
    if (places == 0 || !dealer.serveFrom(0, tray)) return std::nullopt;
    return dealer.rows;
}

} // namespace rations
