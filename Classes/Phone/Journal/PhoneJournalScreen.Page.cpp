#include "Classes/Phone/Journal/PhoneJournalScreen.h"

#include "Classes/Data/GameMainInfo.h"
#include "Classes/Gui/RichText/WideRichText.h"
#include "Classes/Resources/TexturesReserver.h"
#include "corvel/files/BResourceManager.h"
#include "corvel/game/BGameManager.h"
#include "engine/actions/Changes.h"
#include "engine/actions/Composites.h"
#include "engine/text/Label.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/ScrollView.h"

using namespace engine;
using namespace phone;

namespace {

// How far the headline of an unread note makes way.
float roomFor(const Node& notifier) { return 1.3f * notifier.getContentSize().width; }

// Answers its height. The text flows around the corner.
float replaceLabelByWideRichText(Label& label, const std::string& markup, const Vec2& freeCorner) {
    const auto text = WideRichText::create();
    text->setFontFace(label.getFontName());
    text->setFontSize(label.getFontSize());
    text->setFontColor(WideRichText::stringWithColor3B(label.getColor()));
    text->setWrapMode(WideRichText::WRAP_PER_WORD);
    if (freeCorner != Vec2()) text->setWrapTopLeftRectSize(freeCorner);
    text->initWithXML(markup);
    text->setSizeFromContent(false);
    text->setContentSize(label.getContentSize());
    text->setScale(label.getScale());
    text->setAnchorPoint(label.getAnchorPoint());
    text->setPosition(label.getPosition());
    label.getParent()->addChild(text, 10);
    label.removeFromParent();
    return text->getScale() * text->getWideRichTextHeight();
}

} // namespace

void PhoneJournalScreen::clearPage() {
    reading_ = false;
    photoWidgets_.clear();
    if (!page_) return;
    page_->removeAllChildren();
    TexturesReserver::removeUnusedTextures();
}

void PhoneJournalScreen::turnOnDay(uint32_t number) {
    show(this, "main_field|empty", days_.empty());
    if (days_.empty()) return;
    displayedDay_ = days_.contains(number) ? number : days_.begin()->first;
    activateDayPanel();
    clearPage();
    const OpenedDay* day = displayedDay();
    if (!day) return;

    // Downwards from 0 first; when the height is known, everything is lifted by it.
    float y = 0;
    for (const sJournalNoteInfo* note : day->notes) {
        if (y < 0) {
            y -= ofScreenHeight(settings().phoneJournalNoteSeparatorRoffsetY);
            if (const auto separator = templates_.create("separator", page_)) separator->setPositionY(y);
        }
        const auto node = templates_.create("note", page_);
        if (!node) return;
        y -= ofScreenHeight(settings().phoneJournalGapBetweenNotes);
        node->setName(note->noteID);
        node->setPosition(ofScreenHeight(settings().phoneJournalNoteLeftRoffset), y);
        y -= customizeNote(*note, *node, std::ranges::count(day->unread, note->noteID, &UnreadNote::id));
    }
    // The last gap is that from the separator of a further note.
    const float lastGap = settings().phoneJournalLastGap - settings().phoneJournalNoteSeparatorRoffsetY - settings().phoneJournalGapBetweenNotes;
    page_->setInnerContainerSize({0, (day->notes.size() > 1 ? ofScreenHeight(std::max(lastGap, 0.0f)) : 0) - y});
    for (const auto& node : page_->getChildren()) node->setPositionY(node->getPositionY() + page_->getInnerContainerSize().height);
}

float PhoneJournalScreen::customizeNote(const sJournalNoteInfo& note, Node& node, bool unread) {
    auto* headline = child<Label>(&node, "lbl_headline");
    Node* lowerBorder = child(&node, "lower_pos_y");
    if (!headline || !lowerBorder) return 0;
    headline->setString(gui::translated(note.headerStrID));
    if (Node* notifier = child(&node, "notifier")) {
        notifier->setVisible(unread);
        if (unread) headline->setPositionX(headline->getPositionX() + roomFor(*notifier));
    }

    const float gap = ofScreenHeight(settings().phoneJournalGapBetweenPhotos);
    float y = headline->getPositionY() - ofScreenHeight(settings().phoneJournalGapAfterHeader);
    Size beside; // of a single photo that the text flows around
    for (const sJournalNoteContentUnitInfo& unit : note.content) {
        if (!unit.textStrID.empty()) {
            y -= std::max(addTextContentUnitToNote(unit, node, y, beside), beside.height) + gap;
            continue;
        }
        const bool besideText = unit.photos.size() == 1 && note.content.size() == 2 && !note.content[1].textStrID.empty();
        const Size size = addPhotoContentUnitToNote(unit, note.noteID, node, y, besideText);
        if (besideText) beside = size;
        else y -= size.height + gap;
    }
    lowerBorder->setPositionY(y);
    return -y;
}

Size PhoneJournalScreen::addPhotoContentUnitToNote(const sJournalNoteContentUnitInfo& unit, const std::string& noteID, Node& note, float top, bool besideText) {
    const auto row = templates_.create("container_unit_photo", &note);
    if (!row) return {};
    const float width = row->getContentSize().width;
    Size extent;
    for (const sJournalNotePhotoInfo& info : unit.photos) {
        const auto photo = ImageView::create(Picture::file(BGameManager::getInstance()->getResourceManager()->getResPath(info.photoID)));
        if (!photo) continue;
        photo->setCustomID(getPhotoKey(info, noteID));
        photo->setTouchEnabled(true);
        photo->setSwallowingTouches(false);
        photo->setScale(info.scale);
        photo->setAnchorPoint({0.5f, 0.5f});
        photo->setPosition(width * info.relativeXPos, photo->getContentSize().height * info.scale / 2);
        row->addChild(photo, 0, "clickable_note_photo");
        registerWidget(photo.get());
        photoWidgets_[photo->getCustomID()] = {photo.get(), info.scale};
        extent = {row->getBoundingBox().minX() + photo->getBoundingBox().maxX(), std::max(extent.height, photo->getBoundingBox().maxY())};
    }
    if (!besideText) extent.height += ofScreenHeight(settings().phoneJournalGapBeforePhoto);
    row->setContentSize({width, extent.height});
    row->setPositionY(top);
    return extent;
}

float PhoneJournalScreen::addTextContentUnitToNote(const sJournalNoteContentUnitInfo& unit, Node& note, float top, const Size& besidePhoto) {
    const auto label = templates_.create<Label>("container_unit_text", &note);
    if (!label) return 0;
    label->setPositionY(top);
    label->setLineHeight(label->getLineHeight() * settings().phoneJournalNoteTextHeightCoef);
    label->setString(gui::translated(unit.textStrID));
    const Vec2 gap(ofScreenHeight(settings().phoneJournalGapBetweenPhotos), 0);
    const Vec2 corner = besidePhoto == Size() ? Vec2() : besidePhoto.toVec() + gap;
    return replaceLabelByWideRichText(*label, gui::translated(unit.textStrID), corner / label->getScale()) - ofScreenHeight(settings().phoneJournalLblMagicRcoef);
}

// To the day's first or last unread note, or else to its end. What shows from then on is being read.
void PhoneJournalScreen::jumpNotesTo(bool firstUnread) {
    const OpenedDay* day = displayedDay();
    if (!day) return;
    const std::string& id = day->unread.empty() ? day->notes.back()->noteID : firstUnread ? day->unread.front().id : day->unread.back().id;
    const Node* note = page_->getChildByName(id);
    const float above = day->unread.empty() ? 0 : ofScreenHeight(settings().phoneJournalNoteSeparatorRoffsetY);
    const float height = page_->getInnerContainerSize().height, range = height - page_->getContentSize().height;
    const float target = note ? note->getPositionY() + above : 0;
    reading_ = false;
    page_->stopAutoScroll();
    page_->jumpToPercentVertical(range > 0 ? std::clamp((height - target) / range * 100, 0.0f, 100.0f) : 0);
    reading_ = true;
    checkAllUnseenNotes();
}

void PhoneJournalScreen::hideNoteNotifier(Node* note) {
    Node *notifier = child(note, "notifier"), *headline = child(note, "lbl_headline");
    if (!notifier || !notifier->isVisible()) return;
    notifier->runAction(sequence(delay(0.2), fadeOut(0.25)));
    if (headline) headline->runAction(sequence(delay(0.45), moveBy(0.15, {-roomFor(*notifier), 0})));
}
