#pragma once

#include "Classes/Nodes/GameTypes.h"
#include "corvel/view/ATableAdapter.h"
#include "corvel/view/adapters/NANode.h"

// How a type of the game's gets into views: two tables, a class and one line, all beside the node.
//
//     const NTypeInfo paneInfo{.type = NT_PANE, .name = "Pane", .schema = {NT_PANE, NT_NODE}, .edit = {0}, .save = {0}, .crossTarget = {0}};
//     const std::vector<NParam<Pane>> paneParams{param("open", false, &Pane::setOpen, &Pane::isOpen)};
//
//     class NAPane : public NAGameNode<Pane> {
//     public:
//         NAPane() : NAGameNode(paneInfo, paneParams) {}
//     };
//     const GameNodeAdapter<NAPane> paneAdapter;

// Unless a class says otherwise, its node is made by engine::make, and starts as a ninth of the screen.
template <class Target> class NAGameNode : public NTableAdapter<Target> {
public:
    eNodeType getTypeID() const override { return NT_CUSTOM; }
    int getIntTypeID() const override { return NTableAdapter<Target>::getTypeID(); }

protected:
    using NTableAdapter<Target>::NTableAdapter;

    CreationSchema createCreationSchemaInternal() override {
        CreationSchema schema = NTableAdapter<Target>::createCreationSchemaInternal();
        return schema.empty() ? NANode::startSize(9, 9) : schema;
    }
    engine::RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        if constexpr (std::is_base_of_v<engine::Node, Target> && requires { (new Target)->init(); }) return engine::make<Target>();
        else return nullptr;
    }
};

// Derive from it only where a row of a table can't say it all.
class AAGameAction : public ATableAdapter {
public:
    using ATableAdapter::ATableAdapter;
    eActionType getTypeID() const override { return AT_CUSTOM; }
    int getIntTypeID() const override { return ATableAdapter::getTypeID(); }
};

// --- Registration

void addGameNodeAdapter(std::function<NAdapter*()> create);
void addGameActionAdapter(std::function<AAdapter*()> create);

template <class Adapter> struct GameNodeAdapter {
    GameNodeAdapter() { addGameNodeAdapter([] { return new Adapter; }); }
};

template <class Adapter> struct GameActionAdapter {
    GameActionAdapter() { addGameActionAdapter([] { return new Adapter; }); }
};

// Actions that are nothing but their rows: const GameActionTypes cues{&csSound, &csAmbientOn};
struct GameActionTypes {
    explicit GameActionTypes(std::initializer_list<const AType*> types);
};
