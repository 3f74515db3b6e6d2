#pragma once

#include "Classes/Data/PhoneInfo.h"
#include "Classes/Gui/BaseGuiLayer.h"
#include "Classes/Gui/Keyboard/KeyboardHandler.h"
#include "Classes/Phone/IPhoneScreen.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/Story/StoryLineListener.h"

#include <optional>

struct sGameMainInfo;
namespace engine {
class Layout;
class ScrollView;
}

// The player's diary: a tab for each day, and under it that day's notes, which appear as the story goes on.
// A note is read once both its top and its lower border have been on the screen. Its photos open in a viewer.
class PhoneJournalScreen : public BaseGuiLayer, public IPhoneScreen, private StoryLineListener, private KeyboardHandler {
public:
    explicit PhoneJournalScreen(const std::string& id);

    // Saves all notes that the story has come to so far as read.
    static void markDueNotesAsRead();

    void setPhoneGui(IPhoneGui* phone) override;
    void openScreenWithParams(const BValue& params) override;
    void closeScreen() override { closeBigPhoto(); }
    void setScreenVisible(bool visible) override { setVisible(visible); }
    void onPhoneGuiOpened() override;
    void onPhoneGuiClose() override;
    void onCustomEvent(const std::string& event, const BValue& value) override;
    bool isExistUnreadNotifications() const override;

protected:
    ~PhoneJournalScreen() override;

private:
    // As it is saved.
    enum eReadState { READ, UNREAD, TOP_SEEN, LOWER_BORDER_SEEN };
    struct UnreadNote {
        std::string id;
        eReadState state;
    };
    struct OpenedDay {
        const sJournalDayInfo* info = nullptr;
        std::vector<const sJournalNoteInfo*> notes; // as they appeared
        std::vector<UnreadNote> unread;
        engine::Layout* tab = nullptr;
    };
    struct BigPhoto {
        std::string key;
        const sJournalNotePhotoInfo* info;
    };
    enum eDirection { PREVIOUS, NEXT };

    static const sGameMainInfo& settings();
    bool onNodeSkipped(const Path&, sBGDNodeInfo& info, const std::string&) override { return templates_.keep(info); }
    void onNodeConstructed(engine::Node* node) override;
    void onSetupCompleted() override;
    void update(float seconds) override;

    // --- Notes appear, and are read
    void onStoryPointReached(const std::string& point) override;
    bool hasNote(uint32_t day, const sJournalNoteInfo& note) const;
    void addDueNotes();
    void addNewNoteInfo(const sJournalNoteInfo& note, const sJournalDayInfo& day);
    static std::string getKeyForNote(uint32_t day, const std::string& noteID) { return "D" + std::to_string(day) + "_" + noteID; }
    OpenedDay* displayedDay();
    void checkAllUnseenNotes();
    void hideNoteNotifier(engine::Node* note);
    void updateBadges(const OpenedDay& day);

    // --- Days
    void newDayStarted(const sJournalDayInfo& day);
    // False where a caption doesn't fit.
    bool customizeExistingDayPanels(bool shortCaptions);
    void paintTab(engine::Layout* tab, const engine::Color3& ground, bool lit) const;
    void activateDayPanel();
    void showTabPress(engine::Widget* widget, bool pressed);
    void onWidgetClickDown(engine::Widget* widget) override { showTabPress(widget, true); }
    void onWidgetClickMoved(engine::Widget* widget) override;
    void onWidgetClickCanceled(engine::Widget* widget) override { showTabPress(widget, false); }
    void onWidgetClickUp(engine::Widget* widget) override;
    bool onMainScreenTouchBegin(const engine::Touch& touch);
    void onDaySwipeEnded(const engine::Vec2& way);

    // --- The page
    void turnOnDay(uint32_t day);
    void clearPage();
    // Each answers the height of what it has made.
    float customizeNote(const sJournalNoteInfo& note, engine::Node& node, bool unread);
    engine::Size addPhotoContentUnitToNote(const sJournalNoteContentUnitInfo& unit, const std::string& noteID, engine::Node& note, float top, bool besideText);
    float addTextContentUnitToNote(const sJournalNoteContentUnitInfo& unit, engine::Node& note, float top, const engine::Size& besidePhoto);
    void jumpNotesTo(bool firstUnread);

    // --- The photo viewer. A photo's key is its id and its note's.
    static std::string getPhotoKey(const sJournalNotePhotoInfo& photo, const std::string& noteID) { return photo.photoID + "|" + noteID; }
    void updateBigPhotoIDsDiversity();
    size_t getAdjacentBigPhoto(eDirection direction) const;
    void openBigPhoto(const std::string& key);
    void closeBigPhoto();
    bool customizeBigPhoto(size_t index);
    engine::RefPtr<engine::Node> createClipping(size_t index) const;
    bool onBigPhotoTouchBegan(const engine::Vec2& place);
    void onBigPhotoDragged(float way);
    void onBigPhotoReleased(float way);
    void centerBigPhoto(std::optional<eDirection> change);
    void setVisibilityOfWhiteBarAndCloseBtn(bool visible);
    int getKeyboardHandlerPriority() const override { return KP_PHONE_PHOTO; }
    bool handleBackButtonReleaseEvent() override { return closeBigPhoto(), true; }

    phone::Templates templates_{*this};
    engine::Layout* tabRow_ = nullptr;
    engine::ScrollView* page_ = nullptr;
    engine::Node* photoFrame_ = nullptr;
    engine::RefPtr<engine::TouchListener> touches_;
    engine::Color3 pageColor_, tabColor_, captionColor_;
    float notifierOffset_ = 0; // from a tab's right edge

    std::map<uint32_t, OpenedDay> days_;
    uint32_t currentDay_ = 1, displayedDay_ = 0, pendingDay_ = 0;
    bool mustReopen_ = true, reading_ = false;

    std::vector<BigPhoto> bigPhotos_;
    std::optional<size_t> shownPhoto_;
    std::map<std::string, std::pair<engine::Widget*, float>> photoWidgets_; // of the page, with their scales, by key
    bool shortSwipeAllowed_ = false, whiteBarVisible_ = false, changingPhoto_ = false;
};
