/*
 * Fills a debug window with the figures of the last round. Each figure goes into the label named
 * like its key, and the repeated items are listed by name or, if there are many, merely counted.
 */
#include "Classes/Data/ValueFields.h"
#include "Classes/Gui/BaseWindow.h"
#include "Classes/Memories/Windows/MemoryWindows.h"
#include "corvel/text/BStringManager.h"
#include "engine/text/Label.h"

using namespace memoryWindows;

namespace {

// For developers: how the last round was stocked. Its labels hold the places for the figures, so it is built anew for each opening.
class MemoriesInfoPopup : public BaseWindow {
public:
    using BaseWindow::BaseWindow;

private:
    void onStartOpening(const BValue& statistics) override {
        if (!getWindowParams().isStringMap()) return;
        // The key serves both as the label's name and as the place in the statistics. A missing
        // label or a value of type NONE is passed over, which leaves that label's text as it was.
        for (const char* key : {"searchables", "dead_zone", "spawned_items", "filters_all", "filter_zone", "filter_collision", "filter_size",
                                "trash_spawned", "weight_all", "weight_spawned"})
            if (engine::Label* label = labelOf(key); label && !statistics.at(key).checkType(BValue::NONE))
                label->setString(BStringManager::fillText(label->getString(), {statistics.at(key).getInt()}));
        initRepeatedItemsLabel(statistics.at("repeated_items"));
    }

    // Appends to the label's own text. With 2 repeated items "a" and "b" it adds "a, b"; with 5 it
    // adds "5".
    void initRepeatedItemsLabel(const BValue& items) {
        constexpr int mostNamed = 3;
        engine::Label* label = labelOf("repeated_items");
        const int count = progress().getRepeatingItemsCount();
        // Up to three items need the list for their names; beyond that the count is enough, so a
        // missing list doesn't matter.
        if (!label || (count <= mostNamed && !items.checkType(BValue::VECTOR))) return;
        std::string names;
        for (const std::string& item : textsOf(items))
            if (!item.empty()) names += (names.empty() ? "" : ", ") + item;
        label->setString(label->getString() + " " + (count > mostNamed ? std::to_string(count) : names));
    }

    engine::Label* labelOf(const char* key) const { return NodeHelper::getChild<engine::Label>(key, findPart("frame")); }
};

const WindowClass<MemoriesInfoPopup> infoPopupClass{"MEM_HO_INFO_POPUP"};

} // namespace
