#include "corvel/nodes/BCallFuncIface.h"
#include "corvel/view/NTableAdapter.h"

namespace {

const std::string none = "NONE";

const NTypeInfo info{
    .type = NT_CALL_FUNC, .name = "CallFunc", .schema = {},
    .edit = {0}, .save = {0}, .crossTarget = {0}, .canCreate = false,
};
const std::vector<NParam<BCallFuncIface>> params{
    {"func", PK_STRING_LIST, "",
     [](BCallFuncIface& n, const BValue& v) { n.setCallFuncName(v.getString() == none ? "" : v.getString()); return true; },
     [](BCallFuncIface& n) { return BValue(n.getCallFuncName()); }},
};

} // namespace

// Chooses which of a node's functions it runs.
class NACallFunc : public NTableAdapter<BCallFuncIface> {
public:
    static NAdapter* create() { return createAdapter<NACallFunc>(); }
    NACallFunc() : NTableAdapter(info, params) {}

private:
    engine::RefPtr<engine::Node> createTargetInternal(const BValue&) override { return nullptr; }

    void fillListVecForParamInternal(int, std::vector<std::string>& names, engine::Node* node) override {
        names.push_back(none);
        if (auto* functions = dynamic_cast<BCallFuncIface*>(node))
            for (const auto& entry : functions->getCallFuncMap()) names.push_back(entry.first);
    }
    void fillParamValueForListStringInternal(int, const std::string& name, BValue& value) override { value = name == none ? "" : name; }
    std::string getListStringForParamValueInternal(int, const BValue& value) override {
        const std::string name = value.getString();
        return name.empty() ? none : name;
    }
};

static const BGDBuiltInAdapter registered(&NACallFunc::create);
