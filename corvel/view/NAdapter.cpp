/*
 * Stands between callers and the virtual Internal methods: ids are checked here first, then the
 * subclass does the work for its own type. Both schemas are built on request and kept until
 * cleanupAdapter, so their getters return null before the create calls. The lists for editing,
 * saving and cross-target use also pass the top adapter, which can veto a parameter.
 */
#include "corvel/view/NAdapter.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDHelper.h"
#include "corvel/view/BGDManager.h"

using engine::Node;
using engine::RefPtr;

// Other kinds leave the value as it was.
bool fillDefaultDeltaStep(int kind, BValue& value) {
    if (kind == PK_FLOAT || kind == PK_DOUBLE) value = 0.1f;
    else if (kind == PK_BYTE || kind == PK_INT) value = 1;
    else return false;
    return true;
}

void NAdapter::createAdapterSchema() {
    if (!adapterSchema_) adapterSchema_ = std::make_unique<NAdapters>(createAdapterSchemaInternal());
}

void NAdapter::createCreationSchema() {
    if (!creationSchema_) creationSchema_ = std::make_unique<CreationSchema>(createCreationSchemaInternal());
}

void NAdapter::cleanupAdapter() {
    adapterSchema_ = nullptr;
    creationSchema_ = nullptr;
}

// Keeps the order of the types, so a caller that wants the most specific adapter first must list
// its type first.
NAdapters NAdapter::adaptersOf(const std::vector<int>& types) {
    NAdapters adapters;
    for (const int type : types)
        adapters.push_back(BGameManager::getInstance()->getBGDManager()->getAdapter(BGDHelper::getNodeTypeID(type), type));
    return adapters;
}

RefPtr<Node> NAdapter::createTarget(const BValue& creation) {
    // The delegate has the first say; when it is absent or gives null, the adapter builds the node
    // itself. Either way the node gets this adapter's type id below.
    RefPtr<Node> node = delegate_ ? delegate_->createAdapterTarget(this, getTypeID(), creation) : nullptr;
    if (!node) node = createTargetInternal(creation);
    if (node) node->setTypeID(getIntTypeID());
    return node;
}

bool NAdapter::setParam(int id, const BValue& value, Node* node) { return isKnown(id) && setParamInternal(id, value, node); }
bool NAdapter::fillParam(int id, BValue& value, Node* node) { return isKnown(id) && fillParamInternal(id, value, node); }

bool NAdapter::fillParamDefaultValue(int id, BValue& value, NAdapter* top) {
    if (!isKnown(id) || prefillParamDefaultValue(id, value, top)) return false;
    return fillParamDefaultValueInternal(id, value);
}

bool NAdapter::prefillParamDefaultValue(int id, BValue& value, NAdapter* top) {
    return top && top->prefillParamDefaultValueInternal(getTypeID(), id, value);
}

bool NAdapter::fillParamDeltaStep(int id, BValue& value) {
    if (!isKnown(id)) return false;
    // A subclass's own step wins. Without one the kind decides: a float parameter gets 0.1, an int
    // 1, and a string none, so the result is false.
    return fillParamDeltaStepInternal(id, value) || fillDefaultDeltaStep(getParamTypeInternal(id), value);
}

void NAdapter::fillListVecForParam(int id, std::vector<std::string>& names, Node* node) {
    // isList also covers unknown ids, because getParamType gives PK_NONE for them.
    if (isList(id)) fillListVecForParamInternal(id, names, node);
}

void NAdapter::fillParamValueForListString(int id, const std::string& name, BValue& value) {
    if (isList(id)) fillParamValueForListStringInternal(id, name, value);
}

std::string NAdapter::getListStringForParamValue(int id, const BValue& value) {
    return isList(id) ? getListStringForParamValueInternal(id, value) : std::string();
}

void NAdapter::addEditParamToVec(int id, ParamIds& ids, NAdapter* top) {
    // The type goes along with the id because ids start at 0 in each adapter of the chain, so an
    // id alone would be ambiguous. Without a top adapter nothing is left out.
    if (!top || top->checkEditParamInternal(getIntTypeID(), id)) ids.push_back(id);
}

void NAdapter::addSaveParamToVec(int id, ParamIds& ids, NAdapter* top) {
    if (!top || top->checkSaveParamInternal(getIntTypeID(), id)) ids.push_back(id);
}

void NAdapter::addCrossTargetParamToVec(int id, ParamIds& ids, NAdapter* top) {
    if (!top || top->checkCrossTargetParamInternal(getIntTypeID(), id)) ids.push_back(id);
}
