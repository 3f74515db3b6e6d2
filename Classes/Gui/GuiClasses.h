#pragma once

#include "engine/core/RefCounted.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>

class BaseGuiLayer;
class BaseWindow;
struct sBGDNodeInfo;
struct sWindowInfo;

// Which class a window or a layer is made as, by its id. Each class says so in one line at the end of its source file:
//
//     const WindowClass<PauseWindow> pauseWindowClass{"WND_PAUSE"};
//     const WindowClass<SeasonOfferWnd> seasonOfferClass{[](const std::string& id) { return isSeasonWindow(id); }};
//     const GuiLayerClass<QuestsVisualisationOrderController> questsClass{"quests", "quests_mem"};
//
// An id that is spelt out goes before one that a test finds.
class GuiClasses {
public:
    using Test = bool (*)(const std::string& id);
    using WindowCreator = engine::RefPtr<BaseWindow> (*)(const sWindowInfo&, const sBGDNodeInfo&);
    using LayerCreator = engine::RefPtr<BaseGuiLayer> (*)(const std::string& id);

    static void add(std::string_view id, WindowCreator creator);
    static void add(Test fits, WindowCreator creator);
    static void add(std::string_view id, LayerCreator creator);
    static void add(Test fits, LayerCreator creator);

    // Null where no class has the id.
    static WindowCreator findWindow(const std::string& id);
    static LayerCreator findLayer(const std::string& id);

    // Constructed and initialised; null where that fails.
    template <class Class, class Argument> static engine::RefPtr<Class> construct(const Argument& argument) {
        const auto made = engine::RefPtr<Class>::adopt(new Class(argument));
        return made->init() ? made : nullptr;
    }
};

// Made by its create(description, node), where it has one; else constructed from the description.
template <class Window> class WindowClass {
public:
    WindowClass(std::initializer_list<std::string_view> ids) {
        for (const std::string_view id : ids) GuiClasses::add(id, create);
    }
    explicit WindowClass(GuiClasses::Test fits) { GuiClasses::add(fits, create); }

private:
    static engine::RefPtr<BaseWindow> create(const sWindowInfo& info, const sBGDNodeInfo& node) {
        if constexpr (requires { Window::create(info, node); }) return Window::create(info, node);
        else return GuiClasses::construct<Window>(info);
    }
};

// For nodes with the custom id "GUI_LAYER". Made by its own create(id), where it has one; else constructed from the id.
template <class Layer> class GuiLayerClass {
public:
    GuiLayerClass(std::initializer_list<std::string_view> ids) {
        for (const std::string_view id : ids) GuiClasses::add(id, create);
    }
    explicit GuiLayerClass(GuiClasses::Test fits) { GuiClasses::add(fits, create); }

private:
    static engine::RefPtr<BaseGuiLayer> create(const std::string& id) {
        if constexpr (requires { { Layer::create(id) } -> std::same_as<engine::RefPtr<Layer>>; }) return Layer::create(id);
        else return GuiClasses::construct<Layer>(id);
    }
};
