#include "bench-cases/Bench.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"

#include <cstdio>

namespace {

// A room of 2,000 nodes, half of them inside others.
std::string largeView() {
    std::string text = R"({"view_id": "hall", "type_id": "BGDView", "name": "hall", "params": {"BGDView": {"rview_width": 1.0, "rview_height": 1.0, "view_split_skins": false}}, "children": {"nodes": {)";
    for (int i = 0; i < 1000; ++i) {
        const std::string number = std::to_string(i), name = "item_" + number, inner = "glint_" + number;
        text += (i ? ",\n" : "\n") + ('"' + name) + R"(": {"type_id": "Node", "name": ")" + name + R"(", "custom_id": "find )" + number +
                R"(", "params": {"Node": {"rpos_x": 0.25, "rpos_y": 0.5, "scale_x": 0.75, "scale_y": 0.75, "opacity": 200, "layer": )" + number +
                R"(}}, "children": {"nodes": {")" + inner + R"(": {"type_id": "Node", "name": ")" + inner +
                R"(", "params": {"Node": {"rpos_x": 0.5, "rpos_y": 0.5, "rcs_width": 0.1, "rcs_height": 0.05, "anc_x": 0.5, "anc_y": 0.5}}}}}})";
    }
    return text + "\n}}}";
}

const bench::Case views([] {
    struct Fresh : BGameManager {};
    BGameManager::forceSharedInstance(new Fresh);
    BGameManager::getInstance()->create();
    BGDManager& manager = *BGameManager::getInstance()->createBGDManager();

    const std::string text = largeView();
    const auto parse = [&] {
        rapidjson::Document document;
        document.Parse(text.data(), text.size());
        bench::use(document.HasParseError());
    };
    sBGDViewInfo info;
    const auto read = [&] {
        rapidjson::Document document;
        BGDManagerHelper::parseText(text, document);
        info = {};
        BGDManagerHelper::parseBGDViewInfo(document, info);
    };
    bench::compare("reading a view of 2,000 nodes, beside bare JSON", 4, read, parse);
    read();
    manager.getViewInfoMap()["hall"] = info;
    bench::compare("building its nodes, beside bare JSON", 10, [] {
        const auto view = BGDView::create("hall", "");
        const engine::Node* item = view ? view->getChildByName("item_999") : nullptr;
        if (!item || !item->getChildByName("glint_999")) std::puts("The view wasn't built");
    }, parse);
});

} // namespace
