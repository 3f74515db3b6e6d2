/*
 * Describes the settings of a comic's frame to the view system, so that they can be edited, saved
 * and read back by name. The table of rows ties each key to a setter and getter of the node, and
 * the type info picks rows by their position in that table. The adapter object at the end is built
 * from both, so it stands after them.
 */
#include "Classes/Cutscenes/Nodes/QVCSFrameParams.h"

#include "Classes/Nodes/GameAdapters.h"

#include <algorithm>

namespace {

using Frame = QVCSFrameParams;

// An enumeration that views store by name. An unknown name changes nothing.
template <class Enum>
NParam<Frame> namedParam(std::string_view key, Enum initial, void (Frame::*set)(Enum), Enum (Frame::*get)() const, std::vector<std::string> names) {
    // The names must stand in the order of the enumeration, which has to count from 0, because its
    // values serve as indices here: AUTO is 1 and gives names[1], "AUTO". The lambdas hold copies
    // of the names, as the parameter is gone once the row is returned.
    NParam<Frame> row{key, PK_STRING_LIST, names[initial], nullptr, [=](Frame& frame) { return BValue(names[(frame.*get)()]); }};
    row.set = [=](Frame& frame, const BValue& value) {
        const auto found = std::ranges::find(names, value.getString());
        // The place of the name becomes the value: "BY_FRAME_ID" is found at 2, which is
        // BY_FRAME_ID. The result tells whether the name was known.
        if (found != names.end()) (frame.*set)(static_cast<Enum>(found - names.begin()));
        return found != names.end();
    };
    for (const std::string& name : names) row.names.emplace_back(name, name);
    return row;
}

// Positions in csFrameParams. A row added there needs its number here too, or it is neither edited
// nor saved.
const ParamIds allFrameParams{0, 1, 2, 3, 4, 5, 6};
const NTypeInfo csFrameInfo{
    .type = NT_CS_FRAME_PARAMS, .name = "CSFrameParams", .schema = {NT_CS_FRAME_PARAMS},
    .edit = allFrameParams, .save = allFrameParams, .crossTarget = allFrameParams,
};
const std::vector<NParam<Frame>> csFrameParams{
    param("frame_id", 0, &Frame::setFrameID, &Frame::getFrameID),
    namedParam("frame_counter_update_type", Frame::AUTO, &Frame::setFrameCounterUpdateType, &Frame::getFrameCounterUpdateType, {"NO_UPDATE", "AUTO", "BY_FRAME_ID"}),
    param("send_frame_metrics", true, &Frame::setIsSendMetricsEnabled, &Frame::isSendMetricsEnabled),
    namedParam("main_rac_action", Frame::NONE, &Frame::setMainRACAction, &Frame::getMainRACAction, {"NONE", "STOP", "RESUME"}),
    param("main_rac_action_node", "", &Frame::setMainRACActionNodeName, &Frame::getMainRACActionNodeName),
    param("use_first_bubble_delay", false, &Frame::setUseFirstBubbleDelay, &Frame::isUseFirstBubbleDelay),
    param("first_bubble_delay", 0.0f, &Frame::setFirstBubbleDelay, &Frame::getFirstBubbleDelay),
};

class NAQVCSFrameParams : public NAGameNode<Frame> {
public:
    NAQVCSFrameParams() : NAGameNode(csFrameInfo, csFrameParams) {}

private:
    CreationSchema createCreationSchemaInternal() override { return {}; }
    std::string getListStringForParamValueInternal(int id, const BValue& value) override {
        // An empty value is shown as the row's initial one, so an empty main_rac_action reads
        // "NONE". The id is used as an index without a check.
        return (value.getString().empty() ? csFrameParams[id].initial : value).getString();
    }
};
const GameNodeAdapter<NAQVCSFrameParams> csFrameAdapter;

} // namespace
