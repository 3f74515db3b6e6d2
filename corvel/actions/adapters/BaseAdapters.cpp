/*
 * Describes three parameter types as tables and registers their adapters, whose constructors hand
 * the tables to the common base.
 */
#include "corvel/actions/adapters/BaseAdapters.h"

// Registers the create functions, not finished adapters. This array is initialised before the
// tables, which stand further down.
static const BGDBuiltInAdapter registered[] = {BGDBuiltInAdapter(&AAAction::create), BGDBuiltInAdapter(&AAFiniteTime::create), BGDBuiltInAdapter(&AARelParams::create)};

namespace {

const ATypeInfo action{.type = AT_ACTION, .name = "Action", .schema = {AT_ACTION}, .edit = {}, .save = {}, .canCreate = false};
const std::vector<AParam> none;

// The 0 in edit and save is the position of "duration" in the list below, so reordering parameters
// means changing these too.
const ATypeInfo finiteTime{.type = AT_FINITE_TIME, .name = "FiniteTime", .schema = {AT_FINITE_TIME, AT_ACTION}, .edit = {0}, .save = {0}};
const std::vector<AParam> finiteTimeParams{{"duration", PK_FLOAT, 0.1f}};

const ATypeInfo relParams{.type = AT_REL_PARAMS, .name = "RelParams", .schema = {AT_REL_PARAMS, AT_ACTION}, .edit = {0, 1}, .save = {0, 1}};
const std::vector<AParam> relParamsParams{{"ct", PK_INT_LIST, 0, {"GL_DESIGN", "GAME_DESIGN"}}, {"ev", PK_INT_LIST, 0, {"UNDEF", "TRUE", "FALSE"}}};

} // namespace

AAAction::AAAction() : ATableAdapter(action, none) {}
AAFiniteTime::AAFiniteTime() : ATableAdapter(finiteTime, finiteTimeParams) {}
AARelParams::AARelParams() : ATableAdapter(relParams, relParamsParams) {}
