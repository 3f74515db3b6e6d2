#pragma once

#include "Classes/Data/ById.h"
#include "Classes/Gui/Views.h"
#include "Classes/Metrics/MetricEventsManager.h"
#include "corvel/view/BGDInfo.h"

class BaseGuiLayer;
namespace engine {
class Label;
}

// What all parts of the phone do with their views. Where a node is missing, nothing happens.
namespace phone {

using gui::after, gui::playTrack, gui::show, gui::stopTrack;
using metrics::report;

template <class T = engine::Node> T* child(engine::Node* node, std::string_view path) { return NodeHelper::getChild<T>(path, node); }

// Where a node stands, opaque, before tracks move it or fade it.
class StartState {
public:
    void note(engine::Node* node);
    void restore() const;

private:
    engine::WeakPtr<engine::Node> node_;
    engine::Vec2 place_;
};

// A badge plays its track "action" as it appears.
void showBadge(engine::Node* badge, bool visible);

// In place of what runs under that tag.
void runAnew(engine::Node* node, int tag, engine::RefPtr<engine::Action> action);

void setText(engine::Node* node, std::string_view path, const std::string& stringID);
// With line breaks where the language needs them to fit the width, which is the label's own, before its scale.
void setWrappedText(engine::Label& label, const std::string& stringID, float width);

// A share of the screen's height, in points.
float ofScreenHeight(float share);

// Builds and shows a node that its view has left out, as a part of the layer. What is left out below it stays so.
engine::RefPtr<engine::Node> build(const sBGDNodeInfo* description, BaseGuiLayer* layer, engine::Node* parent);

// The nodes that a layer's view has left out, by name.
class Templates {
public:
    explicit Templates(BaseGuiLayer& layer) : layer_(layer) {}

    // Answers what onNodeSkipped does: some may lie in others.
    bool keep(const sBGDNodeInfo& description) { return descriptions_.insert_or_assign(description.name, description), true; }

    template <class T = engine::Node> engine::RefPtr<T> create(std::string_view name, engine::Node* parent = nullptr) const {
        return engine::refCast<T>(build(findById(descriptions_, name), &layer_, parent));
    }

private:
    BaseGuiLayer& layer_;
    ById<sBGDNodeInfo> descriptions_;
};

} // namespace phone
