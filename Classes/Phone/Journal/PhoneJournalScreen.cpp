#include "Classes/Phone/Journal/PhoneJournalScreen.h"

#include "Classes/Data/DataManager.h"
#include "Classes/Gui/GuiClasses.h"
#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Stage.h"
#include "engine/text/Label.h"
#include "engine/ui/ScrollView.h"

using namespace engine;
using namespace phone;

namespace {

constexpr const char* saveTag = "JOURNAL";
constexpr float gapBetweenTabs = 5;
constexpr Color3 litCaption{16, 168, 171};

const std::map<uint32_t, sJournalDayInfo>& allDays() { return DataManager::getInstance().getJournalInvormation(); }

bool isConditionReached(const std::string& expression) {
    Goal goal;
    goal.setConditionsChecker(&StoryLine::getInstance());
    goal.setupCheckedExpression(expression);
    return goal.isReached();
}

uint32_t dayOfTab(const Widget& widget) { return widget.getName() == "btn_day" ? BValue(widget.getCustomID()).getInt() : 0; }

const GuiLayerClass<PhoneJournalScreen> journalClass{"UI_PHONE_JRN_SCREEN"};

} // namespace

PhoneJournalScreen::PhoneJournalScreen(const std::string& id) : BaseGuiLayer(id), touches_(TouchListener::create()) {}

PhoneJournalScreen::~PhoneJournalScreen() {
    if (Stage::exists()) Stage::get().events().remove(touches_.get());
}

const sGameMainInfo& PhoneJournalScreen::settings() { return DataManager::getInstance().getGameMainInfo(); }

// Wherever they lie.
void PhoneJournalScreen::onNodeConstructed(Node* node) {
    BaseGuiLayer::onNodeConstructed(node);
    const std::string& name = node->getName();
    if (name == "days_tabs") tabRow_ = dynamic_cast<Layout*>(node);
    if (name == "big_photo") photoFrame_ = node;
    if (name == "scroll_panel") page_ = dynamic_cast<ScrollView*>(node);
    if (const auto* field = name == "main_field" ? dynamic_cast<const Layout*>(node) : nullptr) pageColor_ = field->getBackgroundColor();
}

void PhoneJournalScreen::onSetupCompleted() {
    if (page_) {
        page_->setTouchEnabled(true);
        page_->setEventCallback([this](ScrollView&, ScrollEvent event) {
            if (event != ScrollEvent::ContainerMoved || !reading_) return;
            checkAllUnseenNotes();
            tellPhoneListeners(&PhoneGuiListener::onJournalScreenStartScroll);
        });
    }

    touches_->onBegan = [this](Touch& touch, Event&) { return onMainScreenTouchBegin(touch); };
    touches_->onMoved = [this](Touch& touch, Event&) { onBigPhotoDragged(touch.location.x - touch.start.x); };
    touches_->onEnded = touches_->onCancelled = [this](Touch& touch, Event&) {
        if (shownPhoto_) onBigPhotoReleased(touch.location.x - touch.start.x);
        else onDaySwipeEnded(touch.location - touch.start);
    };
    Stage::get().events().add(touches_, -2);

    addDueNotes();
    StoryLine::getInstance().addStoryLineListener(this);
}

// --- In the phone

void PhoneJournalScreen::setPhoneGui(IPhoneGui* phone) {
    phone_ = phone;
    if (phone_) phone_->setButtonNotifyIconVisible(PGB_JOURNAL, isExistUnreadNotifications());
}

void PhoneJournalScreen::openScreenWithParams(const BValue&) {
    addDueNotes(); // a journal that was made in a memory lacks some
    if (std::exchange(mustReopen_, false)) turnOnDay(currentDay_);
}

void PhoneJournalScreen::onPhoneGuiOpened() {
    scheduleUpdate();
    jumpNotesTo(displayedDay_ != currentDay_);
}

void PhoneJournalScreen::onPhoneGuiClose() {
    if (std::exchange(mustReopen_, true)) return;
    unscheduleUpdate();
    closeBigPhoto();
    clearPage();
}

bool PhoneJournalScreen::isExistUnreadNotifications() const {
    return std::ranges::any_of(days_, [](const auto& day) { return !day.second.unread.empty(); });
}

// --- Notes appear, one for each story point

bool PhoneJournalScreen::hasNote(uint32_t day, const sJournalNoteInfo& note) const {
    const auto opened = days_.find(day);
    return opened != days_.end() && std::ranges::count(opened->second.notes, &note);
}

// In the order of their records, as after any start.
void PhoneJournalScreen::addDueNotes() {
    for (const auto& [number, day] : allDays())
        for (const sJournalNoteInfo& note : day.notes) {
            if (hasNote(number, note) || !isConditionReached(note.startStoryPoint)) continue;
            addNewNoteInfo(note, day);
            std::ranges::sort(days_[number].notes);
        }
}

void PhoneJournalScreen::onStoryPointReached(const std::string& point) {
    for (auto day = allDays().lower_bound(currentDay_); day != allDays().end(); ++day) {
        for (const sJournalNoteInfo& note : day->second.notes) {
            if (hasNote(day->first, note)) continue;
            const std::string& condition = note.startStoryPoint;
            const bool isDue = day->first == currentDay_ ? condition.find(point) != std::string::npos && isConditionReached(condition) : condition == point;
            if (isDue) return addNewNoteInfo(note, day->second);
        }
    }
}

void PhoneJournalScreen::addNewNoteInfo(const sJournalNoteInfo& note, const sJournalDayInfo& info) {
    if (!days_.contains(info.dayNumber)) newDayStarted(info);
    OpenedDay& day = days_[info.dayNumber];
    day.notes.push_back(&note);

    const int state = PlayerProfile::getInstance().getIntFromTag(saveTag, getKeyForNote(info.dayNumber, note.noteID), UNREAD);
    if (state == READ) return;
    day.unread.push_back({note.noteID, state == TOP_SEEN ? TOP_SEEN : state == LOWER_BORDER_SEEN ? LOWER_BORDER_SEEN : UNREAD});
    if (phone_) phone_->onScreenGenerateNotification();
    updateBadges(day);

    const std::string reported = note.noteID + "_JOURNAL_METRIC_SENT";
    if (StoryLine::getInstance().isPointReached(reported)) return;
    report(eMetricType::PHONE_JOURNAL_ENTRY_START, {{"entry_id", note.noteID}});
    StoryLine::getInstance().notifyStoryPointReached(reported);
}

// --- Notes are read

void PhoneJournalScreen::markDueNotesAsRead() {
    for (const auto& [number, day] : allDays())
        for (const sJournalNoteInfo& note : day.notes)
            if (isConditionReached(note.startStoryPoint)) PlayerProfile::getInstance().setIntToTag(saveTag, getKeyForNote(number, note.noteID), READ);
}

PhoneJournalScreen::OpenedDay* PhoneJournalScreen::displayedDay() {
    const auto found = days_.find(displayedDay_);
    return found == days_.end() || !page_ ? nullptr : &found->second;
}

void PhoneJournalScreen::checkAllUnseenNotes() {
    OpenedDay* day = displayedDay();
    if (!day || day->unread.empty()) return;
    const float bottom = -page_->getInnerContainerPosition().y, top = bottom + page_->getContentSize().height;
    for (UnreadNote& note : day->unread) {
        Node* node = page_->getChildByName(note.id);
        if (!node) continue;
        const Node* lowerBorder = child(node, "lower_pos_y");
        const float upper = node->getPositionY(), lower = upper + (lowerBorder ? lowerBorder->getPositionY() : 0);
        const bool topSeen = note.state == TOP_SEEN || (bottom < upper && upper <= top);
        const bool lowerSeen = note.state == LOWER_BORDER_SEEN || (bottom <= lower && lower < top);
        const eReadState state = topSeen ? (lowerSeen ? READ : TOP_SEEN) : lowerSeen ? LOWER_BORDER_SEEN : UNREAD;
        if (std::exchange(note.state, state) == state) continue;
        PlayerProfile::getInstance().setIntToTag(saveTag, getKeyForNote(displayedDay_, note.id), state);
        if (state != READ) continue;
        hideNoteNotifier(node);
        report(eMetricType::PHONE_JOURNAL_ENTRY_END, {{"entry_id", note.id}});
    }
    std::erase_if(day->unread, [](const UnreadNote& note) { return note.state == READ; });
    if (!day->unread.empty()) return;
    updateBadges(*day);
    if (phone_ && !isExistUnreadNotifications()) phone_->onScreenFinishAllNotifications();
}

void PhoneJournalScreen::updateBadges(const OpenedDay& day) {
    show(day.tab, "notifier", !day.unread.empty());
    if (phone_) phone_->setButtonNotifyIconVisible(PGB_JOURNAL, isExistUnreadNotifications());
}

// --- Days and their tabs

void PhoneJournalScreen::newDayStarted(const sJournalDayInfo& info) {
    OpenedDay& day = days_[info.dayNumber];
    day.info = &info;
    currentDay_ = days_.rbegin()->first;
    PlayerProfile::getInstance().setIntToTag(saveTag, "CURRENT_DAY", static_cast<int>(currentDay_));

    day.tab = tabRow_ ? templates_.create<Layout>("btn_day", tabRow_).get() : nullptr;
    if (!day.tab) return;
    day.tab->setCustomID(std::to_string(info.dayNumber));
    registerWidget(day.tab);
    tabColor_ = day.tab->getBackgroundColor();
    if (const Node* caption = child(day.tab, "lbl_day_text")) captionColor_ = caption->getColor();
    if (Node* notifier = child(day.tab, "notifier")) {
        notifierOffset_ = day.tab->getBoundingBox().size.width - notifier->getPositionX();
        notifier->setVisible(false);
    }
    if (!customizeExistingDayPanels(false)) customizeExistingDayPanels(true);
    activateDayPanel();
}

bool PhoneJournalScreen::customizeExistingDayPanels(bool shortCaptions) {
    const float count = static_cast<float>(days_.size()), rowWidth = tabRow_->getContentSize().width;
    const float width = days_.size() == 1 ? rowWidth / 2 : (rowWidth - gapBetweenTabs * (count - 1)) / count;
    float x = 0;
    bool fits = true;
    for (const auto& [number, day] : days_) {
        day.tab->setContentSize({width, day.tab->getContentSize().height});
        day.tab->setPositionX(std::exchange(x, x + width + gapBetweenTabs));
        if (Node* notifier = child(day.tab, "notifier")) notifier->setPositionX(width - notifierOffset_);
        auto* caption = child<Label>(day.tab, "lbl_day_text");
        if (!caption) continue;
        caption->setString(gui::translated(shortCaptions ? day.info->shortNameStrID : day.info->nameStrID));
        caption->setPositionX(width / 2);
        fits = fits && width > caption->getBoundingBox().size.width + 2 * notifierOffset_;
    }
    return fits;
}

void PhoneJournalScreen::paintTab(Layout* tab, const Color3& ground, bool lit) const {
    if (tab) tab->setBackgroundColor(ground);
    if (Node* caption = child(tab, "lbl_day_text")) caption->setColor(lit ? litCaption : captionColor_);
}

// The displayed day's tab joins the page.
void PhoneJournalScreen::activateDayPanel() {
    if (tabRow_ && days_.size() > 1) tabRow_->setBackgroundColor(pageColor_);
    for (const auto& [number, day] : days_) paintTab(day.tab, number == displayedDay_ ? pageColor_ : tabColor_, number == displayedDay_);
}

void PhoneJournalScreen::showTabPress(Widget* widget, bool pressed) {
    const uint32_t day = dayOfTab(*widget);
    if (day == 0 || day == displayedDay_) return;
    const float factor = pressed ? settings().phoneJournalBtnDayClickedColorCoef : 1;
    const auto shade = [&](uint8_t part) { return static_cast<uint8_t>(std::clamp(part * factor, 0.0f, 255.0f)); };
    paintTab(days_[day].tab, {shade(tabColor_.r), shade(tabColor_.g), shade(tabColor_.b)}, pressed);
}

void PhoneJournalScreen::onWidgetClickMoved(Widget* widget) { showTabPress(widget, widget->isHighlighted()); }

void PhoneJournalScreen::onWidgetClickUp(Widget* widget) {
    if (pendingDay_ == 0) pendingDay_ = dayOfTab(*widget);
    const bool opens = widget->getName() == "clickable_note_photo";
    if (!opens && widget->getName() != "btn_close_photo") return;
    playSpecSound(SSG_GUI, "PHONE_TAP");
    opens ? openBigPhoto(widget->getCustomID()) : closeBigPhoto();
}

void PhoneJournalScreen::update(float) {
    const uint32_t day = std::exchange(pendingDay_, 0);
    if (day == 0 || day == displayedDay_) return;
    playSpecSound(SSG_GUI, "PHONE_TAP");
    turnOnDay(day);
    jumpNotesTo(day != currentDay_);
}

bool PhoneJournalScreen::onMainScreenTouchBegin(const Touch& touch) {
    if (!isVisibleWithAncestors()) return false;
    return shownPhoto_ ? onBigPhotoTouchBegan(touch.start) : page_ && page_->hitTest(touch.start);
}

void PhoneJournalScreen::onDaySwipeEnded(const Vec2& way) {
    const float across = std::abs(way.x);
    auto day = days_.find(displayedDay_);
    if (day == days_.end() || !isVisibleWithAncestors()) return;
    if (across <= 2.24f * std::abs(way.y) || across <= ofScreenHeight(settings().phoneJournalMinimalSwipeDistance)) return;
    if (way.x < 0 ? ++day == days_.end() : day == days_.begin()) return;
    turnOnDay((way.x < 0 ? day : std::prev(day))->first);
    jumpNotesTo(true);
}
