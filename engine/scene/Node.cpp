/*
 * Implements the tree of nodes that is placed, coloured, run and drawn from parent to child.
 * Setters of placement only mark the matrix as stale, and it is rebuilt when next asked for;
 * colour and opacity are pushed down the tree at once. visit() combines the matrices on the way
 * down and draws each node between its children of negative and of other local z. Hooks and
 * listeners may change the tree or drop nodes in the middle of a call, so methods that run them
 * hold references and check parent_, running_ and arrival_ again afterwards.
 */
#include "engine/scene/Node.h"

#include "engine/actions/ActionManager.h"
#include "engine/core/Log.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Program.h"
#include "engine/scene/Stage.h"

#include <algorithm>

namespace engine {

namespace {
constexpr std::string_view updateName = "";

// A child taken back while it leaves stands there twice, and stays once.
void eraseLeft(Node::Children& list, const Node* child, bool takenBack) {
    const auto place = std::find(list.begin(), list.end(), child);
    // A single entry of a child taken back is the one to keep; with two, the first is the old one
    // and goes.
    if (place == list.end() || (takenBack && std::find(place + 1, list.end(), child) == list.end())) return;
    list.erase(place);
}
} // namespace

// Calls may add and remove children.
template <class Call> void Node::eachChild(Call&& call) {
    // An index with a fresh size() survives the list growing during a call, which would invalidate
    // iterators.
    for (Children* list : {&protectedChildren_, &children_})
        for (size_t i = 0; i < list->size(); ++i) call(*(*list)[i]);
}

// Merges the two sorted lists and calls self once, before the first child whose local z isn't
// negative, or last if there is none. Protected children at -1 and 0 with ordinary ones at -1 and
// 2 give: protected -1, ordinary -1, self, protected 0, ordinary 2.
template <class Child, class Self> void Node::inDrawingOrder(Child&& child, Self&& self) {
    sortChildren();
    bool selfCalled = false;
    for (size_t i = 0, p = 0;;) {
        Node* next = i < children_.size() ? children_[i].get() : nullptr;
        // On equal z the protected child comes first.
        const bool isProtected = p < protectedChildren_.size() && (!next || protectedChildren_[p]->localZ_ <= next->localZ_);
        if (isProtected) next = protectedChildren_[p].get();
        if (!selfCalled && (!next || next->localZ_ >= 0)) {
            self();
            selfCalled = true;
            continue;
        }
        if (!next) return;
        ++(isProtected ? p : i);
        child(*next);
    }
}

Node::Node() = default;

Node::~Node() {
    // Modules look at the node while they go.
    dropNodeModules();
    // Runs while children and components are still in place, and takes the schedules away whose
    // callbacks hold a bare pointer to this node.
    cleanup();
    if (hasEventListeners_ && Stage::exists()) Stage::get().events().removeAll(*this);
    // Children that somebody else still holds live on and mustn't point to a parent that is gone.
    eachChild([](Node& child) { child.parent_ = nullptr; });
    for (const auto& component : components_) component->owner_ = nullptr;
}

// --- Identity

void Node::setName(const std::string& name) {
    name_ = name;
    listeners_.each([&](NodeListener& l) { l.onNodeNameChanged(this, name_); });
}

std::string Node::getDescription() const { return "<Node | name = " + name_ + ", tag = " + std::to_string(tag_) + ">"; }

void Node::onNodeExtCustomIDChanged(const std::string& id) {
    listeners_.each([&](NodeListener& l) { l.onNodeCustomIDChanged(this, id); });
}

void Node::onNodeExtTypeIDChanged(int id) {
    listeners_.each([&](NodeListener& l) { l.onNodeTypeIDChanged(this, id); });
}

// --- Placement

void Node::setPosition(const Vec2& position) {
    // A fixed position ends following the parent, even where the value is the same as before.
    followsParentSize_ = false;
    if (position_ == position) return;
    position_ = position;
    transformDirty_ = true;
    listeners_.each([&](NodeListener& l) { l.onNodePositionChanged(this, position_); });
}

// Keeps the position as a fraction of the parent's size: {0.5, 1} in a parent of 200 x 100 gives
// (100, 100). Without a parent only the fraction is stored, and adopt() applies it later.
void Node::setRelativePosition(const Vec2& fraction) {
    const RefPtr<Node> alive(this);
    relativePosition_ = fraction;
    if (parent_) Node::setPosition({fraction.x * parent_->size_.width, fraction.y * parent_->size_.height});
    // Must come after setPosition(), which clears the flag.
    followsParentSize_ = true;
}

void Node::setAnchorPoint(const Vec2& anchor) {
    if (anchor_ == anchor) return;
    anchor_ = anchor;
    transformDirty_ = true;
    listeners_.each([&](NodeListener& l) { l.onNodeAnchorPointChanged(this, anchor_); });
}

void Node::setContentSize(const Size& size) {
    if (size_ == size) return;
    size_ = size;
    transformDirty_ = true;
    // Children placed by fraction move before the listeners hear of the size, so a listener
    // already sees them in their new places.
    eachChild([](Node& child) {
        if (child.followsParentSize_) child.setRelativePosition(Vec2(child.relativePosition_));
    });
    listeners_.each([&](NodeListener& l) { l.onNodeContentSizeChanged(this, size_); });
}

void Node::setScale(float scale) {
    scaleX_ = scaleY_ = scale;
    invalidateTransform();
}

void Node::setScaleX(float scale) {
    scaleX_ = scale;
    invalidateTransform();
}

void Node::setScaleY(float scale) {
    scaleY_ = scale;
    invalidateTransform();
}

void Node::setRotation(float angle) { setRotationAngles(angle, angle); }

void Node::setRotationAngles(float x, float y) {
    rotationX_ = x;
    rotationY_ = y;
    invalidateTransform();
}

void Node::setTilt(float angle) {
    tilt_ = angle;
    invalidateTransform();
}

void Node::setSkewX(float angle) {
    skewX_ = angle;
    invalidateTransform();
}

void Node::setSkewY(float angle) {
    skewY_ = angle;
    invalidateTransform();
}

Rect Node::getBoundingBox() const { return getNodeToParentTransform().apply(Rect({}, getContentSize())); }

// Sets the translation so that the anchor lands on the position. With position (100, 50), scale 2
// and the anchor at (10, 20) points, m[12] is 100 - 2 * 10 = 80 and m[13] is 50 - 2 * 20 = 10. A
// change of position, anchor or size comes here without rebuilding the shape.
void Node::buildTransform() const {
    transformDirty_ = false;
    if (shapeDirty_) buildShape();
    Mat4& t = transform_;
    const Vec2 anchor = getAnchorInPoints();
    t.m[12] = position_.x - t.m[0] * anchor.x - t.m[4] * anchor.y;
    t.m[13] = position_.y - t.m[1] * anchor.x - t.m[5] * anchor.y;
    // Takes back the depth that a tilt gives the anchor, so the node tilts about its anchor.
    t.m[14] = -t.m[6] * anchor.y;
}

// All but the place, which changes most.
void Node::buildShape() const {
    shapeDirty_ = false;
    float a = scaleX_, b = 0, c = 0, d = scaleY_;
    if (rotationX_ != 0 || rotationY_ != 0) {
        const float x = radians(rotationX_), y = radians(rotationY_);
        // rotationY_ turns the x axis and rotationX_ the y axis; equal angles make a plain
        // rotation. At 90 degrees and scale 1 the x axis becomes (0, -1), which is clockwise with
        // y up.
        a = std::cos(y) * scaleX_;
        b = -std::sin(y) * scaleX_;
        c = std::sin(x) * scaleY_;
        d = std::cos(x) * scaleY_;
    }
    if (skewX_ != 0 || skewY_ != 0) {
        const float x = std::tan(radians(skewX_)), y = std::tan(radians(skewY_));
        // Both axes lean by the other's value from before the skew, so a and b are saved before
        // they change. With skewX_ at 45 and nothing else set, c becomes 1 and the y axis points
        // to (1, 1).
        const float a0 = a, b0 = b;
        a += c * y;
        b += d * y;
        c += a0 * x;
        d += b0 * x;
    }
    transform_ = {};
    transform_.m[0] = a;
    transform_.m[1] = b;
    transform_.m[4] = c;
    transform_.m[5] = d;
    if (tilt_ != 0) transform_ *= Mat4::rotationX(radians(tilt_));
}

const Mat4& Node::getNodeToParentTransform() const {
    if (transformDirty_) buildTransform();
    return transform_;
}

// As drawing multiplies them, to the last digit.
Mat4 Node::getNodeToWorldTransform() const {
    // Climbs to the root on each call and stores nothing, so the cost grows with the node's depth.
    const Mat4 own = getNodeToParentTransform();
    return parent_ ? parent_->getNodeToWorldTransform().placing(own) : own;
}

// --- Order of drawing

void Node::setLocalZ(int z) {
    if (localZ_ == z) return;
    localZ_ = z;
    ++treeVersion_;
    // Sorting waits until the parent next needs the order, so many changes in one frame cost one
    // sort.
    if (parent_) parent_->childrenDirty_ = true;
}

void Node::setGlobalZ(float z) {
    if (globalZ_ == z) return;
    globalZ_ = z;
    for (const auto& part : protectedChildren_) part->setGlobalZ(z); // they are its own look
    ++treeVersion_;
}

void Node::sortChildren() {
    if (!childrenDirty_) return;
    childrenDirty_ = false;
    const auto before = [](const RefPtr<Node>& a, const RefPtr<Node>& b) {
        // Equal z falls back to the order of arrival. No two additions share a number, so the
        // result is fixed although std::sort isn't stable. A node moved to another z and back
        // returns to its old place among its equals.
        return a->localZ_ != b->localZ_ ? a->localZ_ < b->localZ_ : a->arrival_ < b->arrival_;
    };
    std::sort(children_.begin(), children_.end(), before);
    std::sort(protectedChildren_.begin(), protectedChildren_.end(), before);
}

// Numbers the marked nodes in the order they are drawn, leaving out the whole branch below an
// unmarked child. Starting at 0, a node with marked children at z -1 and 1 gives 0 to the first, 1
// to itself and 2 to the second.
void Node::numberBranch(unsigned mark, int& places) {
    inDrawingOrder([&](Node& child) { if (child.branchMark_ == mark) child.numberBranch(mark, places); }, [&] { place_ = places++; });
}

// --- Look

bool Node::isVisibleWithAncestors() const {
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible()) return false;
    return true;
}

void Node::setOpacity(uint8_t opacity) {
    opacity_ = opacity;
    refreshDisplayed();
}

void Node::setColor(const Color3& color) {
    color_ = color;
    refreshDisplayed();
}

void Node::setCascadeOpacity(bool cascade) {
    if (cascadeOpacity_ == cascade) return;
    cascadeOpacity_ = cascade;
    // The children's own values stay the same; only what they take from this node changes.
    eachChild([](Node& child) { child.refreshDisplayed(); });
}

void Node::setCascadeColor(bool cascade) {
    if (cascadeColor_ == cascade) return;
    cascadeColor_ = cascade;
    eachChild([](Node& child) { child.refreshDisplayed(); });
}

void Node::refreshDisplayed() {
    uint8_t opacity = opacity_;
    Color3 color = color_;
    // Protected children follow their parent's opacity and colour even where it doesn't cascade.
    if (parent_ && (parent_->cascadeOpacity_ || protected_)) opacity = Color4::scale(opacity, parent_->displayedOpacity_);
    if (parent_ && (parent_->cascadeColor_ || protected_)) {
        const Color3 above = parent_->displayedColor_;
        color = {Color4::scale(color.r, above.r), Color4::scale(color.g, above.g), Color4::scale(color.b, above.b)};
    }
    // Children depend only on the displayed values and the cascade flags. The setters of those
    // flags refresh the children themselves, so the walk can stop here when nothing has changed.
    if (opacity == displayedOpacity_ && color == displayedColor_) return;
    displayedOpacity_ = opacity;
    displayedColor_ = color;
    onDisplayedColorChanged();
    if (!cascadeOpacity_ && !cascadeColor_ && !hasProtectedChildren_) return;
    eachChild([](Node& child) { child.refreshDisplayed(); });
}

// --- Family

void Node::addChild(RefPtr<Node> child) {
    if (!child) return;
    // Read before the move: the order in which arguments are evaluated is open, and child might
    // already be empty.
    const int z = child->localZ_, tag = child->tag_;
    adopt(std::move(child), z, tag, nullptr);
}

void Node::addChild(RefPtr<Node> child, int localZ) {
    if (!child) return;
    const int tag = child->tag_;
    adopt(std::move(child), localZ, tag, nullptr);
}

void Node::addChild(RefPtr<Node> child, int localZ, int tag) {
    if (child) adopt(std::move(child), localZ, tag, nullptr);
}

void Node::addChild(RefPtr<Node> child, int localZ, const std::string& name) {
    if (!child) return;
    const int tag = child->tag_;
    adopt(std::move(child), localZ, tag, &name);
}

void Node::addProtectedChild(RefPtr<Node> child, int localZ, int tag) {
    if (child) adopt(std::move(child), localZ, tag, nullptr, true);
}

// Takes the child from its old parent, files it here, gives it its place and colours, and lets it
// enter if this node runs. The parent is set before onEnter(), so the child can already look up
// the tree there. Protected children go into a list of their own and aren't reported to
// onNodeAddChild().
void Node::adopt(RefPtr<Node> child, int localZ, int tag, const std::string* name, bool asProtected) {
    Node& added = *child;
    // Whoever is told may close this node as well.
    const RefPtr<Node> self(this), alive(child);
    // True if this node is the child itself or lies anywhere below it; adding it would close a
    // ring, and walks up to the root would never end.
    const auto hangsUnderChild = [&] {
        const Node* above = this;
        while (above && above != &added) above = above->parent_;
        return above != nullptr;
    };
    if (hangsUnderChild()) return logError("[Node::addChild] \"%s\" can't hang under itself", added.name_.c_str());
    // A child belongs to one parent; moving it keeps what it is doing.
    if (added.parent_) added.parent_->letGo(added, false);
    if (name) added.setName(*name);
    if (added.parent_ || hangsUnderChild()) return; // the hook there has taken it elsewhere, or this node into it

    static unsigned arrivals = 0;
    // A new number for each addition also lets letGo() see that a child has left and come back
    // during a hook.
    added.arrival_ = ++arrivals;
    added.localZ_ = localZ;
    added.tag_ = tag;
    added.protected_ = asProtected;
    hasProtectedChildren_ = hasProtectedChildren_ || asProtected;
    Children& list = asProtected ? protectedChildren_ : children_;
    // Only a child that belongs before the last one needs a sort: after a last z of 0, adding 0 or
    // 3 keeps the order and adding -1 doesn't. A list already marked stays marked.
    childrenDirty_ = childrenDirty_ || (!list.empty() && list.back()->localZ_ > localZ);
    list.push_back(std::move(child));
    added.setParent(this);
    ++treeVersion_;

    // Only now is there a parent whose size the fraction can be applied to.
    if (added.followsParentSize_) added.setRelativePosition(Vec2(added.relativePosition_));
    added.refreshDisplayed();
    // Checked again because the calls above can reach overrides and listeners, which may have
    // moved the child or let it enter already.
    if (running_ && added.parent_ == this && !added.running_) added.onEnter();
    if (!asProtected && added.parent_ == this) onNodeAddChild(&added, added.name_, added.tag_);
}

void Node::letGo(Node& child, bool cleanup) {
    // The hook may close this node, or take the child back.
    const RefPtr<Node> self(this), alive(&child);
    // Chosen before the hooks run: if one adds the child again as the other kind, protected_
    // changes, but the old entry is still in this list.
    Children& list = child.protected_ ? protectedChildren_ : children_;
    const unsigned arrival = child.arrival_;
    // Exit and cleanup come while the child still has its parent, so its hooks can reach up the
    // tree.
    if (child.running_) child.onExit();
    if (cleanup) child.cleanup();
    if (child.parent_ != this || child.arrival_ != arrival) return; // it has left by itself meanwhile, perhaps to come back
    child.setParent(nullptr);
    child.refreshDisplayed();
    if (!child.protected_) onNodeRemoveChild(&child, child.name_);
    // The entry goes last, by searching anew, since the hooks may have reordered or changed the
    // list.
    eraseLeft(list, &child, child.parent_ == this);
    ++treeVersion_;
}

void Node::removeChild(Node* child, bool cleanup) {
    if (child && child->parent_ == this) letGo(*child, cleanup);
}

void Node::removeAllChildren(bool cleanup) {
    // Hooks may add and remove children; those added meanwhile stay.
    const RefPtr<Node> self(this);
    // The copy keeps the children alive and the loop steady while hooks change children_.
    // Protected children aren't touched.
    const Children leaving = children_;
    for (const auto& child : leaving) {
        if (child->parent_ != this) continue;
        const unsigned arrival = child->arrival_;
        if (child->running_) child->onExit();
        if (cleanup) child->cleanup();
        if (child->parent_ != this || child->arrival_ != arrival) continue;
        child->setParent(nullptr);
        child->refreshDisplayed();
        onNodeRemoveChild(child.get(), child->name_);
    }
    // One sweep takes out all that have left, instead of a search for each.
    std::erase_if(children_, [this](const auto& child) { return child->parent_ != this; });
    for (const auto& child : leaving)
        if (child->parent_ == this) eraseLeft(children_, child.get(), true);
    ++treeVersion_;
}

void Node::removeFromParent(bool cleanup) {
    // The parent may hold the last reference, so the node may no longer exist when this returns.
    if (parent_) parent_->removeChild(this, cleanup);
}

Node* Node::getChildByName(const std::string& name) const {
    // Looks at direct children only, not at protected ones or deeper levels, and returns the first
    // match.
    for (const auto& child : children_)
        if (child->name_ == name) return child.get();
    return nullptr;
}

Node* Node::getChildByTag(int tag) const {
    for (const auto& child : children_)
        if (child->tag_ == tag) return child.get();
    return nullptr;
}

void Node::addComponent(RefPtr<Component> component) {
    if (!component) return;
    // A node holds one component of a name, so a new one replaces the old.
    removeComponent(component->getName());
    component->owner_ = this;
    components_.push_back(std::move(component));
}

bool Node::removeComponent(std::string_view name) {
    for (auto it = components_.begin(); it != components_.end(); ++it) {
        if ((*it)->getName() != name) continue;
        // Keeps the component alive past the erase, so that its owner can still be cleared.
        const RefPtr<Component> leaving = *it;
        components_.erase(it);
        leaving->owner_ = nullptr;
        return true;
    }
    return false;
}

// --- Life in a running scene

void Node::onEnter() {
    // Set first, so that a child added by a hook during the loop enters through adopt(); the loop
    // works on a copy and passes over those already running.
    running_ = true;
    Children entering = protectedChildren_;
    entering.insert(entering.end(), children_.begin(), children_.end());
    // Any of them may take this node out again, and then the rest stays behind.
    for (const auto& child : entering)
        if (running_ && child->parent_ == this && !child->running_) child->onEnter();
    // Schedules start after the children have entered. If one of them took this node out, running_
    // is false and the scheduler isn't resumed.
    Node::resume();
}

void Node::onExit() {
    // The reverse of entering: this node's schedules stop before its children leave.
    Node::pause();
    running_ = false;
    Children leaving = protectedChildren_;
    leaving.insert(leaving.end(), children_.begin(), children_.end());
    for (const auto& child : leaving)
        if (!running_ && child->parent_ == this && child->running_) child->onExit();
}

void Node::pause() {
    paused_ = true;
    // Stops this node's schedules only; its children go on.
    if (hasSchedules_ && Stage::exists()) Stage::get().scheduler().pause(this);
}

void Node::resume() {
    paused_ = false;
    // What hasn't entered yet, or has left, starts when it enters.
    if (running_ && hasSchedules_ && Stage::exists()) Stage::get().scheduler().resume(this);
}

void Node::cleanup() {
    const RefPtr<Node> alive(this); // whoever hears of an action's end may close the node
    stopAllActions();
    if (hasSchedules_ && Stage::exists()) Stage::get().scheduler().unscheduleAll(this);
    hasSchedules_ = false;
    // Goes through the whole branch, protected children included.
    eachChild([](Node& child) { child.cleanup(); });
}

// --- Time

void Node::scheduleUpdate() {
    // The check keeps a second call from scheduling update() again, so it may be called
    // repeatedly.
    if (!isScheduled(updateName)) schedule(updateName, [this](float seconds) { update(seconds); });
}

void Node::unscheduleUpdate() { unschedule(updateName); }

void Node::schedule(std::string_view name, Scheduler::Callback callback, double interval, unsigned times, double delay) {
    hasSchedules_ = true;
    // It may remove the node, and still go on with it.
    auto call = [this, callback = std::move(callback)](float seconds) {
        const RefPtr<Node> alive(this);
        callback(seconds);
    };
    // Outside a running scene the schedule begins paused, and onEnter() resumes it through
    // resume().
    Stage::get().scheduler().schedule(this, name, std::move(call), {interval, times, delay, !running_ || paused_});
}

void Node::scheduleOnce(std::string_view name, double delay, Scheduler::Callback callback) {
    // The delay is passed as the interval, with a single call.
    schedule(name, std::move(callback), delay, 1);
}

void Node::unschedule(std::string_view name) {
    if (hasSchedules_ && Stage::exists()) Stage::get().scheduler().unschedule(this, name);
}

bool Node::isScheduled(std::string_view name) const {
    return hasSchedules_ && Stage::exists() && Stage::get().scheduler().isScheduled(this, name);
}

Action* Node::runAction(RefPtr<Action> action) {
    if (!action) return nullptr;
    // Taken before the move empties action. The pointer returned carries no reference of its own.
    Action* started = action.get();
    Stage::get().actions().add(std::move(action), *this);
    return started;
}

// Without actions there is nothing to ask, and perhaps no stage any more.

void Node::stopAction(Action* action) {
    if (action && firstAction_) Stage::get().actions().remove(*action);
}

void Node::stopActionByTag(int tag) {
    if (firstAction_) Stage::get().actions().removeByTag(*this, tag, false);
}

void Node::stopAllActionsByTag(int tag) {
    if (firstAction_) Stage::get().actions().removeByTag(*this, tag, true);
}

void Node::stopAllActions() {
    if (firstAction_) Stage::get().actions().removeAll(*this);
}

Action* Node::getActionByTag(int tag) const {
    return firstAction_ ? Stage::get().actions().find(*this, tag) : nullptr;
}

size_t Node::getNumberOfRunningActions() const { return firstAction_ ? Stage::get().actions().count(*this) : 0; }

// --- Drawing

void Node::setProgramState(RefPtr<ProgramState> state) { programState_ = std::move(state); }

void Node::resetShaderProgram() { setProgramState(nullptr); }

void Node::visit(Renderer& renderer, const Mat4& parentTransform) {
    // An invisible node hides its whole branch, whatever its children say of themselves.
    if (!isVisible()) return;
    // A copy, since drawing may rebuild the node's own matrix while the children still use this
    // one.
    const Mat4 transform = parentTransform.placing(getNodeToParentTransform());
    // Merging two lists is needed only with protected children; a node without any children skips
    // sorting, and the rest take the simpler loops below.
    if (hasProtectedChildren_)
        return inDrawingOrder([&](Node& child) { child.visit(renderer, transform); }, [&] { draw(renderer, transform); });
    if (children_.empty()) return draw(renderer, transform);

    sortChildren();
    size_t i = 0;
    for (; i < children_.size() && children_[i]->localZ_ < 0; ++i) children_[i]->visit(renderer, transform);
    draw(renderer, transform);
    // Goes on from where the first loop stopped: with children at -2, -1, 0 and 5, two are drawn
    // before the node and two after it.
    for (; i < children_.size(); ++i) children_[i]->visit(renderer, transform);
}

// --- Scene

bool Scene::init() {
    if (!Node::init()) return false;
    // A scene covers the design size of the stage's screen, so the stage must exist before a scene
    // is made.
    setContentSize(Stage::get().screen().getDesignSize());
    return true;
}

} // namespace engine
