#pragma once

#include "Classes/Data/HiddenInfo.h"
#include "Classes/Memories/MemoryMap.h"
#include "corvel/view/BGDInfo.h"

// The quarter of the picture that a template takes in a round.
enum eMemoryTemplatePos { MTP_NONE, MTP_TOP_LEFT, MTP_TOP_RIGHT, MTP_BOTTOM_LEFT, MTP_BOTTOM_RIGHT };

// A place where an item can lie, or does. The descriptions belong to the view, and last as long as the round.
struct sHOSpawnInfo {
    std::string name;       // the item's, the same in all its places: "owl"
    std::string skin;       // the template's: "1_6"
    sHiddenObjInfo objInfo; // its id is the place's own: "owl_6"
    const sBGDNodeInfo* nodeInfo = nullptr;
    const sBGDNodeInfo* group = nullptr; // "single" or "multiple", which is as large as the template
    std::string sizeClass;
    eMemoryTemplatePos cell = MTP_NONE;
    engine::Vec2 zonePosition;

    const std::string& id() const { return objInfo.id; }
};
using SpawnPlaces = std::vector<sHOSpawnInfo>;

// Where things are in the view "HO_MEMORIES" when it shows these templates; all in shares of the whole view.
// Each template has a skin there, which holds its background, its items' places, and the parts that the screen or the HUD would cover.
class ZoneLayout {
public:
    struct Quarter {
        const char *zone, *background;
    };
    // By eMemoryTemplatePos, less one.
    static constexpr Quarter quarters[] = {{"zone_all_3", "back_1_3"}, {"zone_all_4", "back_2"}, {"zone_all_7", "back_5"}, {"zone_all_8", "back_6"}};

    // The view may be null: then there is nothing in it.
    ZoneLayout(const sBGDNodeInfo* view, std::vector<sMemoriesHOTemplateInfo> templates);

    const std::vector<sMemoriesHOTemplateInfo>& getTemplates() const { return templates_; }
    // The first that has a number.
    eHOTemplateID getTemplateID() const;

    // Named, measured and put where they belong. Size classes part at these shares of a template's area.
    SpawnPlaces getAllPossibleItems(float low, float high) const;
    // A mirrored scene puts other parts of a template under the HUD.
    bool isInDeadZone(const sHOSpawnInfo& place, bool mirrored, bool squareScreen) const;
    // Their boxes are scaled by the factor first.
    static bool checkItemsCollision(const sHOSpawnInfo& one, const sHOSpawnInfo& other, float factor);

    // --- What goes with an item: "_s" and "_s_up" are its shadows, "_patch" covers its spot. Null where it has none.
    static const sBGDNodeInfo* getPiece(const sHOSpawnInfo& place, const std::string& suffix);
    engine::Vec2 positionOf(const sHOSpawnInfo& place, const sBGDNodeInfo& itemOrPiece) const;
    // Of the template's own animation.
    std::optional<engine::Vec2> getAnimationPosition(const std::string& skin, eMemoryTemplatePos cell) const;

    static engine::Size getSizeFromNodeBGDInfo(const sBGDNodeInfo& node);
    static engine::Vec2 getPercPositionFromBGDInfo(const sBGDNodeInfo& node);
    static int getLayerFromBgdInfo(const sBGDNodeInfo& node);

private:
    const sBGDChildrenInfo* findSkin(const std::string& skin) const;
    const sBGDNodeInfo* findBackground(const std::string& skin) const;
    eMemoryTemplatePos cellOf(const sMemoriesHOTemplateInfo& info) const;
    // The middle of that quarter's background.
    engine::Vec2 offsetOf(eMemoryTemplatePos cell) const;

    const sBGDNodeInfo* view_;
    std::vector<sMemoriesHOTemplateInfo> templates_;
};
