#pragma once

#include "Classes/MiniGames/MGSessionLogic.h"

#include <array>

// Three bags of charcoal are weighed against each other. Two go into the mortar, are crushed, and are stirred into a glass of water.
class MGCharcoalMixture : public MGSessionLogic {
public:
    // These numbers, and those of the mortar and the glass, are saved.
    enum class Place { Table, Left, Right, Mortar, Hand };
    struct sItemState {
        std::string name, sound;
        float weight;
        Place place = Place::Table, origin = Place::Table;

        bool isCoalItem() const { return name.starts_with("coal"); }
    };

    const std::array<sItemState, 5>& getItems() const { return items_; }
    int countDetectedWeights() const;
    static std::string getCatcherName(const sItemState& item, Place place);

private:
    enum class Mortar { Empty, OneBag, BothBags, Crushed, Tipped, InHand, Emptied };
    enum class Glass { Water, Charcoal, Stirred };
    static constexpr Saved<Mortar> savedMortar{"MORTAR_STATE"};
    static constexpr Saved<Glass> glass{"GLASS_STATE"};

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void runMGSkipBehavior() override;
    void onCatcherClickDown(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onCatcherClickUp(QVCatcherNode* catcher, Touch* touch, Event* event) override;
    void onMultipleDraggerSuccessDragNodeToDestPoly(Node* node, const std::string& polygon) override;
    void onMultipleDraggerFakedDrag(Node* node, const std::string& polygon) override;
    void onDraggerReturnDragNodeToOrigin(Node* node) override;

    void restoreLogics();
    void restoreLibra();
    void restoreStatic();

    // By the name of one of its catchers or of its drag node.
    sItemState* findItem(const Node& node);
    // Its picture, or with "_shadow" its shadow.
    Node* getVisual(const sItemState& item, Place place, Name kind = "") const;
    void dragItem(const Vec2& finger, QVCatcherNode* catcher, sItemState& item);
    void dragItemFinished(sItemState& item, Place place);
    void updateItem(const sItemState& item);

    float weightOn(Place bowl) const;
    float getRotation() const;
    void rotateLibra();
    void customizeLight();
    void checkWeights();

    void emptyBag(const sItemState& bag);
    void putPestle();
    void onPestlePuted();
    void chopPowders();
    void onPowdersChoped();
    void dragMortar(const Vec2& finger, QVCatcherNode* catcher);
    void updateMortar(Mortar state);
    void emptyMortar();
    void onMortarEmptied();
    void mixWater();

    std::array<sItemState, 5> items_{{{"coal_1", "BAG_SMALL", 40}, {"coal_2", "BAG_MEDIUM", 70}, {"coal_3", "BAG_BIG", 90},
                                      {"weight_10", "WEIGHT_SMALL", 10}, {"weight_30", "WEIGHT_BIG", 30}}};
    float pointerFactor_ = 1.5f;
    int dragCount_ = 0;
    bool skipRunning_ = false;
};
