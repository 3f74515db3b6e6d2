#pragma once

#include "engine/particles/ParticleKit.h"

#include <algorithm>
#include <memory>
#include <vector>

class BMagicDevice;

// What is made for one material and serves all that are like it, so that each kind is made once. Numbers stay.
template <class Element> class MP_ElementList {
public:
    int Select(const engine::MagicMaterial& material, BMagicDevice& device) {
        const auto found = std::ranges::find_if(elements_, [&](const auto& element) { return element->IsEqual(material); });
        const auto index = static_cast<int>(found - elements_.begin());
        if (found == elements_.end()) elements_.push_back(std::make_unique<Element>(material, device));
        return index;
    }
    const Element& operator[](int index) const { return *elements_[index]; }
    size_t size() const { return elements_.size(); }
    void clear() { elements_.clear(); }

private:
    std::vector<std::unique_ptr<Element>> elements_;
};
