/*
 * Reads and writes the parameters in action records, fills new records with defaults, and works
 * out how long a track lasts. Parameters sit in a record under the adapter's type and then the
 * parameter's id; an adapter can step in first through its internal hooks. A duration is found by
 * walking from a track's action 1 through its in-links and into tracks on other nodes. Adapters
 * and design sizes come from the game manager, which must exist before most of this is called.
 */
#include "corvel/view/AAdapter.h"

#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/NModuleActionTracks.h"

#include <limits>
#include <optional>
#include <set>

using engine::Node;
using engine::Size;
using engine::Vec2;

namespace {

// Stands for a track without end. Being a finite float, it can still be compared and added to, and
// Measure caps its sums at it.
constexpr float endless = std::numeric_limits<float>::max();

BGDManager& views() { return *BGameManager::getInstance()->getBGDManager(); }

// Looks without inserting, so reading a record doesn't change it. The reference points into the
// record, or to Null when the type or the id is absent.
const BValue& stored(const sBGDActionInfo& info, int type, int id) {
    const auto params = info.params.find(type);
    if (params == info.params.end()) return BValue::Null;
    const auto value = params->second.find(id);
    return value == params->second.end() ? BValue::Null : value->second;
}

// Asks the adapter instead of the record, so its own handling and its defaults apply.
std::string textOf(const sBGDActionInfo& info, eActionType type) {
    AAdapter* adapter = views().getActionAdapter(type, -1);
    return adapter ? adapter->getParam(0, info).getString() : std::string();
}

// Accepts a null parent, as a node at the top of the tree has, and treats an empty name as no
// child.
Node* childNamed(Node* parent, const std::string& name) { return parent && !name.empty() ? parent->getChildByName(name) : nullptr; }

// The node whose track a run-track action plays, or null.
Node* trackOwner(const sBGDActionInfo& info, Node* node) {
    if (!node) return nullptr;
    switch (info.actionType) {
    case AT_RUN_TRACK_SELF: return node;
    case AT_RUN_TRACK_CHILD: return childNamed(node, textOf(info, AT_RUN_TRACK_CHILD));
    case AT_RUN_TRACK_PARENT: return node->getParent();
    case AT_RUN_TRACK_BRO: return childNamed(node->getParent(), textOf(info, AT_RUN_TRACK_BRO));
    default: return nullptr;
    }
}

// Depends on the order of the enum: a type placed between these two would count as running a
// track, find no owner in trackOwner and last 0.
bool runsTrack(const sBGDActionInfo& info) { return info.actionType >= AT_RUN_TRACK_SELF && info.actionType <= AT_RUN_TRACK_BRO; }

// Measures a track through its in-links and the tracks it runs. Whatever comes back to where it
// is being measured already would never end. Nothing lasts longer than that, or it could never be shown a part of.
class Measure {
public:
    Measure(const std::string& track, const Node* node) : track_(track), node_(node) {}

    // A track is measured from the action with id 1; without one it lasts 0.
    float track(const BGDTrack& actions, Node* node) { return action(1, actions, node); }

private:
    float action(int id, const BGDTrack& actions, Node* node) {
        const auto found = actions.find(id);
        if (found == actions.end()) return 0;
        const sBGDActionInfo& info = found->second;
        // The record is still being measured further up, so the links form a loop.
        if (!open_.insert(&info).second) return endless;

        float inputs = 0;
        for (const int input : info.inLinks) {
            const float length = action(input, actions, node) * factor(info);
            // A spawn lasts as long as its longest input, anything else as long as all of them in
            // a row: inputs of 2 and 3 seconds give 3 or 5. With the factor, a repeat of 4 over
            // 1.5 seconds gives 6.
            inputs = info.actionType == AT_SPAWN ? std::max(inputs, length) : inputs + length;
        }
        // Running tracks stay within this object. getActionDuration would start a new Measure that
        // knows none of the open records, and tracks running each other would recurse without end.
        const float own = runsTrack(info) ? runTrack(info, node) : AAdapter::getActionDuration(info, node);
        // Closed again, so that an action reached by two separate links is counted twice and not
        // taken for a loop.
        open_.erase(&info);
        return std::min(own + inputs, endless);
    }

    float runTrack(const sBGDActionInfo& info, Node* node) {
        const std::string name = textOf(info, AT_RUN_TRACK);
        // Compares by name and node, so it holds even if the actions passed in are not the ones
        // the node's module keeps.
        if (info.actionType == AT_RUN_TRACK_SELF && name == track_ && node == node_) return endless;
        Node* owner = trackOwner(info, node);
        auto* module = owner ? BGDHelper::getModuleActionTracks(owner, false) : nullptr;
        const BGDTrack* actions = module ? module->getTrackActions(name) : nullptr;
        return actions ? track(*actions, owner) : 0;
    }

    static float factor(const sBGDActionInfo& info) {
        // The test for NONE keeps a missing factor at 1; converted, it would be 0 and wipe out the
        // length of the inputs.
        if (info.actionType == AT_EASING_SCALE && !stored(info, AT_EASING_SCALE, 0).checkType(BValue::NONE)) return stored(info, AT_EASING_SCALE, 0).getFloat();
        if (info.actionType == AT_REPEAT && !stored(info, AT_REPEAT, 0).checkType(BValue::NONE)) return static_cast<float>(stored(info, AT_REPEAT, 0).getInt());
        return 1;
    }

    // A reference, so the name must outlive the measuring.
    const std::string& track_;
    const Node* node_;
    // Identifies records by address, so the tracks must not be changed while they are measured.
    std::set<const sBGDActionInfo*> open_;
};

// Sizes and positions are fractions of one of two design sizes; nothing for modes that don't exist.
std::optional<Size> designSize(const sBGDActionInfo& info) {
    const BConfiguration& configuration = *BGameManager::getInstance()->getConfiguration();
    if (info.sizeMode == 0) return configuration.getGLViewDesignSize();
    if (info.sizeMode == 1) return configuration.getGameDesignSize();
    return std::nullopt;
}

// The record can override the caller: mode 1 switches the ears on, mode 2 off, and any other mode
// leaves what was asked.
bool useEars(const sBGDActionInfo& info, bool asked) { return info.earsMode == 1 || (info.earsMode != 2 && asked); }

} // namespace

void AAdapter::createAdapterSchema() {
    // Built once; later calls keep the list until cleanupAdapter drops it.
    if (!adapterSchema_) adapterSchema_ = std::make_unique<AAdapters>(createAdapterSchemaInternal());
}

AAdapters AAdapter::adaptersOf(const std::vector<int>& types) {
    AAdapters adapters;
    for (const int type : types) adapters.push_back(views().getActionAdapter(BGDHelper::getActionTypeID(type), type));
    return adapters;
}

// False has two meanings: the value was stored in the record, or the id is unknown and nothing was
// written.
bool AAdapter::setParam(int id, const BValue& value, sBGDActionInfo& info) {
    if (!isKnown(id)) return false;
    if (setParamInternal(id, value, info)) return true;
    info.params[getIntTypeID()][id] = value;
    return false;
}

bool AAdapter::fillParam(int id, BValue& value, const sBGDActionInfo& info) {
    if (!isKnown(id)) return false;
    if (fillParamInternal(id, value, info)) return true;
    const auto params = info.params.find(getIntTypeID());
    // Defaults apply while the record has no parameters of this type at all. Once it has some, an
    // absent id leaves the caller's value untouched and the answer is still true.
    if (params == info.params.end()) return fillParamDefaultValueInternal(id, value);
    if (const auto found = params->second.find(id); found != params->second.end()) value = found->second;
    return true;
}

BValue AAdapter::getParam(int id, const sBGDActionInfo& info) {
    BValue value;
    fillParam(id, value, info);
    return value;
}

bool AAdapter::fillParamDeltaStep(int id, BValue& value) {
    if (!isKnown(id)) return false;
    // The adapter's own step goes first; the general one for the parameter's kind is the fallback.
    return fillParamDeltaStepInternal(id, value) || fillDefaultDeltaStep(getParamTypeInternal(id), value);
}

void AAdapter::fillListVecForParam(int id, std::vector<std::string>& names, const sBGDActionInfo& info) {
    if (isList(id)) fillListVecForParamInternal(id, names, info);
}

void AAdapter::fillParamValueForListString(int id, const std::string& name, BValue& value) {
    if (isList(id)) fillParamValueForListStringInternal(id, name, value);
}

std::string AAdapter::getListStringForParamValue(int id, const BValue& value) {
    return isList(id) ? getListStringForParamValueInternal(id, value) : std::string();
}

void AAdapter::fillDefaultAdapterValues(sBGDActionInfo& info) {
    info.actionType = getTypeID();
    info.intTypeId = getIntTypeID();
    info.strId = getStringTypeID();
    info.inLinksCount = getInLinksCount();
    // The identity fields above are set in any case, but without a schema the parameters stay as
    // they were, so createAdapterSchema has to run first.
    if (!adapterSchema_ || adapterSchema_->empty()) return;
    info.params.clear();
    for (AAdapter* adapter : *adapterSchema_) {
        ParamIds ids;
        // The adapter being filled is passed as the top one, so a schema member can choose its ids
        // according to whom it serves.
        adapter->fillParamsVecForSave(ids, this, info);
        auto& params = info.params[adapter->getIntTypeID()];
        params.clear();
        // The index creates the entry before the default is asked for, so an id without a default
        // is still present, as NONE.
        for (const int id : ids) adapter->fillParamDefaultValue(id, params[id]);
    }
}

// --- Durations

float AAdapter::getActionTrackDuration(const std::string& track, const BGDTrack* actions, Node* node) {
    return actions ? Measure(track, node).track(*actions, node) : 0;
}

// The time of the action alone: in-links are added by Measure, not here. An action without a
// stored time lasts 0.
float AAdapter::getActionDuration(const sBGDActionInfo& info, Node* node) {
    if (info.actionType == AT_REPEAT_FOREVER) return endless;
    if (!runsTrack(info)) return stored(info, AT_FINITE_TIME, 0).getFloat();
    const std::string name = textOf(info, AT_RUN_TRACK);
    Node* owner = trackOwner(info, node);
    auto* module = owner ? BGDHelper::getModuleActionTracks(owner, false) : nullptr;
    return module ? getActionTrackDuration(name, module->getTrackActions(name), owner) : 0;
}

// --- Sizes and positions

Size AAdapter::getPercentSize(const sBGDActionInfo& info, const Size& size, bool ears) {
    const auto design = designSize(info);
    // With a size mode other than 0 or 1 the result is a default size, not the size passed in; the
    // three conversions below do likewise.
    return design ? BCommonHelper::percentSize(size, *design, useEars(info, ears)) : Size();
}

Size AAdapter::getAbsoluteSize(const sBGDActionInfo& info, const Size& size, bool ears) {
    const auto design = designSize(info);
    return design ? BCommonHelper::absoluteSize(size, *design, useEars(info, ears)) : Size();
}

Vec2 AAdapter::getPercentPos(const sBGDActionInfo& info, const Vec2& position, bool ears) {
    const auto design = designSize(info);
    return design ? BCommonHelper::percentPos(position, *design, useEars(info, ears)) : Vec2();
}

Vec2 AAdapter::getAbsolutePos(const sBGDActionInfo& info, const Vec2& position, bool ears) {
    const auto design = designSize(info);
    return design ? BCommonHelper::absolutePos(position, *design, useEars(info, ears)) : Vec2();
}
