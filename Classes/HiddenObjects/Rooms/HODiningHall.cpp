// The serving cart. Milk makes the coffee a latte, three fruits make a fruit basket, and a carousel shows one kind of sweets at a time.

#include "Classes/HiddenObjects/HORoom.h"
#include "Classes/Nodes/QVCatcherNode.h"
#include "Classes/Nodes/QVTutorialArrow.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"

class HODiningHall : public HORoom {
    struct Fruit {
        std::string name;
        Flag gathered;
        std::string sounds; // how their names begin
        int step;
    };
    struct Section {
        const char *sweet, *toNext, *toPrevious, *hint;
    };

    const Fruit fruits[3]{{"apple_red", {"apple_red_GATHERED"}, "APPLE", 3},
                          {"bananas", {"bananas_GATHERED"}, "BANANA", 5},
                          {"grapes", {"grapes_GATHERED"}, "GRAPES", 1}};
    // Numbered from 1.
    static constexpr int sectionCount = 4;
    static constexpr Section sections[sectionCount]{{"star", "action_1", "action_2", "SWIPE_TO_CHOCOLATE_COOKIES"},
                                                    {"heart", "action_3", "action_4", "SWIPE_TO_MARMELADE_COOKIES"},
                                                    {"lollipop", "action_7", "action_8", "SWIPE_TO_LOLLILOPS"},
                                                    {"fish", "action_5", "action_6", "SWIPE_TO_CANDIES"}};

    const Lid drawer{.saved = {"CART_DRAWER_OPENED"}, .skeletons = {"anim_locker"}, .tracks = {.opening = "open", .closing = "close"},
                     .opener = "cr_drawer_closed", .closer = "cr_drawer_opened", .openSound = "DRAWER_OPEN", .closeSound = "DRAWER_CLOSE",
                     .holds = {"corkscrew", "inhaler"}, .atOnce = true, .interaction = "DRAWER"};
    const Lid warmer{.saved = {"SERVING_TRAY_OPENED"}, .skeletons = {"anim_meat"}, .tracks = {.opening = "open"}, .opener = "cr_tray_closed",
                     .price = Price::Interaction, .openSound = "FOOD_WARMER_OPEN", .liesOver = "cu_meat_plate", .hint = "OPEN_MEAT_PLATE",
                     .interaction = "OPENMEATPLATE"};
    const Lid cigaretteCase{.saved = {"SIGARETTES_CASE_OPENED"}, .skeletons = {"anim_cigarettes"}, .tracks = {.opening = "open"},
                            .opener = "cr_cigarettes_closed", .price = Price::Interaction, .openSound = "CIGARETTE_CASE", .holds = {"cigarettes"},
                            .atOnce = true, .interaction = "GETCIGARETTES", .works = [this] { return isHOCanBeTaken("cigarettes"); }};
    const Prop<bool> milk{.saved = {"MILK_ADDED_TO_LATTE"}, .skeleton = "anim_milk", .rests = {{false, "idle_1"}, {true, "idle"}},
                          .show = [this] { showLatte(); }};
    const Prop<int> carousel{.saved = {"CU_CAROUSEL_CURRENT_SECTION", 1}, .in = "cu_candy_carousel", .skeleton = "anim_carusel",
                             .rests = {{1, "idle_1"}, {2, "idle_2"}, {3, "idle_3"}, {4, "idle_4"}}, .restsOnce = true,
                             .show = [this] { showCarousel(); }};
    bool isJarAway_ = false;

    void onRoomOpened() override {
        if (templateNumber() != 1) warmer.saved.set();
        if (isHOCanBeTaken("champagne")) show("ice_patch");
        add(drawer, warmer, cigaretteCase, milk, carousel);
        add(Drag{.catcher = "cr_jar", .part = "jar", .liftSound = "MILK_UP", .backSound = "MILK_BACK", .dropSound = "MILK_FILL",
                 .interaction = "MILKCOFFEE", .onDrop = [this] { pourMilk(); }});
        for (const Fruit& fruit : fruits)
            add(Drag{.catcher = "cr_" + fruit.name, .part = fruit.name, .carried = fruit.name, .shadows = {fruit.name + "/" + fruit.name + "_s"},
                     .price = Price::Multiple, .liftSound = fruit.sounds + "_UP", .backSound = fruit.sounds + "_DOWN",
                     .dropSound = fruit.sounds + "_TO_BASKET", .interaction = "FRUITBASKET", .step = fruit.step,
                     .onDrop = [this, &fruit] { gather(fruit); }});
        addRemarks({{"BB_1_HO_04", "MILKCOFFEE"}, {"BB_1_HO_05", "FRUITBASKET"}});
        showBasket();
    }

    // --- The latte

    void showLatte() {
        const bool wantsMilk = isHOCanBeTaken("latte") && isAt(milk, false);
        setShown("anim_milk", isToBeSeen("latte"));
        if (isAt(milk, true)) show("latte/milk");
        setTouchable("cr_jar", wantsMilk);
        setTouchable("cr_bbt_latte", wantsMilk);
        setGatherable({"latte"}, isAt(milk, true));
        if (isAt(milk, true) && std::exchange(isJarAway_, false)) returnJarDragToOrigin();
    }

    void pourMilk() {
        isJarAway_ = true;
        move(milk, true, "jar_action");
    }

    // The jar fades where it was let go.
    void onDraggerSuccessDragNodeToDest(Node* node) override {
        const Vec2 letGo = node ? node->getPosition() : Vec2();
        HORoom::onDraggerSuccessDragNodeToDest(node);
        if (!isJarAway_ || !node || node != nodeOf("jar_drag")) return;
        node->setPosition(letGo);
        node->setVisible(true);
        node->runAction(engine::fadeOut(0.2f));
    }

    void returnJarDragToOrigin() {
        Node *jar = nodeOf("jar"), *cup = nodeOf("anim_milk"), *carried = nodeOf("jar_drag");
        if (!jar || !cup || !carried) return;
        carried->stopAllActions();
        carried->setPosition(cup->getPosition());
        carried->setOpacity(0);
        carried->setVisible(true);
        carried->runAction(engine::sequence(engine::fadeIn(0.1f), engine::moveTo(0.6f, jar->getPosition()), engine::call([this] {
            hide("jar_drag");
            show("jar");
            playSound("MILK_BACK");
        })));
    }

    // --- The fruit basket

    Strings catchersOfLooseFruits() const {
        Strings catchers;
        for (const Fruit& fruit : fruits)
            if (!fruit.gathered) catchers.push_back("cr_" + fruit.name);
        return catchers;
    }

    void showBasket() {
        if (!nodeOf("fruit_basket")) return;
        const bool isListed = isAnyListed({"fruit_basket"}), isFull = catchersOfLooseFruits().empty();
        for (const Fruit& fruit : fruits) {
            setShown(fruit.name, !fruit.gathered);
            setShown("fruit_basket/" + fruit.name, fruit.gathered);
            setTouchable("cr_" + fruit.name, isListed && !fruit.gathered);
        }
        setGatherable({"fruit_basket"}, isListed && isFull);
        setTouchable("cr_bbt_fruit_basket", isListed && !isFull);
    }

    void gather(const Fruit& fruit) {
        fruit.gathered.set();
        showBasket();
    }

    void onHiddenObjectSetRecorded(Name object) override {
        if (object == "fruit_basket") showBasket();
    }

    void onFound(Name object) override {
        if (object == "latte") showLatte();
    }

    // --- The carousel

    int shownSection() const { return std::clamp(carousel.saved.get(), 1, sectionCount); }

    void showCarousel() {
        for (int number = 1; number <= sectionCount; ++number) {
            if (!isMoving(&carousel)) setShown("candy_" + std::to_string(number), number == shownSection());
            setGatherable({sections[number - 1].sweet}, isAt(carousel, number));
        }
        if (!checkCUName(carousel.in) || isMoving(&carousel)) return;
        enable(cu("cr_swipe"), cu("cr_tutorial"));
        reportCustomHOInteractionMetric("CAROUSEL", shownSection());
    }

    void onCloseupOpened(Name closeup, GameCloseup*) override {
        auto* arrow = nodeOf<QVTutorialArrow>(cu("tutorial_swipe_arrow"));
        if (arrow && closeup == carousel.in) arrow->play();
    }

    void onCloseupCatcherClickUp(Name name, GameCloseup* closeup, QVCatcherNode* catcher, Touch* touch, Event* event) override {
        if (name != carousel.in) return HORoom::onCloseupCatcherClickUp(name, closeup, catcher, touch, event);
        if (isMoving(&carousel)) return;
        const Vec2 way = catcher->convertToNodeSpace(touch->location) - catcher->convertToNodeSpace(touch->start);
        if (way.length() <= 0.1f * catcher->getContentSize().width) return;

        const int from = shownSection();
        playSound("COOKIES_TURN");
        stopHint(cu("for_hint"));
        if (way.x > 0) move(carousel, from > 1 ? from - 1 : sectionCount, sections[from - 1].toPrevious);
        else move(carousel, from % sectionCount + 1, sections[from - 1].toNext);
        event->stop();
    }

    // --- Hints

    HintRules sceneHints() override {
        static constexpr const char* fillings[]{"", "DRAG_FRUIT_TO_BASKET", "DRAG_2_FRUITS_TO_BASKET", "DRAG_3_FRUITS_TO_BASKET"};
        Strings fruitsAndBasket = catchersOfLooseFruits();
        const size_t loose = fruitsAndBasket.size();
        fruitsAndBasket.push_back("cr_bbt_fruit_basket");
        return {{loose > 0, fruitsAndBasket, fillings[loose]},
                {isHOCanBeTaken("cigarettes"), {"cr_cigarettes_closed"}, "OPEN_CIGARETTE_BOX"},
                {isHOCanBeTaken("latte"), {"cr_jar", "cr_bbt_latte"}, "DRAG_MILK_TO_COFFEE"},
                {isAnyLeft(drawer.holds), {"cr_drawer_closed"}, "OPEN_DRAWER"}};
    }

    // Reported for the nearest sweet that is left, looking backwards first.
    HintRules closeupHints(Name closeup) override {
        if (closeup != carousel.in) return {};
        HintRules rules;
        for (int i = 0, shown = shownSection(); i < sectionCount; ++i) {
            const Section& section = sections[i < shown ? shown - 1 - i : i];
            rules.push_back({isHOCanBeTaken(section.sweet), {"for_hint"}, section.hint, HintRule::MarksPlace});
        }
        return rules;
    }
};

const SceneLogic<HODiningHall> diningHallSearch{"HO_DINING_HALL", {"TPL_1", "TPL_2", "TPL_3"}};
