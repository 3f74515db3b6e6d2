#pragma once

#include "Classes/Hints/HintBase.h"
#include "Classes/Hints/HintVisualComponentBase.h"

// A step whose record lists what it shows.
class ComponentsCompositeHint : public HintBase {
public:
    void initWithParams(const BValue& params) override;

    static eHintComponentType getComponentEnumFromStr(std::string_view name);

private:
    struct sHintComponentInfo {
        eHintComponentType type;
        BValue::Map params;
    };

    void onGenerateComponents(HintComponents& components) override;
    HintVisualComponentBase::Ptr createComponentFromInfo(const sHintComponentInfo& info) const;
    HintVisualComponentBase::Ptr createHintZoneComponent(const BValue::Map& params) const;
    static HintVisualComponentBase::Ptr createHighlightItemComponent(const BValue::Map& params);
    static HintVisualComponentBase::Ptr createHighlightPhoneComponent(const BValue::Map& params);
    bool checkParamsForInventoryHint() const;

    std::vector<sHintComponentInfo> infos_;
};
