/*
 * Builds a skeleton from JSON or packed bytes, which both become the same tree of values before a
 * Builder walks it. The parts are read in an order in which later ones can look up earlier ones:
 * bones, slots, skins, the setup choices, then animations. Values are scaled and merged with the
 * setup pose while reading, so playing an animation needs neither step. The first fault is kept in
 * the Builder, ends the walk and is returned in place of the skeleton.
 */
#include "engine/skeleton/SkeletonReader.h"

#include "engine/core/Json.h"
#include "engine/skeleton/PackedValue.h"

#include <algorithm>
#include <map>
#include <numeric>

namespace engine {
namespace {

constexpr std::string_view binaryMark = "SKELETON1";

// No length, angle or time of a sane skeleton comes near.
constexpr double largestNumber = 1e6;
// Triangles store corners as 16-bit places, so 65536 corners, numbered up to 65535, are as many as
// they can name. The pulls of a corner are counted in one byte.
constexpr size_t mostCorners = 65536, mostPullsOfACorner = 8;

using P = SkeletonPose;

// How the values of a timeline become numbers of the pose.
enum class Meaning { AddedToSetup, TimesSetup, Itself };

// In the table below, firstNumber counts within one bone; addTimeline() moves a copy on to the
// bone meant. Only lengths are multiplied by the scale of the skeleton.
struct TimelineKind {
    std::string_view name;
    int firstNumber, width;
    Meaning meaning;
    bool isLength;
};
constexpr TimelineKind boneTimelines[] = {
    {"rotate", P::Rotation, 1, Meaning::AddedToSetup, false},
    {"move", P::X, 2, Meaning::AddedToSetup, true},
    {"scale", P::ScaleX, 2, Meaning::TimesSetup, false},
    {"shear", P::ShearX, 2, Meaning::AddedToSetup, false},
};

// The empty name stands for a slot that asks for no special blending.
constexpr std::pair<std::string_view, SlotBlend> blends[] = {
    {"", SlotBlend::Normal}, {"add", SlotBlend::Additive}, {"multiply", SlotBlend::Multiply}, {"screen", SlotBlend::Screen},
};

// Turns the tree of a file into a skeleton. The first fault is kept and ends the work;
// until then whatever is missing or wrong reads as something harmless.
class Builder {
public:
    Builder(RefPtr<SkeletonAtlas> atlas, float scale) : skeleton_(RefPtr<SkeletonData>::adopt(new SkeletonData)), scale_(scale) {
        skeleton_->atlas = std::move(atlas);
    }

    // Runs the steps in the order they depend on each other. The numbers of the pose grow in the
    // same order: bones, colours of the slots, then the bends that animations ask for.
    SkeletonFile build(const Value& file) {
        const auto size = numbers(file["size"], 2, {0, 0});
        skeleton_->size = Size(size[0], size[1]) * scale_;
        each(file["bones"], &Builder::addBone);
        // Meshes and bends are converted with the setup transforms, so these must be ready before
        // skins and animations are read.
        skeleton_->placeBones(setup(), world_);
        each(file["slots"], &Builder::addSlot);
        each(file["skins"], &Builder::addSkin);
        // Has to follow the skins, which hold the attachments that the slots name.
        showSetupAttachments(file["slots"]);
        // easingsOf() counts on these two places: 0 is linear and 1 is stepped.
        skeleton_->easings = {Easing::linear(), Easing::stepped()};
        each(file["animations"], &Builder::addAnimation);
        if (bones_.empty()) fail("it has no bones");
        if (!error_.empty()) return {nullptr, error_};
        // Waits for the animations, because they may give a mesh its place for bends, and place()
        // then reads those numbers from the setup pose.
        placeSetupCorners();
        // The names are handed over last, since looking up bones and slots needs them until here.
        skeleton_->bonesByName = std::move(bones_);
        skeleton_->slotsByName = std::move(slots_);
        return {skeleton_, {}};
    }

private:
    // --- Reading
    bool failed() const { return !error_.empty(); }
    void fail(const std::string& reason) {
        // Later faults may merely follow from the first, so they don't replace it.
        if (error_.empty()) error_ = reason;
    }
    std::string where(const Value& part) const { return " in \"" + part["name"].asText() + "\""; }

    void each(const Value& list, void (Builder::*add)(const Value&)) {
        for (const Value& item : list.asList()) {
            // Checked before each item, so an item may leave half-done work behind when it fails.
            if (failed()) return;
            (this->*add)(item);
        }
    }

    float number(const Value& value, float otherwise = 0) {
        const double result = value.asDouble(otherwise);
        // Written so that a value which is not a number fails too, as it compares false with
        // everything.
        if (std::abs(result) <= largestNumber) return static_cast<float>(result);
        fail("a number is beyond all measure");
        return 0;
    }

    std::vector<float> numbers(const Value& list) {
        std::vector<float> result;
        result.reserve(list.asList().size());
        // A bad number adds a 0, so the list keeps its length and the fault is reported once.
        for (const Value& item : list.asList()) result.push_back(number(item));
        return result;
    }

    // So many, unless the list may be left out and is.
    std::vector<float> numbers(const Value& list, size_t count, std::vector<float> otherwise) {
        // An empty fallback means that the list is required. Callers with a fallback of the right
        // length may index the result even after a fault; the others must ask failed() first.
        if (list.isNull() && !otherwise.empty()) return otherwise;
        auto result = numbers(list);
        if (result.size() == count) return result;
        fail("a list has " + std::to_string(result.size()) + " numbers in place of " + std::to_string(count));
        return otherwise;
    }

    int named(const NameIndex& names, const std::string& name, const char* kind) {
        const auto found = names.find(name);
        if (found != names.end()) return found->second;
        fail(std::string("there is no ") + kind + " \"" + name + "\"");
        // After a fault 0 need not be a valid place, for the list may be empty; check failed()
        // before using it as an index.
        return 0;
    }

    // --- Parts
    SkeletonPose& setup() { return skeleton_->setup; }

    void addBone(const Value& bone) {
        const std::string name = bone["name"].asText(), parent = bone["parent"].asText();
        const auto at = numbers(bone["at"], 2, {0, 0}), scale = numbers(bone["scale"], 2, {1, 1}), shear = numbers(bone["shear"], 2, {0, 0});
        // The parent is looked up before the bone itself is entered. It must therefore stand
        // earlier in the file, which gives the order that placeBones() needs and rules out
        // circles.
        const int parentIndex = parent.empty() ? -1 : named(bones_, parent, "bone");
        if (!bones_.emplace(name, static_cast<int>(bones_.size())).second) fail("there are two bones \"" + name + "\"");
        skeleton_->boneNames.push_back(name);
        skeleton_->boneParents.push_back(parentIndex);
        auto& pose = setup().numbers;
        // The order is that of BoneNumber, with a 0 for the unused last one. Only the position is
        // a length and takes the scale.
        pose.insert(pose.end(), {at[0] * scale_, at[1] * scale_, scale[0], scale[1], number(bone["turn"]), shear[0], shear[1], 0});
    }

    void addSlot(const Value& slot) {
        const std::string name = slot["name"].asText(), blend = slot["blend"].asText();
        const auto found = std::find_if(std::begin(blends), std::end(blends), [&](const auto& known) { return known.first == blend; });
        if (found == std::end(blends)) return fail("there is no blending \"" + blend + "\"");
        if (!slots_.emplace(name, static_cast<int>(slots_.size())).second) fail("there are two slots \"" + name + "\"");
        // Draw orders store slots as 16-bit places.
        if (slots_.size() > UINT16_MAX) fail("there are too many slots");
        skeleton_->slots.push_back({name, named(bones_, slot["bone"].asText(), "bone"), found->second});
        const auto color = numbers(slot["color"], 4, {1, 1, 1, 1});
        // Four numbers for each slot, right after those of the bones, where colorNumber() expects
        // them: with 3 bones, slot 2 starts at 3 * 8 + 2 * 4 = 32.
        setup().numbers.insert(setup().numbers.end(), color.begin(), color.end());
    }

    void addSkin(const Value& skin) {
        // Added before its attachments are read, because addAttachment() puts them into the last
        // skin.
        skeleton_->skins.push_back({skin["name"].asText(), {}});
        each(skin["attachments"], &Builder::addAttachment);
    }

    // Slots name what they show before any skin has been read.
    void showSetupAttachments(const Value& slots) {
        std::vector<uint16_t> order(skeleton_->slots.size());
        std::iota(order.begin(), order.end(), uint16_t{0});
        // The setup order is 0, 1, 2 and so on. It must be the first in the list, as
        // addOrderKeys() compares others with it.
        skeleton_->drawOrders = {order};
        setup().choices = {0};
        // Choice 0 is the draw order, so the slot's place is one less than the count so far: the
        // list holds one choice when slot 0 is read.
        for (const Value& slot : slots.asList())
            if (!failed()) setup().choices.push_back(attachmentOf(static_cast<int>(setup().choices.size()) - 1, slot["attachment"].asText()));
    }

    // --- Attachments
    int attachmentOf(int slot, const std::string& name) {
        // An empty name leaves the slot empty and is no fault, although the result is -1 in both
        // cases.
        if (name.empty()) return -1;
        const auto found = attachments_.find({slot, name});
        if (found != attachments_.end()) return found->second;
        fail("slot \"" + skeleton_->slots[slot].name + "\" has nothing named \"" + name + "\"");
        return -1;
    }

    void addAttachment(const Value& value) {
        using Kind = SkeletonAttachment::Kind;
        // Ties the word in the file to the kind and to the method that reads the rest of it.
        static const std::map<std::string, std::pair<Kind, void (Builder::*)(const Value&, SkeletonAttachment&)>> kinds = {
            {"", {Kind::Region, &Builder::readRegion}},
            {"mesh", {Kind::Mesh, &Builder::readMesh}},
            {"linked", {Kind::LinkedMesh, &Builder::readLinkedMesh}},
            {"point", {Kind::Point, &Builder::readPoint}},
        };
        const auto kind = kinds.find(value["kind"].asText());
        if (kind == kinds.end()) return fail("there is no such kind of attachment" + where(value));
        const int slot = named(slots_, value["slot"].asText(), "slot");
        // The readers index the slots with this place, so a slot that wasn't found must stop here.
        if (failed()) return;

        const auto& [kindOf, read] = kind->second;
        // The list is a deque: adding at its end leaves earlier attachments where they are, so
        // skins can keep pointers to them.
        SkeletonAttachment& attachment = skeleton_->attachments.emplace_back();
        attachment.kind = kindOf;
        attachment.name = value["name"].asText();
        attachment.slot = slot;
        if (kindOf != Kind::Point) findPicture(value, attachment);
        // readRegion() uses the picture without asking whether there is one.
        if (failed()) return;
        (this->*read)(value, attachment);
        skeleton_->skins.back().attachments.push_back(&attachment);
        // If two skins have the same name for a slot, the first stays, which is also what
        // findAttachment() of the data returns.
        attachments_.emplace(std::pair(slot, attachment.name), static_cast<int>(skeleton_->attachments.size()) - 1);
    }

    void findPicture(const Value& value, SkeletonAttachment& attachment) {
        // Without a "picture" of its own, an attachment shows the one that bears its name.
        const std::string picture = value["picture"].isNull() ? attachment.name : value["picture"].asText();
        // Without an atlas no picture is found, so such a skeleton can have no attachments but
        // points.
        attachment.region = skeleton_->atlas ? skeleton_->atlas->find(picture) : nullptr;
        if (!attachment.region) fail("the atlas has no picture \"" + picture + "\"");
    }

    // Of the cut-out pictures: a rectangle of four corners, all pulled by the slot's bone.
    void readRegion(const Value& value, SkeletonAttachment& attachment) {
        const SkeletonAtlas::Region& region = *attachment.region;
        const auto at = numbers(value["at"], 2, {0, 0}), scale = numbers(value["scale"], 2, {1, 1});
        const auto whole = numbers(value["size"], 2, {region.whole.width, region.whole.height});
        // The numbers not given here are 0, so the picture is never sheared.
        const float placement[P::BoneNumbers] = {at[0], at[1], scale[0], scale[1], number(value["turn"])};
        const BoneTransform place = BoneTransform::from(placement);
        // The corners enclose what is left after the border was cut away, as shares of the whole.
        // A whole of 48 by 124 with the offset (5, 2) and a size of 40 by 120 runs from 5/48 to
        // 45/48 and from 2/124 to 122/124.
        const float left = region.offset.x / region.whole.width, right = left + region.size().width / region.whole.width;
        const float top = region.offset.y / region.whole.height, bottom = top + region.size().height / region.whole.height;

        attachment.shape = std::make_shared<AttachmentShape>();
        attachment.pictureCorners = {{left, bottom}, {right, bottom}, {left, top}, {right, top}};
        for (const Vec2 corner : attachment.pictureCorners) {
            // Pictures count down from the top left, bones count up from the middle. In the same
            // example the left bottom corner becomes (5 - 24, 62 - 122) = (-19, -60).
            const Vec2 fromCenter((corner.x - 0.5f) * whole[0], (0.5f - corner.y) * whole[1]);
            // Scaling after the placement takes in both the position and the size. One pull for
            // each corner lets pullCounts stay empty.
            attachment.shape->pulls.push_back({skeleton_->slots[attachment.slot].bone, 1, place.apply(fromCenter) * scale_});
        }
        // The two triangles share the diagonal from the right bottom (1) to the left top (2).
        attachment.vertices.indices = {0, 1, 2, 2, 1, 3};
    }

    void readMesh(const Value& value, SkeletonAttachment& attachment) {
        const auto corners = numbers(value["corners"]), inPicture = numbers(value["picture-corners"]), triangles = numbers(value["triangles"]);
        const size_t count = corners.size() / 2;
        // An odd number of coordinates is refused as well: 7 gives a count of 3, and 3 * 2 is not
        // 7.
        if (count == 0 || count > mostCorners || corners.size() != count * 2 || inPicture.size() != count * 2 || triangles.size() % 3 != 0)
            return fail("the corners don't fit together" + where(value));
        for (const float corner : triangles) {
            // Checked before the cast, so that each stored place names a corner that exists.
            if (corner < 0 || corner >= static_cast<float>(count)) return fail("a triangle has an unknown corner" + where(value));
            attachment.vertices.indices.push_back(static_cast<uint16_t>(corner));
        }
        for (size_t i = 0; i < count; ++i) attachment.pictureCorners.emplace_back(inPicture[i * 2], inPicture[i * 2 + 1]);

        attachment.shape = std::make_shared<AttachmentShape>();
        const int own = skeleton_->slots[attachment.slot].bone;
        const auto& pulls = value["pulls"].asList();
        if (!pulls.empty() && pulls.size() != count) return fail("not every corner has its pulls" + where(value));
        for (size_t i = 0; i < count; ++i) {
            const Vec2 corner = Vec2(corners[i * 2], corners[i * 2 + 1]) * scale_;
            // Without pulls the corners are already in the space of the slot's bone. Otherwise
            // they go to skeleton space first, from where addPulls() takes them to each bone.
            if (pulls.empty()) attachment.shape->pulls.push_back({own, 1, corner});
            else addPulls(pulls[i].asList(), world_[own].apply(corner), *attachment.shape);
        }
    }

    // Bones and how strongly each pulls, in turns.
    void addPulls(const Value::List& bonesAndWeights, Vec2 corner, AttachmentShape& shape) {
        const size_t count = bonesAndWeights.size() / 2;
        float sum = 0;
        // Negative weights count as none.
        for (size_t i = 0; i < count; ++i) sum += std::max(0.0f, number(bonesAndWeights[i * 2 + 1]));
        // The sum is 0 for an empty list too, so this also guards the division below.
        if (count > mostPullsOfACorner || sum <= 0) return fail("a corner is pulled by no bones, or by too many");
        for (size_t i = 0; i < count; ++i) {
            const int bone = named(bones_, bonesAndWeights[i * 2].asText(), "bone");
            // Makes the weights of a corner add up to 1: 1 and 3 become 0.25 and 0.75.
            const float weight = std::max(0.0f, number(bonesAndWeights[i * 2 + 1])) / sum;
            // The corner as this bone sees it in the setup pose. Bones that can be inverted all
            // lead back to the same point there, so the weighted sum gives the corner itself until
            // one of them moves.
            shape.pulls.push_back({bone, weight, world_[bone].inverse().apply(corner)});
        }
        shape.pullCounts.push_back(static_cast<uint8_t>(count));
    }

    void readLinkedMesh(const Value& value, SkeletonAttachment& attachment) {
        const int source = attachmentOf(attachment.slot, value["mesh"].asText());
        // The source must stand earlier in the file, belong to the same slot and be a mesh of its
        // own, not another link.
        if (source < 0 || skeleton_->attachments[source].kind != SkeletonAttachment::Kind::Mesh) return fail("there is no mesh to link to" + where(value));
        const SkeletonAttachment& mesh = skeleton_->attachments[source];
        // Shared, not copied: a place for bends that an animation sets later reaches the linked
        // mesh too. The picture corners are shares of a whole picture and so fit the linked mesh's
        // own one.
        attachment.shape = mesh.shape;
        attachment.pictureCorners = mesh.pictureCorners;
        attachment.vertices.indices = mesh.vertices.indices;
    }

    void readPoint(const Value& value, SkeletonAttachment& attachment) {
        const auto at = numbers(value["at"], 2, {0, 0});
        // The turn is an angle and stays unscaled.
        attachment.position = Vec2(at[0], at[1]) * scale_;
        attachment.rotation = number(value["turn"]);
    }

    void placeSetupCorners() {
        for (SkeletonAttachment& attachment : skeleton_->attachments) {
            // Points have no picture and therefore no corners.
            if (!attachment.region) continue;
            attachment.vertices.texture = skeleton_->atlas->pages()[attachment.region->page].texture;
            for (const Vec2 corner : attachment.pictureCorners)
                attachment.vertices.vertices.push_back({{}, {}, skeleton_->atlas->texCoord(*attachment.region, corner)});
            // Fills in the positions that were left empty above; there must be a vertex for each
            // corner by now.
            attachment.place(world_, setup(), attachment.vertices.vertices);
        }
    }

    // --- Animations
    void addAnimation(const Value& value) {
        animation_ = &skeleton_->animations.emplace_back();
        animation_->name = value["name"].asText();
        // The least duration; later keys and events make it longer.
        animation_->duration = std::max(0.0f, number(value["duration"]));
        lines_.clear();
        each(value["timelines"], &Builder::addTimeline);
        // Timelines with equal times and easings were gathered under one key, so their times are
        // stored and searched once. addKeys() has to come before the timelines of its group.
        for (const auto& [keys, lines] : lines_) {
            animation_->addKeys(keys.first, keys.second);
            for (const Line& line : lines) animation_->addTimeline(line.firstNumber, line.width, line.values);
        }
        each(value["events"], &Builder::addEvent);
        // A stable sort keeps events of the same moment in the order of the file.
        std::stable_sort(animation_->events.begin(), animation_->events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
        // Names the animation in the message, since faults in a timeline don't say where they are.
        if (failed()) error_ += where(value);
    }

    void addEvent(const Value& value) {
        const float time = std::max(0.0f, number(value["time"]));
        animation_->events.push_back({value["name"].asText(), time});
        animation_->duration = std::max(animation_->duration, time);
    }

    void addTimeline(const Value& value) {
        const std::string kind = value["kind"].asText();
        const auto times = numbers(value["times"]);
        // Equal neighbours are refused as well, as in 0, 1, 1: pose() divides by the time between
        // two keys.
        if (times.empty() || times.front() < 0 || std::adjacent_find(times.begin(), times.end(), std::greater_equal<>()) != times.end())
            return fail("the times of a timeline don't rise");
        animation_->duration = std::max(animation_->duration, times.back());

        if (kind == "attachment") return addAttachmentKeys(value, times);
        if (kind == "order") return addOrderKeys(value, times);
        if (kind == "bend") return addBendKeys(value, times);
        if (kind == "color") {
            const int slot = named(slots_, value["slot"].asText(), "slot");
            // Colours replace those of the setup pose and are neither added nor multiplied.
            return addKeys(value, times, {kind, static_cast<int>(skeleton_->colorNumber(slot)), 4, Meaning::Itself, false});
        }
        for (const TimelineKind& known : boneTimelines) {
            if (known.name != kind) continue;
            TimelineKind own = known;
            // Leads from the number within a bone to that within the pose: "scale" of bone 2
            // starts at 2 + 2 * 8 = 18.
            own.firstNumber += named(bones_, value["bone"].asText(), "bone") * P::BoneNumbers;
            return addKeys(value, times, own);
        }
        fail("there is no timeline \"" + kind + "\"");
    }

    void addKeys(const Value& value, const std::vector<float>& times, const TimelineKind& kind) {
        auto values = numbers(value["values"], times.size() * kind.width, {});
        if (failed()) return;
        for (size_t i = 0; i < values.size(); ++i) {
            const float atSetup = setup().numbers[kind.firstNumber + i % kind.width];
            // Scaled before the setup value is added, because that one has its scale already: a
            // move of 5 at scale 2 from a setup of 20 gives 30.
            if (kind.isLength) values[i] *= scale_;
            if (kind.meaning == Meaning::AddedToSetup) values[i] += atSetup;
            // A "scale" of 1.5 on a bone with 2 in the setup pose is stored as 3.
            if (kind.meaning == Meaning::TimesSetup) values[i] *= atSetup;
        }
        lines_[{times, easingsOf(value, times.size())}].push_back({static_cast<size_t>(kind.firstNumber), static_cast<size_t>(kind.width), values});
    }

    // How far each corner moves, in the space of the slot's bone.
    void addBendKeys(const Value& value, const std::vector<float>& times) {
        const int slot = named(slots_, value["slot"].asText(), "slot");
        // attachmentOf() may look up the slot's name for its message, so it must not be called
        // with a slot that wasn't found.
        const int index = failed() ? -1 : attachmentOf(slot, value["attachment"].asText());
        // A linked mesh is refused here; it bends through the shape that it shares with its
        // source.
        if (index < 0 || skeleton_->attachments[index].kind != SkeletonAttachment::Kind::Mesh) return fail("only meshes bend");
        const SkeletonAttachment& mesh = skeleton_->attachments[index];
        AttachmentShape& shape = *mesh.shape;
        // The file has a move for each corner, the pose one for each pull. A mesh of 4 corners
        // with 2 pulls each reads 8 numbers a key and stores 16.
        const size_t corners = mesh.pictureCorners.size(), width = shape.pulls.size() * 2;
        const auto moves = numbers(value["values"], times.size() * corners * 2, {});
        if (failed()) return;
        // The first timeline that bends the mesh reserves room at the end of the pose, and later
        // ones use it again. The new numbers are 0, so the setup pose stays unbent.
        if (shape.bend < 0) {
            shape.bend = static_cast<int>(setup().numbers.size());
            setup().numbers.resize(setup().numbers.size() + width);
        }

        std::vector<float> values;
        const BoneTransform& own = world_[skeleton_->slots[slot].bone];
        for (size_t key = 0, move = 0; key < times.size(); ++key) {
            const AttachmentShape::Pull* pull = shape.pulls.data();
            for (size_t corner = 0; corner < corners; ++corner, move += 2) {
                // A move is a direction, not a point, so the axes of the bones turn it but their
                // positions must not be added.
                const Vec2 inSkeleton = own.turn(Vec2(moves[move], moves[move + 1]) * scale_);
                for (int left = shape.pullCounts.empty() ? 1 : shape.pullCounts[corner]; left > 0; --left, ++pull) {
                    // Each bone gets the move in its own axes, as place() adds it to the corner
                    // before the bone's transform.
                    const Vec2 inBone = world_[pull->bone].inverse().turn(inSkeleton);
                    values.insert(values.end(), {inBone.x, inBone.y});
                }
            }
        }
        lines_[{times, easingsOf(value, times.size())}].push_back({static_cast<size_t>(shape.bend), width, values});
    }

    std::vector<uint16_t> easingsOf(const Value& value, size_t keys) {
        std::vector<uint16_t> result;
        for (const Value& easing : value["easings"].asList()) {
            if (failed()) break;
            result.push_back(easing.isList() ? curve(easing) : easing.asText() == "step" ? 1 : 0);
        }
        // Missing easings become 0, which is linear, and surplus ones are cut off, so the list
        // matches the times.
        result.resize(keys);
        return result;
    }

    uint16_t curve(const Value& value) {
        const auto handles = numbers(value, 4, {0, 0, 1, 1});
        // Equal handles share one place in the list. The place is taken before the curve is added,
        // so it is the one that the curve gets below.
        const auto [known, isNew] = curves_.emplace(handles, static_cast<uint16_t>(skeleton_->easings.size()));
        if (!isNew) return known->second;
        if (skeleton_->easings.size() > UINT16_MAX) fail("there are too many curves");
        skeleton_->easings.push_back(Easing::curve({handles[0], handles[1]}, {handles[2], handles[3]}));
        return known->second;
    }

    void addAttachmentKeys(const Value& value, const std::vector<float>& times) {
        const int slot = named(slots_, value["slot"].asText(), "slot");
        std::vector<int> choices;
        for (const Value& name : value["values"].asList())
            if (!failed()) choices.push_back(attachmentOf(slot, name.asText()));
        // Also ends here after a name that wasn't found; the first message stays.
        if (choices.size() != times.size()) return fail("attachments and their times don't match");
        // Choice 0 belongs to the draw order, so slot 0 is choice 1.
        animation_->addChoices(1 + static_cast<size_t>(slot), times, choices);
    }

    // All slots at each time, from the back to the front.
    void addOrderKeys(const Value& value, const std::vector<float>& times) {
        std::vector<int> choices;
        for (const Value& names : value["values"].asList()) {
            std::vector<uint16_t> order;
            for (const Value& name : names.asList()) order.push_back(static_cast<uint16_t>(named(slots_, name.asText(), "slot")));
            auto sorted = order;
            std::sort(sorted.begin(), sorted.end());
            // Sorted, an order must equal the setup order. With three slots 2, 0, 1 passes, while
            // 2, 0, 2 and a list of two do not.
            if (failed() || sorted != skeleton_->drawOrders.front()) return fail("an order doesn't name every slot once");
            // The choice is the place that the order gets in the next step.
            choices.push_back(static_cast<int>(skeleton_->drawOrders.size()));
            skeleton_->drawOrders.push_back(std::move(order));
        }
        if (choices.size() != times.size()) return fail("orders and their times don't match");
        animation_->addChoices(0, times, choices);
    }

    // A timeline with finished values, kept until the whole animation is read and its groups are
    // known.
    struct Line {
        size_t firstNumber, width;
        std::vector<float> values;
    };

    RefPtr<SkeletonData> skeleton_;
    float scale_;
    std::string error_;
    NameIndex bones_, slots_;
    // From a slot and a name to the place in the skeleton's attachments.
    std::map<std::pair<int, std::string>, int> attachments_;
    std::map<std::vector<float>, uint16_t> curves_;
    std::vector<BoneTransform> world_; // of the setup pose
    // Set by addAnimation() for the methods that read timelines and events; it points at the last
    // animation in the list.
    SkeletonAnimation* animation_ = nullptr;
    std::map<std::pair<std::vector<float>, std::vector<uint16_t>>, std::vector<Line>> lines_; // of the animation, by their keys
};

SkeletonFile build(const std::optional<Value>& tree, RefPtr<SkeletonAtlas> atlas, float scale, const char* otherwise) {
    // A text that can't be parsed and one whose outermost value is no map get the same message
    // from the caller.
    if (!tree || !tree->isMap()) return {nullptr, otherwise};
    return Builder(std::move(atlas), scale).build(*tree);
}

} // namespace

SkeletonFile readSkeletonJson(std::string_view text, RefPtr<SkeletonAtlas> atlas, float scale) {
    return build(valueFromJson(text), std::move(atlas), scale, "it is no sound JSON");
}

SkeletonFile readSkeletonBinary(std::string_view bytes, RefPtr<SkeletonAtlas> atlas, float scale) {
    // The mark is no part of the packed tree, so it is checked here and cut off before unpacking.
    if (!bytes.starts_with(binaryMark)) return {nullptr, "it is no skeleton"};
    return build(valueFromPacked(bytes.substr(binaryMark.size())), std::move(atlas), scale, "its end is missing or it is damaged");
}

} // namespace engine
