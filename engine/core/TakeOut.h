#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace engine {

// Takes what fits out of a list and hands it to the caller, who lets go of it once the list is whole again: what is
// destroyed may call out to code that changes this very list.
template <class T, class Fits> std::vector<T> takeOut(std::vector<T>& list, Fits&& fits) {
    std::vector<T> taken;
    size_t kept = 0;
    for (size_t i = 0; i < list.size(); ++i) {
        if (fits(list[i])) {
            taken.push_back(std::move(list[i]));
            continue;
        }
        if (kept != i) list[kept] = std::move(list[i]);
        ++kept;
    }
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(kept), list.end());
    return taken;
}

} // namespace engine
