/*
 * Times the animation of 200 skeletons, each in the middle of a fade between two animations,
 * against plain matrix work for as many bones. The skeleton is made up as JSON and read by the
 * engine's own reader, then shared by all. In each frame a state advances and is applied to its
 * skeleton, and only then are the world transforms worked out from the new pose.
 */
#include "bench-cases/Bench.h"

#include "engine/skeleton/AnimationState.h"
#include "engine/skeleton/SkeletonReader.h"

using namespace engine;

namespace {

constexpr int skeletons = 200, bones = 40;

// A bush of bones; both animations turn and move every one of them.
RefPtr<SkeletonData> bush() {
    std::string boneList, timelines[2];
    for (int i = 0; i < bones; ++i) {
        // Bone i hangs on bone i / 2, so 39 leads over 19, 9, 4, 2 and 1 to the root 0. A parent
        // always has the smaller number and is listed first; the root's parent is an empty name.
        const std::string name = std::to_string(i), parent = i ? std::to_string(i / 2) : std::string();
        boneList += std::string(i ? "," : "") + R"({"name":")" + name + R"(","parent":")" + parent + R"(","at":[5,1]})";
        for (int one = 0; one < 2; ++one) {
            // Five times need five angles but four easings, one for each stretch between them. The
            // move below has two values, x and y, for each of its three times.
            timelines[one] += std::string(i ? "," : "") + R"({"kind":"rotate","bone":")" + name + R"(","times":[0,0.3,0.7,1.1,1.5],"values":[0,20,-30,10,0],"easings":[[0.4,0,0.6,1],[0.4,0,0.6,1],[0.4,0,0.6,1],[0.4,0,0.6,1]]},)"
                + R"({"kind":"move","bone":")" + name + R"(","times":[0,0.5,1.5],"values":[0,0,3,1,0,0]})";
        }
    }
    const std::string text = R"({"bones":[)" + boneList + R"(],"animations":[{"name":"one","timelines":[)" + timelines[0] + R"(]},{"name":"two","timelines":[)" + timelines[1] + "]}]}";
    return readSkeletonJson(text, nullptr).skeleton;
}

const bench::Case posing([] {
    const auto data = bush();
    const auto mixTimes = MixTimes::create();
    // A fade of a million seconds doesn't end during the measurement, so both animations have to
    // be worked out in every frame.
    mixTimes->setDefault(1e6f);
    std::vector<std::unique_ptr<Skeleton>> all;
    std::vector<RefPtr<AnimationState>> states;
    for (int i = 0; i < skeletons; ++i) {
        all.push_back(std::make_unique<Skeleton>(data));
        auto& state = states.emplace_back(AnimationState::create(data, mixTimes));
        for (const int animation : {0, 1}) {
            // Setting the second animation on the same track while the first is playing is what
            // starts the fade.
            state->set(0, &data->animations[animation], true);
            // Spreads the skeletons over the animations' 1.5 seconds: number 100 starts a second
            // later than number 0, so they don't all stand at the same key.
            state->advance(0.01f * static_cast<float>(i));
        }
    }
    const auto animate = [&] {
        for (int i = 0; i < skeletons; ++i) {
            states[i]->advance(1 / 60.0f);
            states[i]->apply(*all[i]);
            all[i]->updateWorldTransform();
        }
    };

    struct Plain {
        float angle, x, y;
        BoneTransform world;
    };
    std::vector<Plain> plain;
    // The angles run from -0.9 to 0.9 in steps of 0.05, then start over.
    for (int i = 0; i < skeletons * bones; ++i) plain.push_back({static_cast<float>(i % 37) * 0.05f - 0.9f, 5, 1, {}});
    const auto matrices = [&] {
        for (int first = 0; first < skeletons * bones; first += bones) {
            for (int i = 0; i < bones; ++i) {
                Plain& bone = plain[first + i];
                const float cosine = std::cos(bone.angle), sine = std::sin(bone.angle);
                const BoneTransform own{cosine, sine, -sine, cosine, bone.x, bone.y};
                // The parent's world must already be there, which the order of the bones ensures.
                // In the second skeleton, which starts at 40, bone 5 is entry 45 and its parent
                // entry 42.
                bone.world = i ? plain[first + i / 2].world * own : own;
            }
        }
        bench::use(plain);
    };
    bench::compare("200 skeletons of 40 bones, two animations fading", 6, animate, matrices);
});

} // namespace
