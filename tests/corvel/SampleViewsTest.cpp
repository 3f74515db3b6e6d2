#include "tests/corvel/FrameworkTest.h"

#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDErrorNode.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDManagerHelper.h"
#include "corvel/view/BGDView.h"

namespace {

std::string written(const sBGDViewInfo& info) {
    rapidjson::Document document;
    BGDManagerHelper::writeBGDViewInfo(document, document.GetAllocator(), info);
    return BGDManagerHelper::fileTextOf(document);
}

// What stands there with a type that is known, but couldn't be built.
void listLost(engine::Node& node, const std::string& view, std::string& lost) {
    const auto* error = dynamic_cast<BGDErrorNode*>(&node);
    if (error && error->getOriginalTypeID() != NT_UNDEFINED) lost += view + "/" + node.getName() + " ";
    for (const auto& child : node.getChildren()) listLost(*child, view, lost);
}

struct SampleViewsTest : FrameworkTest {
    SampleViewsTest() {
        manager().getStringManager()->addSupportedLanguage(LanguageType::ENGLISH, "", "", "");
        manager().getStringManager()->setupLanguage(LanguageType::ENGLISH, true);
        for (const auto& entry : std::filesystem::directory_iterator(engine::Files::get().packageFolder() + "data/views"))
            if (entry.is_regular_file()) views->loadSingleViewInfo("data/views/", entry.path().filename().string(), true);
    }
    std::string gathered(const std::string& id, std::string& lost) {
        const auto view = BGDView::create(id, "");
        if (!view) return "nothing was built";
        scene->addChild(view);
        listLost(*view, id, lost);
        sBGDViewInfo& info = *views->getViewInfo(id);
        BGDManagerHelper::gatherNodeInfoWithChildren(view.get(), &info.nodeInfo, "");
        view->removeFromParent();
        return written(info);
    }
};

TEST_F(SampleViewsTest, allAreBuiltAndGoBackIntoTheirFilesAsTheyWere) {
    ASSERT_GT(views->getViewInfoMap().size(), 8u);
    std::vector<std::string> ids;
    for (const auto& [id, info] : views->getViewInfoMap()) ids.push_back(id);
    std::string lost;
    for (const std::string& id : ids) {
        SCOPED_TRACE(id);
        // The first time brings values into the form in which files have them.
        const std::string first = gathered(id, lost);
        EXPECT_EQ(gathered(id, lost), first);
    }
    EXPECT_EQ(lost, "");
}

} // namespace
