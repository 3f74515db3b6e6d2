// A napkin tied with a ribbon, looked at from the inventory. Untied, it is two items.

#include "Classes/Sessions/Scripts/CloseupLogic.h"
#include "Classes/Sessions/Scripts/Room.h"
#include "engine/input/Events.h"

class INVCU_Napkin : public CloseupLogic {
    static constexpr Flag firstVisit{"FIRST_VISIT", true}, untied{"NAPKIN_UNBOUND"}, taken{"ITEMS_TAKEN"};

    void onCULogicOpened(GameCloseup*) override {
        if (firstVisit) enable("cr_unbound");
        firstVisit.set(false);
        closeupLogic();
    }

    void closeupLogic() {
        setShown("napkin_with_ribbon", !untied);
        if (!untied) return;
        setShown("napkin", !taken);
        setShown("ribbon", !taken);
    }

    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event*) override {
        if (catcher->checkCatcherName("cr_unbound")) {
            disable("cr_unbound");
            enable("cr_take_items");
            untied.set();
        } else if (catcher->checkCatcherName("cr_take_items")) {
            disable("cr_take_items");
            removeItemFromInventory("NAPKIN_WITH_RIBBON");
            takeSeveralItemToInventory({{"NAPKIN", touch->location}, {"RIBBON", touch->location}});
            taken.set();
            runAfter(1, [this] { closeSelf(); });
        }
        closeupLogic();
    }
};

const CloseupScript<INVCU_Napkin> napkinCloseup{"FRIDGE", "inv_cu_napkin", "INVCU_NPKN"};
