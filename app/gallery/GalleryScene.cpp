/*
 * Builds the garden from view files and brings it to life through the custom ids of its nodes.
 * connect walks the tree and takes the first word of each id as what to do and the rest as what it
 * is about. Pressed widgets and catchers hand their ids to run, which finds the word in a table
 * and calls its method. show hangs a second view, the exhibit, in the node named "frame"; find
 * searches the exhibit before the gallery, so a name means the one in the open exhibit if it has
 * one.
 */
#include "app/gallery/GalleryScene.h"

#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "corvel/nodes/BSpineAnimation.h"
#include "corvel/particles/BMagicParticle.h"
#include "corvel/scenes/BSceneManager.h"
#include "corvel/text/BStringManager.h"
#include "corvel/view/BGDManager.h"
#include "corvel/view/BGDView.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/actions/Instants.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"

#include <sstream>

using engine::Node;
using engine::Vec2;

namespace {

BGameManager& game() { return *BGameManager::getInstance(); }

// The first word, and the rest.
std::pair<std::string, std::string> split(const std::string& text) {
    // "play idle cat" gives "play" and "idle cat"; play() splits the rest once more into "idle"
    // and "cat". Without a space the second part is empty.
    const size_t space = text.find(' ');
    return space == std::string::npos ? std::pair(text, std::string()) : std::pair(text.substr(0, space), text.substr(space + 1));
}

// Direct children are tried before anything deeper, so the nearer of two equal names can win. The
// starting node itself isn't compared.
Node* findBelow(const Node& node, const std::string& name) {
    if (Node* child = node.getChildByName(name)) return child;
    for (const auto& child : node.getChildren())
        if (Node* found = findBelow(*child, name)) return found;
    return nullptr;
}

} // namespace

void GalleryScene::onSceneInit(const BValue& params) {
    BGDManager& views = *game().getBGDManager();
    sBGDNodeInfo* weather = views.getNodeInfo(std::vector<std::string>{"gallery", "world"}, "weather", "");
    // The skin goes into the view's description, so this must come before the view is created from
    // it. Without a map of parameters the description stays as it is.
    if (weather && weather->creation.isStringMap() && params.isStringMap()) weather->creation.getValueMap()["skin_id"] = params.at("weather");
    const auto gallery = BGDView::create("gallery", "");
    if (!gallery) return;
    addChild(gallery);
    // Must be set before connect, because letRide calls find, which searches below this node.
    gallery_ = gallery.get();
    connect(*gallery_);
    sounds_.playAmbient("NIGHT");
    sounds_.runMusicCollage("GARDEN");
}

void GalleryScene::connect(Node& node) {
    const auto [word, about] = split(node.getCustomID());
    // The position at this moment is kept as the layer's resting place, from which onMouseMove
    // reckons.
    if (word == "depth") layers_.push_back({&node, node.getPosition(), BValue(about).getFloat()});
    if (word == "named") nameNode(node);
    if (word == "drag") letDrag(node);
    if (word == "ride") letRide(node, about);
    connectWidget(node, word, about);
    game().getBGDManager()->playActionTrack(&node, "idle");
    // The loop runs over a copy of the list, because letRide can take a child out of this very
    // parent on the way.
    for (const auto& child : engine::Node::Children(node.getChildren())) connect(*child);
}

void GalleryScene::connectWidget(Node& node, const std::string& word, const std::string& about) {
    // The special kinds are tried before the general Widget, so a check box or a slider gets its
    // own callback and no click command.
    if (auto* catcher = dynamic_cast<BCatcherNode*>(&node)) {
        catcher->setCatcherNodeListener(this);
    } else if (auto* box = dynamic_cast<engine::CheckBox*>(&node)) {
        // The name is kept, not the node: it is looked up at each change, so a node that has gone
        // by then is simply not found.
        box->setSelectionCallback([this, about](engine::CheckBox&, bool selected) {
            if (Node* shown = find(about)) shown->setVisible(selected);
        });
    } else if (auto* slider = dynamic_cast<engine::Slider*>(&node)) {
        slider->setEventCallback([this, about](engine::Slider& moved, engine::SliderEvent) {
            if (auto* bar = dynamic_cast<engine::LoadingBar*>(find(about))) bar->setPercent(static_cast<float>(moved.getPercent()));
        });
    } else if (auto* widget = dynamic_cast<engine::Widget*>(&node); widget && !word.empty()) {
        // The id is read at the press, so a later change of it changes the command too.
        widget->setClickCallback([this](engine::Widget& pressed) { run(pressed.getCustomID()); });
    }
}

void GalleryScene::nameNode(Node& node) {
    const auto name = engine::Label::create(node.getName(), engine::TrueTypeFont{"fonts/NotoSans-Regular.ttf", 17});
    name->setPosition(node.getContentSize().width / 2, -12);
    name->setAnchorPoint({0.5f, 0.5f});
    name->setOpacity(190);
    node.addChild(name);
}

void GalleryScene::letDrag(Node& node) {
    const auto touches = engine::TouchListener::create();
    touches->setSwallowing(true);
    // The bounding box is in the parent's coordinates, so the touch is converted to those and not
    // to the node's own.
    touches->onBegan = [&node](engine::Touch& touch, engine::Event&) { return node.getBoundingBox().contains(node.getParent()->convertToNodeSpace(touch.location)); };
    touches->onMoved = [&node](engine::Touch& touch, engine::Event&) { node.setPosition(node.getPosition() + touch.delta()); };
    engine::Stage::get().events().add(touches, node);
}

void GalleryScene::letRide(Node& node, const std::string& place) {
    // Expects four words: the figure, then bone, slot and point. Any that are missing stay empty.
    std::istringstream words(place);
    std::string figure, bone, slot, point;
    words >> figure >> bone >> slot >> point;
    auto* carrier = dynamic_cast<BSpineAnimation*>(find(figure));
    BSpineAnimationMarker* marker = carrier ? carrier->createSpineMarker(bone, slot, point, node.getName()) : nullptr;
    if (!marker) return;
    // Keeps the node alive between leaving its parent and joining the marker.
    const engine::RefPtr<Node> rider(&node);
    node.setCustomID(""); // once is enough
    node.removeFromParent(false);
    node.setPosition(0, 0);
    marker->addChild(rider);
}

Node* GalleryScene::find(const std::string& name) const {
    Node* found = exhibit_ ? findBelow(*exhibit_, name) : nullptr;
    return found ? found : findBelow(*gallery_, name);
}

// Turns the pointer's place into a lean from -1 at the left edge to 1 at the right. At 1440 of
// 1920 the lean is 0.5, and a layer of depth 40 stands 20 units left of its resting place.
// Counting from that place keeps the shifts from adding up.
void GalleryScene::onMouseMove(engine::MouseEvent& event) {
    const float width = getContentSize().width;
    if (width <= 0) return;
    const float lean = event.location.x / width * 2 - 1;
    for (const Layer& layer : layers_) layer.node->setPosition(layer.place - Vec2(layer.depth * lean, 0));
}

// --- What can be pressed

void GalleryScene::run(const std::string& command) {
    static const std::map<std::string, void (GalleryScene::*)(const std::string&)> words{
        {"show", &GalleryScene::show},   {"close", &GalleryScene::close},             {"play", &GalleryScene::play},
        {"burst", &GalleryScene::burst}, {"language", &GalleryScene::changeLanguage}, {"weather", &GalleryScene::changeWeather},
        {"paint", &GalleryScene::paint}, {"undress", &GalleryScene::undress},           {"move", &GalleryScene::move},
    };
    const auto [word, about] = split(command);
    const auto found = words.find(word);
    // An unknown word ends here, before any sound.
    if (found == words.end()) return;
    sounds_.playSpecSound(SSG_GUI, word == "burst" ? "CHIME" : "TAP");
    (this->*found->second)(about);
    // Asked after the command has run, since show and close change exhibit_: an open exhibit has
    // the attic's music, otherwise the garden's plays.
    sounds_.runMusicCollage(exhibit_ ? "ATTIC" : "GARDEN");
}

void GalleryScene::show(const std::string& view) {
    // The old exhibit goes first, so the search for "frame" below looks in the gallery alone. If
    // the new view can't be created, the frame stays hidden and nothing is open.
    close("");
    const auto exhibit = BGDView::create(view, "");
    Node* frame = find("frame");
    if (!exhibit || !frame) return;
    // Set before connect, so that riders in the new view find their carriers in it.
    exhibit_ = exhibit.get();
    frame->setVisible(true);
    frame->addChild(exhibit, 1);
    connect(*exhibit);
}

void GalleryScene::close(const std::string&) {
    // The pointer is cleared before the node leaves its parent, so find can't reach a node that
    // may be gone.
    if (exhibit_) std::exchange(exhibit_, nullptr)->removeFromParent();
    if (Node* frame = find("frame")) frame->setVisible(false);
}

void GalleryScene::play(const std::string& trackAndNode) {
    const auto [track, name] = split(trackAndNode);
    Node* node = find(name);
    if (!node) return;
    // From the start, and no second one beside it.
    game().getBGDManager()->stopActionTrack(node, track);
    game().getBGDManager()->playActionTrack(node, track);
}

void GalleryScene::paint(const std::string& slotAndFigure) {
    const auto [slot, figure] = split(slotAndFigure);
    auto* painted = dynamic_cast<BSpineAnimation*>(find(figure));
    if (!painted) return;
    // No modifier counts as unpainted. The first press tints the slot, the next finds useColor set
    // and clears it.
    const sBSpineSlotModifier* modifier = painted->getSlotModifier(slot, false);
    if (modifier && modifier->useColor) painted->clearSlotColor(slot);
    else painted->setColorInSlot(slot, {1, 0.45f, 0.5f, 1});
}

void GalleryScene::undress(const std::string& slotAndFigure) {
    const auto [slot, figure] = split(slotAndFigure);
    auto* undressed = dynamic_cast<BSpineAnimation*>(find(figure));
    if (!undressed) return;
    // A reference to the modifier's own flag, so each press flips what is stored there.
    bool& visible = undressed->getSlotModifier(slot, true)->visible;
    visible = !visible;
}

void GalleryScene::move(const std::string& animationAndFigure) {
    const auto [animation, figure] = split(animationAndFigure);
    auto* moving = dynamic_cast<BSpineAnimation*>(find(figure));
    // An animation that is already running goes on undisturbed instead of starting over.
    if (!moving || moving->getCurTrackName() == animation) return;
    // The blend of 0.4 seconds is set for this pair of animations before the switch that is to use
    // it.
    moving->setMix(moving->getCurTrackName(), animation, 0.4f);
    moving->setAnimation(0, animation, true);
}

void GalleryScene::burst(const std::string& effect) {
    const auto shown = BMagicParticle::create(game().getResourceManager()->getResPath(effect), "");
    if (!shown) return;
    const engine::Size& size = getContentSize();
    shown->setPosition(size.width * 0.42f, size.height * 0.45f);
    shown->play();
    // The effect removes itself after five seconds, so bursts don't pile up.
    shown->runAction(engine::sequence(engine::delay(5), engine::removeSelf()));
    addToTopNode(shown, 0);
}

void GalleryScene::changeLanguage(const std::string&) {
    BStringManager& strings = *game().getStringManager();
    const auto& languages = strings.getSupportedLanguages();
    // Finds the first language after the current one in the map's order, and goes round to the
    // beginning after the last. GalleryDelegate adds four, so there is one to go back to.
    auto next = languages.upper_bound(strings.getLanguageType());
    if (next == languages.end()) next = languages.begin();
    strings.setupLanguage(next->first, true);
}

void GalleryScene::changeWeather(const std::string&) {
    // Opens the same scene again with the other weather, which onSceneInit then reads from the
    // map. Anything but "snow" turns to snow.
    const bool snows = getSceneParams().at("weather").getString() == "snow";
    game().getSceneManager()->openScene("gallery", BValue::Map{{"weather", snows ? "clear" : "snow"}}, STT_FADE);
}
