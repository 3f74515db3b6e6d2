/*
 * Holds two separate maps of polygons, one in points and one in fractions. A change to one doesn't
 * reach the other until a convert method is called, and names may exist in just one of them.
 */
#pragma once

#include "corvel/view/BGDInfo.h"
#include "engine/scene/Node.h"

// The named polygons of a node: in its own points, and as fractions of its size, which files store.
class NModulePolygons : public engine::NodeModule {
public:
    using Polies = std::map<std::string, BGDPoly>;

    Polies& getPolyMap() { return polies_; }
    // An unknown name is added with an empty polygon, and isPolyExists is true for it from then
    // on. Ask isPolyExists first where that matters.
    BGDPoly& getPoly(const std::string& name) { return polies_[name]; }
    void addPoly(const std::string& name, const BGDPoly& poly) { polies_[name] = poly; }
    void addPoly(const std::string& name, const std::string& text);
    bool delPoly(const std::string& name) { return polies_.erase(name) > 0; }
    bool isPolyExists(const std::string& name) const { return polies_.contains(name); }
    bool isPointInPoly(const std::string& name, const engine::Vec2& point) const;
    std::vector<std::string> getPolyIDsForPoint(const engine::Vec2& point) const;

    // Replaces the whole map of fractions; the polygons in points stay as they are until the next
    // conversion.
    void setPercentPolyMap(const Polies& polies) { percentPolies_ = polies; }
    Polies& getPercentPolyMap() { return percentPolies_; }
    // Adds an empty entry for an unknown name, as getPoly does.
    BGDPoly& getPercentPoly(const std::string& name) { return percentPolies_[name]; }
    void addPercentPoly(const std::string& name, const BGDPoly& poly) { percentPolies_[name] = poly; }
    void addPercentPoly(const std::string& name, const std::string& text);
    // Also adds the polygon if the name is new.
    void updatePercentPoly(const std::string& name, const BGDPoly& poly) { addPercentPoly(name, poly); }
    bool delPercentPoly(const std::string& name) { return percentPolies_.erase(name) > 0; }
    bool isPercentPolyExists(const std::string& name) const { return percentPolies_.contains(name); }

    void clearPolyMaps();
    void clearPercentPolyMap() { percentPolies_.clear(); }
    // To be called once the node's size is final, and again when it changes.
    void convertPercentToOriginalPolyMap(bool clear);
    // Overwrites fractions of the same name and keeps those that have no polygon in points.
    void convertOriginalToPercentPolyMap();

private:
    Polies polies_, percentPolies_;
};
