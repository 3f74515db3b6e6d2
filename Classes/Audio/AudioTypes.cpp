#include "Classes/Audio/AudioTypes.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array specialNames{"", "GUI", "TRANSITIONS", "HO_ITEMS", "INVENTORY_ITEMS", "HO_MEM_ITEMS"};
constexpr std::array memoriesNames{"", "SINGLE", "MULTIPLE"};

template <class Group> Group groupFromName(const auto& names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? Group() : static_cast<Group>(found - names.begin());
}

} // namespace

eSpecSoundsGroup specSoundsGroupFromName(std::string_view name) { return groupFromName<eSpecSoundsGroup>(specialNames, name); }
eMemHoSpecSoundsGroup memHoSpecSoundsGroupFromName(std::string_view name) { return groupFromName<eMemHoSpecSoundsGroup>(memoriesNames, name); }

std::string specSoundsGroupName(eSpecSoundsGroup group) {
    const auto index = static_cast<size_t>(group);
    return index < specialNames.size() ? specialNames[index] : "";
}
