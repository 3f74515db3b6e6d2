#pragma once

#include "engine/actions/Action.h"
#include "engine/core/Color.h"
#include "engine/core/Geometry.h"
#include "engine/core/ListenerList.h"
#include "engine/core/RefCounted.h"
#include "engine/scene/NodeExt.h"
#include "engine/scene/Scheduler.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class ProgramState;
class Renderer;

// Hears of changes to a node, each after the new value is stored.
class NodeListener {
public:
    virtual ~NodeListener() = default;
    virtual void onNodeContentSizeChanged(Node* node, const Size& size) {}
    virtual void onNodePositionChanged(Node* node, const Vec2& position) {}
    virtual void onNodeAnchorPointChanged(Node* node, const Vec2& anchor) {}
    virtual void onNodeNameChanged(Node* node, const std::string& name) {}
    virtual void onNodeTypeIDChanged(Node* node, int id) {}
    virtual void onNodeCustomIDChanged(Node* node, const std::string& id) {}
};

// A part added to a node under a name; it goes with the node.
class Component : public RefCounted {
public:
    const std::string& getName() const { return name_; }
    void setName(std::string_view name) { name_ = name; }
    Node* getOwner() const { return owner_; }

private:
    friend class Node;
    std::string name_;
    Node* owner_ = nullptr;
};

// A place in the picture: everything seen or touched is a node below a scene.
// Nodes are placed in their parent's space, in design points, y up.
class Node : public RefCounted, public NodeExt {
public:
    using Children = std::vector<RefPtr<Node>>;
    static constexpr int noTag = -1;

    Node();
    static RefPtr<Node> create() { return make<Node>(); }
    // May run a second time on a node already in use.
    virtual bool init() { return true; }

    // --- Identity
    virtual void setName(const std::string& name);
    const std::string& getName() const { return name_; }
    void setTag(int tag) { tag_ = tag; }
    int getTag() const { return tag_; }
    virtual std::string getDescription() const;

    // --- Placement
    virtual void setPosition(const Vec2& position);
    virtual void setPosition(float x, float y) { setPosition(Vec2(x, y)); }
    const Vec2& getPosition() const { return position_; }
    void setPositionX(float x) { setPosition(Vec2(x, position_.y)); }
    void setPositionY(float y) { setPosition(Vec2(position_.x, y)); }
    float getPositionX() const { return position_.x; }
    float getPositionY() const { return position_.y; }
    // Keeps the node at a fraction of its parent's size until an ordinary position is set.
    void setRelativePosition(const Vec2& fraction);
    virtual void setAnchorPoint(const Vec2& anchor);
    const Vec2& getAnchorPoint() const { return anchor_; }
    Vec2 getAnchorInPoints() const { return {anchor_.x * size_.width, anchor_.y * size_.height}; }
    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return size_; }

    virtual void setScale(float scale);
    virtual float getScale() const { return scaleX_; }
    virtual void setScaleX(float scale);
    virtual float getScaleX() const { return scaleX_; }
    virtual void setScaleY(float scale);
    virtual float getScaleY() const { return scaleY_; }
    // In degrees, clockwise. The two angles slant the node when they differ.
    virtual void setRotation(float angle);
    float getRotation() const { return rotationX_; }
    void setRotationAngles(float x, float y);
    float getRotationX() const { return rotationX_; }
    float getRotationY() const { return rotationY_; }
    // Tips the node over, away from the player, about its horizontal axis.
    void setTilt(float angle);
    float getTilt() const { return tilt_; }
    void setSkewX(float angle);
    void setSkewY(float angle);
    float getSkewX() const { return skewX_; }
    float getSkewY() const { return skewY_; }
    // The upright box around the node, in its parent's space.
    virtual Rect getBoundingBox() const;

    // --- Order of drawing
    virtual void setLocalZ(int z);
    int getLocalZ() const { return localZ_; }
    // Draws the node, not its children, among all nodes of the same group. A single-precision number on purpose:
    // windows add so much to it that neighbours meet, and then the order of visiting decides.
    void setGlobalZ(float z);
    float getGlobalZ() const { return globalZ_; }

    // --- Look
    virtual void setVisible(bool visible) { visible_ = visible; }
    virtual bool isVisible() const { return visible_; }
    bool isVisibleWithAncestors() const;
    virtual void setOpacity(uint8_t opacity);
    virtual uint8_t getOpacity() const { return opacity_; }
    virtual void setColor(const Color3& color);
    virtual const Color3& getColor() const { return color_; }
    // As drawn: with what the ancestors pass down.
    uint8_t getDisplayedOpacity() const { return displayedOpacity_; }
    const Color3& getDisplayedColor() const { return displayedColor_; }
    virtual void setCascadeOpacity(bool cascade);
    bool isCascadeOpacity() const { return cascadeOpacity_; }
    virtual void setCascadeColor(bool cascade);
    bool isCascadeColor() const { return cascadeColor_; }
    // Whether opacity multiplies the colour, as pictures with premultiplied alpha want it.
    virtual void setOpacityModifiesColor(bool modifies) { opacityModifiesColor_ = modifies; }
    virtual bool isOpacityModifiesColor() const { return opacityModifiesColor_; }

    // --- Family
    // Every way of adding a child ends in onNodeAddChild.
    virtual void addChild(RefPtr<Node> child);
    virtual void addChild(RefPtr<Node> child, int localZ);
    virtual void addChild(RefPtr<Node> child, int localZ, int tag);
    virtual void addChild(RefPtr<Node> child, int localZ, const std::string& name);
    // Without clean-up the child keeps its actions and schedules, for another parent to take it on.
    virtual void removeChild(Node* child, bool cleanup = true);
    virtual void removeAllChildren(bool cleanup = true);
    void removeFromParent(bool cleanup = true);
    virtual Children& getChildren() { return children_; }
    virtual const Children& getChildren() const { return children_; }
    // The first direct child that fits.
    virtual Node* getChildByName(const std::string& name) const;
    virtual Node* getChildByTag(int tag) const;
    virtual Node* getParent() { return parent_; }
    virtual const Node* getParent() const { return parent_; }
    virtual void setParent(Node* parent) { parent_ = parent; }

    // Whether children are seen at a place in the world: nodes that clip say no outside their shape.
    virtual bool showsChildrenAt(const Vec2& world) const { return true; }

    virtual void onNodeAddChild(Node* child, const std::string& name, int tag) {}
    virtual void onNodeRemoveChild(Node* child, const std::string& name) {}

    void addComponent(RefPtr<Component> component);
    bool removeComponent(std::string_view name);

    bool addNodeListener(NodeListener* listener) { return listeners_.add(listener); }
    bool delNodeListener(NodeListener* listener) { return listeners_.remove(listener); }

    // --- Life in a running scene
    virtual void onEnter();
    virtual void onExit();
    bool isRunning() const { return running_; }
    // Whether its actions go on and its listeners hear.
    bool isActive() const { return running_ && !paused_; }
    // Freezes the node's own schedules, actions and listeners, not its children's.
    virtual void pause();
    virtual void resume();
    // Stops all actions and schedules, the children's too.
    virtual void cleanup();

    // --- Time. What is added before the node enters a running scene starts when it does.
    virtual void update(float seconds) {}
    void scheduleUpdate();
    void unscheduleUpdate();
    void schedule(std::string_view name, Scheduler::Callback callback, double interval = 0,
                  unsigned times = Scheduler::forever, double delay = 0);
    void scheduleOnce(std::string_view name, double delay, Scheduler::Callback callback);
    void unschedule(std::string_view name);
    bool isScheduled(std::string_view name) const;

    Action* runAction(RefPtr<Action> action);
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    void stopAllActionsByTag(int tag);
    void stopAllActions();
    Action* getActionByTag(int tag) const;
    size_t getNumberOfRunningActions() const;

    // --- Spaces. "World" is the design area of the screen.
    const Mat4& getNodeToParentTransform() const;
    // Through getParent, which some nodes answer with another node than the one they hang under.
    Mat4 getNodeToWorldTransform() const;
    Mat4 getWorldToNodeTransform() const { return getNodeToWorldTransform().inverse(); }
    Vec2 convertToNodeSpace(const Vec2& world) const { return getWorldToNodeTransform().apply(world); }
    Vec2 convertToWorldSpace(const Vec2& local) const { return getNodeToWorldTransform().apply(local); }
    // Measured from the anchor instead of the corner.
    Vec2 convertToWorldSpaceFromAnchor(const Vec2& local) const { return convertToWorldSpace(local + getAnchorInPoints()); }

    // --- Drawing
    // The shader that the node is drawn with; null for the standard one of its kind.
    virtual void setProgramState(RefPtr<ProgramState> state);
    ProgramState* getProgramState() const { return programState_.get(); }
    void resetShaderProgram() override;
    // Draws the node between its children with negative and with other local z.
    virtual void visit(Renderer& renderer, const Mat4& parentTransform);
    virtual void draw(Renderer& renderer, const Mat4& transform) {}
    void sortChildren();

    // Moves on with every change to who is drawn above whom; whoever keeps an order of nodes compares it.
    static unsigned treeVersion() { return treeVersion_; }

protected:
    ~Node() override;

    // Children that belong to the node's own look: they live with it and always take its colour and opacity,
    // but nobody finds them among its children. They are drawn under others with the same local z.
    void addProtectedChild(RefPtr<Node> child, int localZ = 0, int tag = noTag);
    const Children& getProtectedChildren() const { return protectedChildren_; }

    // Called when the displayed colour or opacity has changed.
    virtual void onDisplayedColorChanged() {}
    // Whether the node's own transform must be built anew, for nodes that add to it.
    void invalidateTransform() { transformDirty_ = shapeDirty_ = true; }

private:
    Node* extendedNode() override { return this; }
    void onNodeExtCustomIDChanged(const std::string& id) override;
    void onNodeExtTypeIDChanged(int id) override;

    void adopt(RefPtr<Node> child, int localZ, int tag, const std::string* name, bool asProtected = false);
    void letGo(Node& child, bool cleanup);
    template <class Call> void eachChild(Call&& call);
    // Calls for the children, and once for the node itself, in the order in which they are drawn.
    template <class Child, class Self> void inDrawingOrder(Child&& child, Self&& self);
    // Numbers the nodes from the bottom up, in the branches that the event dispatcher has marked.
    void numberBranch(unsigned mark, int& places);
    void refreshDisplayed();
    void buildTransform() const;
    void buildShape() const;

    friend class EventDispatcher;
    friend class ActionManager;

    // In the order of use, so that moving and drawing thousands of nodes touches little memory.
    Vec2 position_, anchor_;
    Size size_;
    ListenerList<NodeListener> listeners_;
    mutable bool transformDirty_ = false, shapeDirty_ = false; // the latter when more than its place has changed
    bool followsParentSize_ = false, running_ = false, paused_ = false;
    bool visible_ = true, childrenDirty_ = false, protected_ = false, hasProtectedChildren_ = false;
    bool cascadeOpacity_ = false, cascadeColor_ = false, opacityModifiesColor_ = false;
    uint8_t opacity_ = 255, displayedOpacity_ = 255;
    Color3 color_, displayedColor_;
    int localZ_ = 0;
    float globalZ_ = 0;
    Children children_;
    RefPtr<ProgramState> programState_;
    mutable Mat4 transform_;

    float scaleX_ = 1, scaleY_ = 1, rotationX_ = 0, rotationY_ = 0, skewX_ = 0, skewY_ = 0, tilt_ = 0;
    Node* parent_ = nullptr;
    unsigned arrival_ = 0;
    int tag_ = noTag;
    // Spare the services a search for the many nodes that never use them.
    bool hasSchedules_ = false, hasEventListeners_ = false;
    Action* firstAction_ = nullptr;
    unsigned branchMark_ = 0;
    int place_ = 0;
    Children protectedChildren_;
    Vec2 relativePosition_;
    std::string name_;
    std::vector<RefPtr<Component>> components_;

    static inline unsigned treeVersion_ = 0;
};

// What lies on the screen as a whole.
class Scene : public Node {
public:
    static RefPtr<Scene> create() { return make<Scene>(); }
    // Takes the size of the design area.
    bool init() override;
};

} // namespace engine
