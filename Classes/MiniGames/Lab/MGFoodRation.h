#pragma once

#include "Classes/MiniGames/Lab/Rations.h"
#include "Classes/MiniGames/MGSessionLogic.h"

// Dishes are swapped between the castaways until nobody has one twice, or one that they must not eat.
class MGFoodRation : public MGSessionLogic {
public:
    struct sEaterData {
        Node* node = nullptr;
        rations::Foods badFoods;
        std::vector<Node*> servedProducts; // the tag of each is its food
        rations::Foods servedTypes;        // those that count: neither bad nor twice
    };

    const std::vector<sEaterData>& getEaters() const { return eaters_; }
    // Of the food that is on the table.
    std::optional<std::vector<rations::Row>> findSolution() const;

private:
    struct Place {
        sEaterData* eater = nullptr;
        size_t slot = 0;

        Node*& product() const { return eater->servedProducts[slot]; }
    };
    enum class Motion { None, Silent, Audible };

    void onMGLogicOpened(const std::string& sceneID, const BValue::Map& params, GameSession* session) override;
    void onAnimateSceneAppearanceEnded() override;
    void runMGSkipBehavior() override;

    void initMGParams();
    void addEater(Name name, Setting info);
    void loadMGState();
    void saveMGState(const sEaterData& eater) const;

    bool onTouchBegan(const Touch& touch);
    void onTouchMoved(const Touch& touch);
    void onTouchEnded(const Touch& touch);
    // Under the finger or under the dragged product, which itself doesn't count.
    Place findPlaceAt(const Touch& touch, const sEaterData* butOf);
    void hover(Node* product);

    // Answers the longest flight.
    float updateCharacterServedProducts(sEaterData& eater, Motion motion);
    void serve(sEaterData& eater, Motion motion);
    float fly(Node& product, const Vec2& target, int layer, bool audible);
    float travelTime(const Node& product, const Vec2& target) const;
    bool checkIsSatisfied(const sEaterData& eater) const { return eater.servedTypes.count() == productsPerEater_; }
    bool isEverybodySatisfied() const;

    void winMG();
    void clearMGState();
    void completeMG();

    Node* root_ = nullptr;
    std::vector<sEaterData> eaters_; // by name
    Place dragged_;
    Node* hoveredProduct_ = nullptr;
    int animationLocks_ = 0;
    bool isFirstVisit_ = false, skipSoundPlayed_ = false;

    size_t productsPerEater_ = 0;
    Vec2 dragOffset_;
    float returnTimeScale_ = 0, hoverScaleAdd_ = 0, dragScaleAdd_ = 0, eaterRadius_ = 0, backgroundWidth_ = 0;
};
