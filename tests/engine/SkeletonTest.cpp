#include "engine/skeleton/AnimationState.h"
#include "engine/skeleton/SkeletonReader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr std::string_view atlasText = "\npage.png\n  size 100 50\narm\n  at 10 0 20 10\nleg\n  at 40 0 10 20\n  turned\n  whole 30 14 6 2\n";

RefPtr<SkeletonAtlas> atlas() {
    std::string error;
    auto result = SkeletonAtlas::parse(atlasText, error);
    EXPECT_EQ(error, "");
    return result;
}

// An arm of two bones, each 10 long, and what it can do.
constexpr std::string_view armText = R"({
    "size": [40, 30],
    "bones": [{"name": "upper", "at": [5, 0]}, {"name": "lower", "parent": "upper", "at": [10, 0]}],
    "slots": [{"name": "arm", "bone": "upper", "attachment": "arm"}, {"name": "leg", "bone": "lower", "color": [1, 1, 1, 0.5]}],
    "skins": [{"name": "default", "attachments": [
        {"slot": "arm", "name": "arm", "at": [10, 0]},
        {"slot": "arm", "name": "sleeve", "kind": "mesh", "picture": "arm", "corners": [0, 0, 20, 0, 0, 2],
         "picture-corners": [0, 1, 1, 1, 0, 0], "triangles": [0, 1, 2], "pulls": [["upper", 1], ["lower", 2], ["upper", 1, "lower", 3]]},
        {"slot": "arm", "name": "long sleeve", "kind": "linked", "picture": "leg", "mesh": "sleeve"},
        {"slot": "leg", "name": "hand", "kind": "point", "at": [10, 0], "turn": 45}]}],
    "animations": [
        {"name": "bow", "timelines": [{"kind": "rotate", "bone": "upper", "times": [0, 1], "values": [0, 90]}],
         "events": [{"time": 1, "name": "low"}, {"time": 0, "name": "begin"}, {"time": 0.5, "name": "half"}]},
        {"name": "nod", "duration": 2, "timelines": [
            {"kind": "rotate", "bone": "lower", "times": [0.5, 1], "values": [40, 80], "easings": ["step"]},
            {"kind": "attachment", "slot": "arm", "times": [1], "values": ["sleeve"]},
            {"kind": "order", "times": [1], "values": [["leg", "arm"]]}]},
        {"name": "stretch", "timelines": [
            {"kind": "bend", "slot": "arm", "attachment": "sleeve", "times": [0, 1], "values": [0, 0, 0, 0, 0, 0, 0, 0, 4, 0, 0, 0]},
            {"kind": "attachment", "slot": "arm", "times": [0], "values": ["sleeve"]}]},
        {"name": "still"}]
})";

RefPtr<SkeletonData> arm(float scale = 1) {
    const SkeletonFile file = readSkeletonJson(armText, atlas(), scale);
    EXPECT_EQ(file.error, "");
    return file.skeleton;
}

void expectNear(Vec2 actual, Vec2 expected) {
    EXPECT_NEAR(actual.x, expected.x, 0.001f);
    EXPECT_NEAR(actual.y, expected.y, 0.001f);
}

TEST(SkeletonAtlas, findsPicturesOnTheirPage) {
    const auto sound = atlas();
    const auto& arm = *sound->find("arm");
    expectNear(sound->texCoord(arm, {0, 0}), {0.1f, 0});
    expectNear(sound->texCoord(arm, {1, 1}), {0.3f, 0.2f});
    // 20 x 10 pixels upright, 6 from the left and 2 from the top of the whole picture; its top lies at the right.
    const auto& leg = *sound->find("leg");
    expectNear(sound->texCoord(leg, {6 / 30.0f, 2 / 14.0f}), {0.5f, 0});
    expectNear(sound->texCoord(leg, {26 / 30.0f, 12 / 14.0f}), {0.4f, 0.4f});
}

TEST(SkeletonAtlas, refusesWhatMakesNoSense) {
    for (const char* text : {"", "page.png\n  size 9 9\n", "\n../page.png\n size 9 9\n", "\np.png\narm\n  at 0 0 1 1\n",
                             "\np.png\n size 9 9\narm\n at 0 0 -1 1\n", "\np.png\n size 9 9\narm\n at 5 5 5 5\n",
                             "\np.png\n size 9 9\narm\n at 0 0 5 5\n whole 4 4 0 0\n", "\np.png\n size 9 9\narm\n at 0 0 5\n", "\np.png\n size 9 9\narm\n"}) {
        SCOPED_TRACE(text);
        std::string error;
        EXPECT_FALSE(SkeletonAtlas::parse(text, error));
        EXPECT_NE(error, "");
    }
}

TEST(Skeleton, posesAndScalesAsItsFileSays) {
    Skeleton skeleton(arm(2));
    EXPECT_EQ(skeleton.getData().size, Size(80, 60));
    const SkeletonAttachment& hand = *skeleton.findAttachment("leg", "hand");
    const SkeletonBone& lower = *skeleton.findBone("lower");
    expectNear(lower.getPointPosition(hand), {50, 0});
    EXPECT_FLOAT_EQ(lower.getPointRotation(hand), -45);
    EXPECT_FLOAT_EQ(skeleton.findSlot("leg")->getColor().a, 0.5f);
    EXPECT_EQ(skeleton.findSlot("leg")->getAttachment(), nullptr);
    EXPECT_EQ(skeleton.findBone("tail"), nullptr);

    skeleton.getData().animations[0].pose(1, skeleton.getData().setup, skeleton.getData().easings, skeleton.pose);
    skeleton.updateWorldTransform();
    expectNear(lower.getWorldPosition(), {10, 20});
    expectNear(lower.toWorld({1, 0}), {10, 21});
    expectNear(lower.toLocal({10, 21}), {1, 0});
    EXPECT_NEAR(lower.getPointRotation(hand), -135, 0.001f);
}

TEST(Skeleton, bonesPullAndTimelinesBendMeshes) {
    Skeleton skeleton(arm());
    const auto corners = [&](const char* name) {
        const SkeletonAttachment& mesh = *skeleton.findAttachment("arm", name);
        std::vector<Vertex> vertices(mesh.vertices.vertices.size());
        mesh.place(skeleton.getWorldTransforms(), skeleton.pose, vertices);
        return vertices;
    };
    const auto at = [](const Vertex& vertex) { return Vec2(vertex.position.x, vertex.position.y); };
    expectNear(at(corners("sleeve")[1]), {25, 0});

    const auto& data = skeleton.getData();
    data.findAnimation("nod")->pose(2, data.setup, data.easings, skeleton.pose);
    data.findAnimation("stretch")->pose(0.5f, data.setup, data.easings, skeleton.pose);
    skeleton.updateWorldTransform();
    const Vec2 turned(std::cos(radians(80)), std::sin(radians(80)));
    for (const char* name : {"sleeve", "long sleeve"}) {
        expectNear(at(corners(name)[0]), {5, 0});
        expectNear(at(corners(name)[1]), Vec2(15, 0) + turned * 12);
    }
}

TEST(SkeletonAnimation, standsInTheSetupPoseBeforeItsFirstKey) {
    const auto data = arm();
    SkeletonPose pose = data->setup;
    const auto at = [&](float time) {
        data->findAnimation("nod")->pose(time, data->setup, data->easings, pose);
        return pose.bone(1)[SkeletonPose::Rotation];
    };
    const struct { float time, angle; int order; const char* shown; } cases[] = {
        {1, 80, 1, "sleeve"}, {0.9f, 40, 0, "arm"}, {0.2f, 0, 0, "arm"}, {2, 80, 1, "sleeve"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.time);
        EXPECT_EQ(at(c.time), c.angle);
        EXPECT_EQ(data->drawOrders[pose.choices[0]], c.order ? (std::vector<uint16_t>{1, 0}) : (std::vector<uint16_t>{0, 1}));
        EXPECT_EQ(data->attachments[pose.choices[1]].name, c.shown);
    }
}

TEST(SkeletonAnimation, curvesEaseBetweenTheirEnds) {
    const Easing smooth = Easing::curve({0.4f, 0}, {0.6f, 1}), spring = Easing::curve({0.3f, 1.5f}, {0.6f, 1});
    EXPECT_EQ(smooth(0), 0);
    EXPECT_EQ(smooth(1), 1);
    EXPECT_NEAR(smooth(0.5f), 0.5f, 0.002f);
    EXPECT_LT(smooth(0.2f), 0.12f);
    EXPECT_GT(spring(0.7f), 1);
    EXPECT_NEAR(Easing::curve({0, 0}, {1, 1})(0.3f), 0.3f, 0.002f);
}

// --- Playing

// Writes down what it is told, and may answer.
struct Listener : RefCounted {
    std::vector<std::string> heard;
    std::function<void(AnimationState&, TrackEventKind, TrackEntry&)> answer;

    static void hear(AnimationState& state, TrackEventKind kind, TrackEntry& entry, const SkeletonEvent* event) {
        static constexpr const char* names[] = {"start", "interrupt", "end", "complete", "dispose", ""};
        auto& self = *static_cast<Listener*>(state.getOwner());
        self.heard.push_back(entry.getAnimation().name + " " + names[static_cast<int>(kind)] + (event ? event->name : ""));
        if (self.answer) self.answer(state, kind, entry);
    }
};

class AnimationStateTest : public testing::Test {
protected:
    RefPtr<SkeletonData> data = arm();
    RefPtr<MixTimes> mixTimes = MixTimes::create();
    RefPtr<AnimationState> state = AnimationState::create(data, mixTimes);
    RefPtr<Listener> listener = RefPtr<Listener>::adopt(new Listener);
    Skeleton skeleton{data};

    AnimationStateTest() { state->setOwner(listener.get(), Listener::hear); }

    const SkeletonAnimation* animation(const char* name) { return data->findAnimation(name); }
    std::vector<std::string> step(float seconds) {
        state->advance(seconds);
        state->apply(skeleton);
        return std::exchange(listener->heard, {});
    }
    float angle(const char* bone) { return skeleton.findBone(bone)->getRotation(); }
};

TEST_F(AnimationStateTest, longFramesLoseNoEvents) {
    state->set(0, animation("bow"), true);
    EXPECT_THAT(step(0), ElementsAre("bow start", "bow begin"));
    EXPECT_THAT(step(2.5f), ElementsAre("bow half", "bow low", "bow complete", "bow begin", "bow half", "bow low", "bow complete", "bow begin", "bow half"));
    EXPECT_FLOAT_EQ(angle("upper"), 45);
    EXPECT_THAT(step(0), ElementsAre());
}

TEST_F(AnimationStateTest, whatIsAddedWaitsForTheLoopAndFadesIn) {
    mixTimes->set("bow", "nod", 0.5f);
    state->add(0, animation("bow"), true);
    EXPECT_EQ(&state->getCurrent(0)->getAnimation(), animation("bow"));
    state->add(0, animation("nod"), false);
    state->add(0, animation("still"), false);
    step(0.9f);
    EXPECT_THAT(step(0.2f), ElementsAre("bow low", "bow complete", "bow interrupt", "nod start"));
    EXPECT_NEAR(angle("upper"), 9 * 0.8f, 0.01f); // bows on while it fades
    EXPECT_THAT(step(0.4f), ElementsAre("bow end", "bow dispose"));
    EXPECT_EQ(angle("upper"), 0);
    EXPECT_EQ(angle("lower"), 40);
    EXPECT_THAT(step(9), ElementsAre("nod complete", "nod interrupt", "nod end", "nod dispose", "still start", "still complete"));
}

TEST_F(AnimationStateTest, delaysCutIntoLoops) {
    state->add(0, animation("bow"), true, 0.25f);
    state->add(0, animation("nod"), true, 1.5f);
    EXPECT_THAT(step(0.2f), ElementsAre());
    EXPECT_THAT(step(0.1f), ElementsAre("bow start", "bow begin"));
    EXPECT_NEAR(angle("upper"), 4.5f, 0.01f);
    EXPECT_THAT(step(1.5f), testing::Contains("nod start"));
    EXPECT_NEAR(state->getCurrent(0)->getTime(), 0.05f, 0.001f);
}

TEST_F(AnimationStateTest, higherTracksWinAndClearingLeavesThePose) {
    state->set(0, animation("bow"), false);
    state->set(3, animation("nod"), false);
    step(1);
    state->clear(3);
    EXPECT_THAT(std::exchange(listener->heard, {}), ElementsAre("nod end", "nod dispose"));
    EXPECT_EQ(state->getCurrent(3), nullptr);
    step(0);
    EXPECT_EQ(angle("upper"), 90);
    EXPECT_EQ(angle("lower"), 80);
    state->clearAll();
    step(1);
    EXPECT_EQ(angle("upper"), 90);
    state->set(1, animation("still"), false);
    step(0);
    EXPECT_EQ(angle("upper"), 90);
    // Whatever plays next wipes out what was taken over, but nothing for the sake of one that was never seen.
    state->set(1, animation("bow"), false);
    state->set(1, animation("still"), false);
    step(0);
    EXPECT_EQ(angle("upper"), 90);
    state->set(1, animation("bow"), false);
    step(1);
    state->set(1, animation("still"), false);
    step(0);
    EXPECT_EQ(angle("upper"), 0);
}

TEST_F(AnimationStateTest, whatFollowsACompletedOneFindsItAtItsEnd) {
    listener->answer = [&](AnimationState& playing, TrackEventKind kind, TrackEntry& entry) {
        if (kind != TrackEventKind::Complete || &entry.getAnimation() != animation("bow")) return;
        playing.clearAll();
        playing.add(0, animation("nod"), false);
        playing.apply(skeleton);
    };
    state->add(0, animation("bow"), false);
    state->apply(skeleton);
    step(1); // its first frame is its last
    EXPECT_EQ(angle("upper"), 90);
    step(1);
    EXPECT_EQ(angle("upper"), 90);
    EXPECT_EQ(angle("lower"), 80);
}

TEST_F(AnimationStateTest, showsAWrittenTimeAtOnce) {
    TrackEntry* entry = state->set(0, animation("bow"), false);
    entry->setTime(0.5f);
    EXPECT_THAT(step(0), ElementsAre("bow start", "bow half"));
    EXPECT_FLOAT_EQ(angle("upper"), 45);
    entry->setTime(1);
    EXPECT_THAT(step(0), ElementsAre("bow low", "bow complete"));
    EXPECT_EQ(entry->getTime(), entry->getAnimationEnd());
    EXPECT_THAT(step(1), ElementsAre());
    entry->setTime(0.25f);
    EXPECT_THAT(step(0.5f), ElementsAre("bow half"));
}

TEST_F(AnimationStateTest, listenersMayDoAsTheyPlease) {
    const auto nod = animation("nod"), still = animation("still");
    const struct { const char* what; std::function<void(AnimationState&, TrackEventKind, TrackEntry&)> answer; const char* after; } cases[] = {
        {"start another", [&](auto& s, auto kind, auto&) { if (kind == TrackEventKind::Complete) s.set(0, nod, true); }, "nod"},
        {"clear at every chance", [&](auto& s, auto, auto&) { s.clearAll(); }, ""},
        {"rewind for ever", [&](auto&, auto, auto& entry) { entry.setTime(0.5f); }, "bow"},
        {"queue poses for ever", [&](auto& s, auto kind, auto&) { if (kind == TrackEventKind::Complete) s.add(0, still, false); }, "still"},
        {"start others on other tracks", [&](auto& s, auto kind, auto& e) { if (kind == TrackEventKind::Event) s.set(e.getTrack() + 9, still, false); }, "bow"},
        {"let go of everything", [&](auto&, auto, auto&) { state = nullptr; listener = nullptr; }, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        state = AnimationState::create(data, mixTimes);
        listener = RefPtr<Listener>::adopt(new Listener);
        listener->answer = c.answer;
        state->setOwner(listener.get(), Listener::hear);
        state->set(0, animation("bow"), false);
        for (int i = 0; i < 4 && state; ++i) state->advance(0.6f);
        const TrackEntry* current = state ? state->getCurrent(0) : nullptr;
        EXPECT_EQ(current ? current->getAnimation().name : "", c.after);
    }
}

// --- Damage

std::string packedArm() {
    // As tools/skeletons.py packs it, in the smallest form that has every kind of value.
    std::string bytes = "SKELETON1";
    const auto text = [](const std::string& t) { return static_cast<char>(t.size()) + t; };
    bytes += std::string("M\x02", 2) + text("size") + std::string("F\x02\0\0\x20\x41\0\0\xa0\x41", 10);
    bytes += text("bones") + std::string("L\x01M\x02", 4) + text("name") + "T" + text("root") + text("turn") + std::string("N\0\0\x20\x41", 5);
    return bytes;
}

TEST(SkeletonReader, readsPackedTrees) {
    const auto file = readSkeletonBinary(packedArm(), nullptr, 2);
    ASSERT_EQ(file.error, "");
    EXPECT_EQ(file.skeleton->size, Size(20, 40));
    EXPECT_EQ(file.skeleton->boneNames[0], "root");
    EXPECT_EQ(file.skeleton->setup.bone(0)[SkeletonPose::Rotation], 10);
}

TEST(SkeletonReader, namesTheFault) {
    const struct { const char* from; const char* to; const char* fault; } cases[] = {
        {R"("parent": "upper")", R"("parent": "lower")", "no bone \"lower\""},
        {R"("picture": "leg")", R"("picture": "ear")", "no picture \"ear\""},
        {R"("triangles": [0, 1, 2])", R"("triangles": [0, 1, 3])", "unknown corner"},
        {R"("mesh": "sleeve")", R"("mesh": "arm")", "no mesh to link to"},
        {R"("times": [0, 1], "values": [0, 90])", R"("times": [1, 1], "values": [0, 90])", "don't rise"},
        {R"("times": [0, 1], "values": [0, 90])", R"("times": [0, 1])", "numbers"},
        {R"("values": [0, 90])", R"("values": [0, 1e30])", "beyond all measure"},
        {R"([["leg", "arm"]])", R"([["leg", "leg"]])", "every slot once"},
        {R"("size": [40, 30])", R"("size": [40)", "no sound JSON"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.to);
        std::string text(armText);
        ASSERT_NE(text.find(c.from), std::string::npos);
        text.replace(text.find(c.from), std::string_view(c.from).size(), c.to);
        const auto file = readSkeletonJson(text, atlas());
        EXPECT_FALSE(file.skeleton);
        EXPECT_THAT(file.error, testing::HasSubstr(c.fault));
    }
}

} // namespace
