#include "Classes/Cutscenes/Nodes/QVCSBubble.h"

#include "Classes/Data/DataHelper.h"
#include "Classes/Nodes/GameAdapters.h"
#include "Classes/Profile/PlayerProfile.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "corvel/view/adapters/CreationResource.h"
#include "engine/core/Log.h"
#include "engine/render/RenderTexture.h"

#include <algorithm>
#include <ranges>

using engine::Rect;
using engine::RefPtr;
using engine::Size;
using engine::Vec2;

namespace {

enum BubbleLayer { TailBackLayer, BodyLayer, TailFrontLayer, LabelLayer };

float textMargin() {
    const BConfiguration& screen = *BGameManager::getInstance()->getConfiguration();
    const Size &view = screen.getGLViewDesignSize(), &game = screen.getGameDesignSize();
    if (screen.checkResolutionEarsPolicy(REP_SIDES)) return 40 * view.height / game.height;
    if (screen.checkResolutionEarsPolicy(REP_TOP_BOTTOM)) return 40 * view.width / game.width;
    return 40;
}

// By how much a stretch must move to lie inside its limits; one that is too long for them stays.
float shiftInto(float from, float to, float lowest, float highest) {
    if (to - from >= highest - lowest) return 0;
    return to > highest ? highest - to : std::max(0.0f, lowest - from);
}

} // namespace

bool QVCSBubble::init() {
    setContentSize({100, 100});
    setAnchorPoint({0.5f, 0.5f});
    layer_ = Node::create();
    layer_->setCascadeOpacity(true);
    parts_ = Node::create();
    layer_->addChild(parts_);
    return true;
}

QVCSBubble::~QVCSBubble() {
    if (BStringManager* strings = BGameManager::getInstance()->getStringManager()) strings->delBStringManagerListener(this);
}

void QVCSBubble::onNodeSetup() {
    layOut();
    if (!layer_->getParent()) addChild(layer_); // over what else its view has on that layer
    BGameManager::getInstance()->getStringManager()->addBStringManagerListener(this);
}

// --- Parts

template <class Part> void QVCSBubble::replacePart(RefPtr<Part>& part, RefPtr<Part> next, int localZ) {
    if (!next) return;
    if (part) part->removeFromParent();
    part = std::move(next);
    parts_->addChild(part, localZ);
}

void QVCSBubble::setBubbleSprite(RefPtr<engine::Scale9Sprite> sprite) {
    replacePart(body_, std::move(sprite), BodyLayer);
    if (!body_) return;
    const Size third = body_->getUntrimmedSize() / 3;
    body_->setScale9Enabled(true);
    body_->setCapInsets({third.toVec(), third});
    body_->setPosition(designRect().center());
}

void QVCSBubble::setTailFrontSprite(RefPtr<engine::Sprite> sprite) { replacePart(tailFront_, std::move(sprite), TailFrontLayer); }

void QVCSBubble::setTailBackSprite(RefPtr<engine::Sprite> sprite) { replacePart(tailBack_, std::move(sprite), TailBackLayer); }

void QVCSBubble::setLabelConfigID(const std::string& id) {
    if (id.empty()) return;
    labelConfigID_ = id;
    if (label_) label_->removeFromParent();
    BStringManager& strings = *BGameManager::getInstance()->getStringManager();
    const sLabelConfig* config = strings.getLabelConfig(id);
    label_ = config ? strings.createLabel(id, config->type) : nullptr;
    if (!label_) return engine::logError("[QVCSBubble] there is no label \"%s\"", id.c_str());
    label_->setColor({0, 0, 0});
    label_->setAnchorPoint({0.5f, 0.5f});
    parts_->addChild(label_, LabelLayer);
    styleLabel();
}

void QVCSBubble::setLabelAlignment(engine::HorizontalAlign alignment) {
    alignment_ = alignment;
    styleLabel();
}

void QVCSBubble::setLabelFontSize(float size) {
    fontSize_ = size;
    styleLabel();
}

void QVCSBubble::styleLabel() {
    if (!label_) return;
    label_->setHorizontalAlignment(alignment_);
    const auto resize = [this](auto font) {
        font.size = fontSize_;
        label_->setFont(font);
    };
    if (label_->getKind() == engine::Label::Kind::TrueType) resize(label_->getTrueTypeFont());
    if (label_->getKind() == engine::Label::Kind::Bitmap) resize(label_->getBitmapFont());
}

// --- Layout

Rect QVCSBubble::designRect() const { return {(getContentSize().toVec() - designSize_.toVec()) / 2, designSize_}; }

Rect QVCSBubble::limitsBox() const {
    const Vec2 below(offsets_[LEFT], offsets_[BOTTOM]), above(offsets_[RIGHT], offsets_[TOP]);
    return {designRect().origin - below, Size(designSize_.toVec() + below + above)};
}

void QVCSBubble::layOut() {
    if (!body_ || !label_) return;
    styleLabel();
    const Vec2 margins = Vec2(2, 2) * textMargin();
    const Size room(limitsBox().size.toVec() - margins);
    const bool korean = PlayerProfile::getInstance().isCurrentLanguageKorean();
    if (korean) {
        label_->setMaxLineWidth(0);
        label_->setString(dataHelper::preformatKoreanString(std::string(label_->getString()), *label_, room.width));
    }
    wrapText(room, korean ? room.width : designSize_.width - margins.x);
    body_->setContentSize(Size(label_->getContentSize().toVec() + margins));
    placeBody();
    composeTail();
}

// At the least width, from the start on, at which the text is low enough; but never wider than the room.
void QVCSBubble::wrapText(const Size& room, float startWidth) {
    if (startWidth <= 0) startWidth = room.width;
    const float step = BGameManager::getInstance()->getConfiguration()->getGLViewDesignSize().height * 0.001f;
    const auto ownLines = 1 + std::ranges::count(label_->getString(), '\n');
    // A width of 0 would mean no wrapping at all.
    const auto wrapAt = [&](float width) { label_->setMaxLineWidth(std::max(1.0f, std::min(width, room.width))); };
    const auto isTooTall = [&](int steps) {
        wrapAt(startWidth + step * static_cast<float>(steps));
        return label_->getContentSize().height > room.height && label_->getLineCount() > ownLines;
    };
    if (!isTooTall(0)) return;
    const auto widenings = std::views::iota(0, static_cast<int>(std::clamp((room.width - startWidth) / step, 0.0f, 1e5f)) + 1);
    const auto needed = std::ranges::partition_point(widenings, isTooTall) - widenings.begin();
    wrapAt(startWidth + step * static_cast<float>(needed));
}

void QVCSBubble::placeBody() {
    body_->setPosition(designRect().center());
    const Rect box = body_->getBoundingBox(), limits = limitsBox();
    const Vec2 shift(shiftInto(box.minX(), box.maxX(), limits.minX(), limits.maxX()), shiftInto(box.minY(), box.maxY(), limits.minY(), limits.maxY()));
    body_->setPosition(box.center() + shift);
    label_->setPosition(body_->getPosition());
}

void QVCSBubble::composeTail() {
    const Rect box = tailFixed_ ? designRect() : body_->getBoundingBox();
    const float inset = tailPosition_.y * (tailFixed_ ? designSize_ : body_->getUntrimmedSize()).height;
    const Vec2 along = box.origin + box.size.toVec() * tailPosition_.x;
    const struct { Vec2 place; float angle; } bySide[] = {
        {{box.minX() + inset, along.y}, -270}, {{box.maxX() - inset, along.y}, -90}, {{along.x, box.minY() + inset}, 0}, {{along.x, box.maxY() - inset}, -180},
    };
    const auto& [place, angle] = bySide[tailSide_ >= LEFT && tailSide_ <= TOP ? tailSide_ : BOTTOM];
    for (engine::Sprite* tail : {tailFront_.get(), tailBack_.get()}) {
        if (!tail) continue;
        tail->setAnchorPoint({tailAnchor_, 1});
        tail->setScaleX(tailFlipped_ ? -1 : 1);
        tail->setRotation(tailRotation_ + angle);
        tail->setPosition(place);
    }
}

// --- Fading

void QVCSBubble::visit(engine::Renderer& renderer, const engine::Mat4& parentTransform) {
    if (!isVisible()) return;
    const uint8_t opacity = layer_->getDisplayedOpacity();
    const bool whole = opacity == 255;
    if (whole && flatPicture_) std::exchange(flatPicture_, nullptr)->removeFromParent();
    if (!whole && !flatPicture_ && opacity > 0) flatten(renderer);
    parts_->setVisible(whole);
    Node::visit(renderer, parentTransform);
}

void QVCSBubble::flatten(engine::Renderer& renderer) {
    Rect box = getBodyBox();
    for (const auto& part : parts_->getChildren()) box = box.unionWith(part->getBoundingBox());
    const Vec2 corner(std::floor(box.minX()), std::floor(box.minY()));
    const auto picture = engine::RenderTexture::create(static_cast<int>(box.size.width) + 2, static_cast<int>(box.size.height) + 2, false);
    flatPicture_ = picture ? engine::Sprite::createWithTexture(picture->getTexture()) : engine::Sprite::create();
    flatPicture_->setFlippedY(true);
    flatPicture_->setAnchorPoint({0, 0});
    flatPicture_->setPosition(corner);
    layer_->addChild(flatPicture_);
    if (!picture) return;

    parts_->setVisible(true);
    picture->begin();
    parts_->visit(renderer, engine::Mat4::translation(-corner.x, -corner.y));
    picture->end();
}

// --- In views, which store lengths as parts of the screen; editors show them in points.

namespace {

using Bubble = QVCSBubble;

// One of a bubble's lengths.
struct BubbleLength {
    bool vertical;
    std::function<void(Bubble&, float)> set;
    std::function<float(Bubble&)> get;

    NParam<Bubble> inPoints(std::string_view key, float initial) const { return param(key, initial, set, get, 1.0f); }
    NParam<Bubble> asFraction(std::string_view key) const {
        const auto pick = [vertical = vertical](const Size& size) { return vertical ? size.height : size.width; };
        NParam<Bubble> row = param(key, 0.0f, [pick, set = set](Bubble& n, float v) { set(n, pick(BCommonHelper::absoluteSize({v, v}, false))); },
                                   [pick, get = get](Bubble& n) { return pick(BCommonHelper::percentSize({get(n), get(n)}, false)); });
        row.initial = {};
        return row;
    }
};

BubbleLength offsetAt(Bubble::eSide side) {
    return {side >= Bubble::BOTTOM, [side](Bubble& n, float v) { n.setMaximalBoxOffset(side, v); }, [side](Bubble& n) { return n.getMaximalBoxOffset(side); }};
}

const BubbleLength designWidth{false, [](Bubble& n, float v) { n.setBubbleDesignSize({v, n.getBubbleDesignSize().height}); },
                               [](Bubble& n) { return n.getBubbleDesignSize().width; }};
const BubbleLength designHeight{true, [](Bubble& n, float v) { n.setBubbleDesignSize({n.getBubbleDesignSize().width, v}); },
                                [](Bubble& n) { return n.getBubbleDesignSize().height; }};

NParam<Bubble> resizing(NParam<Bubble> row) {
    row.refresh = {{NT_CS_BUBBLE, {0, 2}}};
    return row;
}

const ParamIdsByType ownGeometry{{NT_NODE, {NP_ANC_Y, NP_ANC_X, NP_CS_HEIGHT, NP_CS_WIDTH}}};
const NTypeInfo bubbleInfo{
    .type = NT_CS_BUBBLE, .name = "CSBubble", .schema = {NT_CS_BUBBLE, NT_NODE},
    .edit = {14, 13, 12, 11, 10, 8, 9, 23, 21, 19, 17, 15, 7, 5, 4, 2, 0, 24, 25},
    .save = {23, 22, 20, 18, 16, 14, 13, 12, 11, 10, 8, 9, 7, 6, 4, 3, 1, 24, 25},
    .crossTarget = {23, 21, 19, 17, 15, 14, 13, 12, 11, 10, 8, 9, 7, 5, 4, 2, 0, 24, 25},
    .hiddenInEdit = ownGeometry, .hiddenInSave = ownGeometry, .hiddenInCrossTarget = ownGeometry,
    .creation = {{PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, "Bubble", true},
                 {PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, "Tail Front", false},
                 {PK_RESOURCE, BValue::Vector{RT_TEX_PACK}, "Tail Back", false}},
};
const std::vector<NParam<Bubble>> bubbleParams{
    designWidth.inPoints("bubble_width", 500), designWidth.asFraction("rwidth"),
    designHeight.inPoints("bubble_height", 200), designHeight.asFraction("rheight"),
    resizing(param("lconf_id", "", &Bubble::setLabelConfigID, &Bubble::getLabelConfigID)),
    resizing(param("font_size", 60.0f, &Bubble::setLabelFontSize, &Bubble::getLabelFontSize)),
    {"font_rsize", PK_FLOAT, {}, [](Bubble& n, const BValue& v) { n.setLabelFontSize(BCommonHelper::absoluteFontSize(v.getFloat())); return true; },
     [](Bubble& n) { return BValue(BCommonHelper::percentFontSize(n.getLabelFontSize())); }},
    listParam("label_align", engine::HorizontalAlign::Center, &Bubble::setLabelAlignment, &Bubble::getLabelAlignment, {{"LEFT", 0}, {"CENTER", 1}, {"RIGHT", 2}}),
    param("tail_anchor", 0.19f, &Bubble::setTailAnchorPoint, &Bubble::getTailAnchorPoint),
    listParam("tail_binding", Bubble::BOTTOM, &Bubble::setTailBindingSide, &Bubble::getTailBindingSide, {{"LEFT", 0}, {"RIGHT", 1}, {"BOTTOM", 2}, {"TOP", 3}}),
    param("tail_pos_x", 0.5f, [](Bubble& n, float x) { n.setTailPosition({x, n.getTailPosition().y}); }, [](Bubble& n) { return n.getTailPosition().x; }, 0.01f),
    param("tail_pos_y", 0.1059f, [](Bubble& n, float y) { n.setTailPosition({n.getTailPosition().x, y}); }, [](Bubble& n) { return n.getTailPosition().y; }, 0.01f),
    param("taiil_rotate", 0.0f, &Bubble::setTailRotate, &Bubble::getTailRotate),
    param("tail_flip", false, &Bubble::setTailFlip, &Bubble::isTailFlipped),
    param("tail_fixed", false, &Bubble::setTailFixed, &Bubble::isTailFixed),
    offsetAt(Bubble::LEFT).inPoints("left_max", 60), offsetAt(Bubble::LEFT).asFraction("max_left_r"),
    offsetAt(Bubble::RIGHT).inPoints("right_max", 60), offsetAt(Bubble::RIGHT).asFraction("max_right_r"),
    offsetAt(Bubble::BOTTOM).inPoints("bottom_max", 60), offsetAt(Bubble::BOTTOM).asFraction("max_bottom_r"),
    offsetAt(Bubble::TOP).inPoints("top_max", 60), offsetAt(Bubble::TOP).asFraction("max_top_r"),
    param("bounds", false, &Bubble::showBounds, &Bubble::isBoundsShowed),
    param("use_custom_duration", false, &Bubble::setCustomDurationEnabled, &Bubble::isCustomDurationEnabled),
    param("custom_duration", 0.0f, &Bubble::setCustomDuration, &Bubble::getCustomDuration, 0.01f),
};

class NAQVCSBubble : public NAGameNode<Bubble> {
public:
    NAQVCSBubble() : NAGameNode(bubbleInfo, bubbleParams) {}

private:
    template <class Picture> static RefPtr<Picture> part(const BValue& creation, const char* entry) {
        const sResourceInfo* pack = getCreationResource(creation, entry);
        engine::SpriteFrame* frame = pack && hasCreationFrame(creation, entry) ? loadCreationFrame(creation, entry, *pack) : nullptr;
        return frame ? Picture::createWithFrame(frame) : nullptr;
    }

    RefPtr<engine::Node> createTargetInternal(const BValue& creation) override {
        const auto bubble = engine::make<Bubble>();
        bubble->setBubbleSprite(part<engine::Scale9Sprite>(creation, "Bubble"));
        bubble->setTailFrontSprite(part<engine::Sprite>(creation, "Tail Front"));
        bubble->setTailBackSprite(part<engine::Sprite>(creation, "Tail Back"));
        return bubble;
    }
};
const GameNodeAdapter<NAQVCSBubble> bubbleAdapter;

} // namespace
