#pragma once

#include "Classes/Nodes/GameTypes.h"
#include "corvel/view/ATableAdapter.h"
#include "corvel/view/adapters/NANode.h"

#include <type_traits>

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

// --- Rows for parameters that are a setter and a getter

using ParamNames = std::vector<std::pair<std::string, BValue>>;

// Becomes the row of whichever table it stands in.
template <class Value, class Set, class Get> struct AccessedParam {
    std::string_view key;
    eParamKind kind;
    BValue initial;
    Set set;
    Get get;
    BValue step;
    ParamNames names;

    template <class Target> operator NParam<Target>() const {
        const auto write = [set = set](Target& node, const BValue& value) {
            if constexpr (std::is_same_v<Value, bool>) std::invoke(set, node, value.getBool());
            else if constexpr (std::is_same_v<Value, float>) std::invoke(set, node, value.getFloat());
            else if constexpr (std::is_same_v<Value, std::string>) std::invoke(set, node, value.getString());
            else std::invoke(set, node, static_cast<Value>(value.getInt()));
            return true;
        };
        const auto read = [get = get](Target& node) {
            if constexpr (std::is_enum_v<Value>) return BValue(static_cast<int>(std::invoke(get, node)));
            else return BValue(static_cast<Value>(std::invoke(get, node)));
        };
        return {key, kind, initial, write, read, step, names};
    }
};

// The default tells the kind: a bool, an int, a float or a text.
template <class Value, class Set, class Get> auto param(std::string_view key, Value initial, Set set, Get get, BValue step = {}) {
    static_assert(!std::is_same_v<Value, double>, "parameters are floats");
    using Stored = std::conditional_t<std::is_arithmetic_v<Value>, Value, std::string>;
    const BValue value(initial);
    return AccessedParam<Stored, Set, Get>{key, static_cast<eParamKind>(value.getType()), value, set, get, std::move(step), {}};
}

// An enumeration, stored as its number and chosen by name.
template <class Enum, class Set, class Get> auto listParam(std::string_view key, Enum initial, Set set, Get get, ParamNames names) {
    return AccessedParam<Enum, Set, Get>{key, PK_INT_LIST, static_cast<int>(initial), set, get, {}, std::move(names)};
}
