#pragma once

#include "corvel/view/ATableAdapter.h"

// What the rows of the tables beside this file are made of.

// Parameters, and the order in which editors list them and views store them.
struct AFields {
    std::vector<AParam> params = {};
    ParamIds edit = {}, save = {};
};

inline AFields one(AParam param) { return {{std::move(param)}, {0}, {0}}; }

inline AFields numbers(const char* first, const char* second, float initial) {
    return {{{first, PK_FLOAT, initial}, {second, PK_FLOAT, initial}}, {1, 0}, {0, 1}};
}

// Points that are stored as fractions of the design size.
inline AFields fractions(const char* x, const char* y, const char* relativeX, const char* relativeY) {
    return {{{x, PK_FLOAT, 0.0f, {}, 2}, {y, PK_FLOAT, 0.0f, {}, 3, true}, {relativeX, PK_FLOAT, 0.0f}, {relativeY, PK_FLOAT, 0.0f}}, {1, 0}, {2, 3}};
}

inline ParamIdsByType ofNode(ParamIds ids) { return {{NT_NODE, std::move(ids)}}; }

// The parameters of an action that is being made, by their ids.
struct AValues {
    ATableAdapter& adapter;
    const sBGDActionInfo& info;

    BValue value(int id) const { return adapter.getParam(id, info); }
    float number(int id) const { return adapter.number(id, info); }
    int whole(int id) const { return adapter.whole(id, info); }
    uint8_t byte(int id) const { return value(id).getByte(); }
    bool flag(int id) const { return value(id).getBool(); }
    std::string text(int id) const { return value(id).getString(); }
    engine::Vec2 pair(int first) const { return adapter.pair(first, info); }
    double duration() const { return ATableAdapter::duration(info); }
};

const std::vector<int> plain{AT_ACTION}, timed{AT_FINITE_TIME, AT_ACTION};

// A row for an action that needs nothing but its parameters.
template <class Make> AType row(eActionType type, const char* name, std::vector<int> schema, AFields fields, ParamIdsByType changes, Make make) {
    return {
        .type = type, .name = name, .schema = std::move(schema),
        .params = std::move(fields.params), .edit = std::move(fields.edit), .save = std::move(fields.save), .changes = std::move(changes),
        .build = [make](ATableAdapter& adapter, const sBGDActionInfo& info, engine::Node*) -> engine::RefPtr<engine::Action> { return make({adapter, info}); },
    };
}
