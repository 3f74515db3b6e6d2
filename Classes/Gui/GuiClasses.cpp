#include "Classes/Gui/GuiClasses.h"

#include <map>
#include <vector>

namespace {

template <class Creator> struct ClassTable {
    static ClassTable& get() {
        static ClassTable table;
        return table;
    }

    Creator find(const std::string& id) const {
        if (const auto found = byID.find(id); found != byID.end()) return found->second;
        for (const auto& [fits, creator] : byTest)
            if (fits(id)) return creator;
        return nullptr;
    }

    std::map<std::string, Creator> byID;
    std::vector<std::pair<GuiClasses::Test, Creator>> byTest;
};

} // namespace

void GuiClasses::add(std::string_view id, WindowCreator creator) { ClassTable<WindowCreator>::get().byID.emplace(id, creator); }
void GuiClasses::add(Test fits, WindowCreator creator) { ClassTable<WindowCreator>::get().byTest.emplace_back(fits, creator); }
void GuiClasses::add(std::string_view id, LayerCreator creator) { ClassTable<LayerCreator>::get().byID.emplace(id, creator); }
void GuiClasses::add(Test fits, LayerCreator creator) { ClassTable<LayerCreator>::get().byTest.emplace_back(fits, creator); }

GuiClasses::WindowCreator GuiClasses::findWindow(const std::string& id) { return ClassTable<WindowCreator>::get().find(id); }
GuiClasses::LayerCreator GuiClasses::findLayer(const std::string& id) { return ClassTable<LayerCreator>::get().find(id); }
