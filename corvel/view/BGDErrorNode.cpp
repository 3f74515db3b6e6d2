#include "corvel/view/BGDErrorNode.h"

#include "corvel/game/BGameManager.h"
#include "corvel/view/BGDManager.h"

void BGDErrorNode::setOriginalTypeID(int typeId, int intTypeId, const std::string& stringTypeId) {
    typeId_ = static_cast<eNodeType>(typeId);
    intTypeId_ = intTypeId;
    stringTypeId_ = stringTypeId;
}

void BGDErrorNode::applyOriginalTypeDefaults() {
    if (typeId_ == NT_UNDEFINED) return;
    const BGDManager& views = *BGameManager::getInstance()->getBGDManager();
    NAdapter* original = views.getAdapter(typeId_, intTypeId_);
    NAdapter* node = views.getAdapter(NT_NODE, -1);
    ParamIds ids;
    node->fillParamsVecForSave(ids, original, this);
    for (const int id : ids) {
        BValue value;
        if (node->prefillParamDefaultValue(id, value, original)) node->setParam(id, value, this);
    }
}
