#include "corvel/view/ATableAdapter.h"

// Parameters that other types of action share. None of these makes an action.

namespace {

const AType types[] = {
    {.type = AT_ACTION, .name = "Action", .schema = {}, .canCreate = false},
    {.type = AT_FINITE_TIME, .name = "FiniteTime", .schema = {AT_ACTION}, .params = {{"duration", PK_FLOAT, 0.1f}}, .edit = {0}, .save = {0}},
    {
        .type = AT_REL_PARAMS, .name = "RelParams", .schema = {AT_ACTION},
        .params = {{"ct", PK_INT_LIST, 0, {"GL_DESIGN", "GAME_DESIGN"}}, {"ev", PK_INT_LIST, 0, {"UNDEF", "TRUE", "FALSE"}}},
        .edit = {0, 1}, .save = {0, 1},
    },
};
const ABuiltInTypes builtIn(types);

} // namespace
