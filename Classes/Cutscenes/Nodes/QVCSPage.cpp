/*
 * Describes a comic's page to the view system: two switches of its own, for the continue and skip
 * buttons, on top of the parameters of a plain node.
 */
#include "Classes/Cutscenes/Nodes/QVCSPage.h"

#include "Classes/Nodes/GameAdapters.h"

namespace {

// The node's creation parameter is hidden in both lists; the page's constructor has already turned
// automatic creation off.
const NTypeInfo csPageInfo{
    .type = NT_CS_PAGE, .name = "CSPage", .schema = {NT_CS_PAGE, NT_NODE}, .edit = {1, 0}, .save = {1, 0}, .crossTarget = {1, 0},
    .hiddenInEdit = {{NT_NODE, {NP_CREATE}}}, .hiddenInCrossTarget = {{NT_NODE, {NP_CREATE}}},
};
const std::vector<NParam<QVCSPage>> csPageParams{
    param("continue", false, &QVCSPage::setContinueButtonEnabled, &QVCSPage::isContinueButtonEnabled),
    param("skip", true, &QVCSPage::setSkipButtonEnabled, &QVCSPage::isSkipButtonEnabled),
};

class NAQVCSPage : public NAGameNode<QVCSPage> {
public:
    NAQVCSPage() : NAGameNode(csPageInfo, csPageParams) {}
};
const GameNodeAdapter<NAQVCSPage> csPageAdapter;

} // namespace
