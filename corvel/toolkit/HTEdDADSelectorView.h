#pragma once

#include "corvel/toolkit/HTEdSelectorView.h"

class HTEdDADSelectorView;

// Positions are in the world; the zone is empty where there is none.
class HTEdDADSelectorViewListener {
public:
    virtual ~HTEdDADSelectorViewListener() = default;
    virtual void onHTEdDADSelectorViewDropElement(HTEdDADSelectorView* view, const std::string& id, const engine::Vec2& position,
                                                  const std::string& zone) = 0;
    virtual void onHTEdDADSelectorViewCreateDropElement(HTEdDADSelectorView* view, const std::string& id, engine::Text* dropObject,
                                                        const engine::Vec2& position, const std::string& zone) = 0;
    virtual void onHTEdDADSelectorViewDragDropElement(HTEdDADSelectorView* view, const std::string& id, engine::Text* dropObject,
                                                      const engine::Vec2& position, const std::string& zone) = 0;
    virtual void onHTEdDADSelectorViewDestroyDropElement(HTEdDADSelectorView* view, const std::string& id, engine::Text* dropObject,
                                                         const engine::Vec2& position, const std::string& zone) = 0;
};

// A list whose elements can be dragged onto named zones. A grey copy follows the finger, on a line that turns green over a zone.
class HTEdDADSelectorView : public HTEdSelectorView {
public:
    void setHTEdDADSelectorViewListener(HTEdDADSelectorViewListener* listener) { dadListener_ = listener; }

    // In the world. Of zones that overlap, the first by name counts.
    void addDropZone(const std::string& name, const engine::Rect& area) { dropZones_[name] = area; }
    void delDropZone(const std::string& name) { dropZones_.erase(name); }
    std::string checkZone(const engine::Vec2& position) const;

    void setEnableLineToDropObject(bool enabled) { lineToDropObjectEnabled_ = enabled; }
    // The point of the copy that lies under the finger.
    void setDropObjectAnchorPoint(const engine::Vec2& anchor) { dropObjectAnchorPoint_ = anchor; }

    void onExit() override;

protected:
    void onElementTouch(Element& element, engine::TouchPhase phase) override;

private:
    // Whether a drag is under way now.
    bool checkCreateDropObject(Element& element);
    void createDropObject(Element& element);
    void onObjectMove(Element& element);
    void dropObject(Element& element);
    void removeDropObject();

    HTEdDADSelectorViewListener* dadListener_ = nullptr;
    engine::RefPtr<Element> dropObjectNode_; // with the line, over the scene during a drag
    engine::RefPtr<engine::Node> lineNode_;
    std::map<std::string, engine::Rect> dropZones_;
    engine::Vec2 dropObjectAnchorPoint_{0.5f, -0.2f};
    bool lineToDropObjectEnabled_ = true;
};
