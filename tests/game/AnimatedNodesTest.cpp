#include "Classes/Nodes/Animations/QVCloudAnimation.h"
#include "Classes/Nodes/Animations/QVRandomActionsController.h"
#include "Classes/Nodes/Animations/QVSeqAnimation.h"
#include "Classes/Resources/ViewsLoader.h"
#include "Classes/Story/StoryLine.h"
#include "engine/scene/Stage.h"
#include "tests/game/GameTest.h"

namespace {

class AnimatedNodesTest : public GameTest, public QVSeqAnimationListener {
protected:
    void onQVSeqAnimationFrameChanged(QVSeqAnimation*, int, const std::string& name) override { events.push_back(name); }
    void onQVSeqAnimationFinished(QVSeqAnimation*) override { events.push_back("finished"); }

    template <class Kind> Kind* show(const char* name) {
        if (!start()) return nullptr;
        const auto view = ViewsLoader::getInstance().createView("TEST_ANIMATIONS", "");
        engine::Stage::get().runningScene()->addChild(view);
        return dynamic_cast<Kind*>(view->getChildByName(name));
    }

    std::vector<std::string> events;
};

TEST_F(AnimatedNodesTest, aSequenceGoesByNameAndFadesAtEachChange) {
    auto* sequence = show<QVSeqAnimation>("sequence");
    ASSERT_TRUE(sequence);
    sequence->setQVSeqAnimationListener(this);
    pass(3);
    EXPECT_THAT(events, testing::ElementsAre("comic_speech", "comic_tail_back", "comic_tail_front", "comic_caption", "finished"));
    for (const auto& [time, opacity] : {std::pair{0.25f, 255}, {0.5f, 0}, {0.05f, 127}}) {
        sequence->setCurTime(time);
        EXPECT_NEAR(sequence->getChildren().front()->getOpacity(), opacity, 1) << time;
    }
    sequence->setIsPlayBackwards(true);
    EXPECT_EQ(events.back(), "comic_tail_front");
}

TEST_F(AnimatedNodesTest, cloudsFitTheirSkyAndAreReplacedOneForOne) {
    auto* sky = show<QVCloudAnimation>("clouds");
    ASSERT_TRUE(sky);
    std::set<int> images;
    for (const auto& cloud : sky->getChildren()) images.insert(cloud->getTag());
    EXPECT_EQ(images.size(), 4u);
    const engine::WeakPtr<engine::Node> first = sky->getChildren().front();
    pass(5);
    EXPECT_FALSE(first);
    ASSERT_EQ(sky->getChildren().size(), 4u);
    for (const auto& cloud : sky->getChildren()) EXPECT_TRUE(cloud->getBoundingBox().minY() > -0.01f && cloud->getBoundingBox().maxY() < 100.01f);
}

TEST_F(AnimatedNodesTest, idleLifeKeepsToItsPolygonAndItsStretchOfTheStory) {
    auto* idlers = show<QVRandomActionsController>("idlers");
    ASSERT_TRUE(idlers && idlers->checkTopicalityForStoryLine());
    const engine::Node& bird = *idlers->getChildByName("bird");
    const auto stirs = [&] {
        const float before = bird.getRotation();
        pass(1);
        return bird.getRotation() != before;
    };
    EXPECT_FALSE(stirs() || idlers->isVisible());

    StoryLine::getInstance().notifyStoryPointReached("TEST_DAWN");
    for (int i = 0; i < 10; ++i) {
        EXPECT_TRUE(stirs());
        EXPECT_TRUE(bird.getPositionX() >= 500 && bird.getPositionY() >= 500 && bird.getPositionX() + bird.getPositionY() <= 1500);
    }
    idlers->stopRandomActionsLogic();
    pass(0.3);
    EXPECT_FALSE(stirs());
    idlers->resumeRandomActionsLogic();
    EXPECT_TRUE(stirs());

    StoryLine::getInstance().notifyStoryPointReached("TEST_DUSK");
    EXPECT_FALSE(stirs() || idlers->isVisible() || idlers->checkTopicalityForStoryLine());
}

} // namespace
