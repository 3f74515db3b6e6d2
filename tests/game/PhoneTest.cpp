#include "tests/game/GameTest.h"

#include "Classes/Gui/GuiManager.h"
#include "Classes/Hud/MainSessionGui.h"
#include "Classes/Inventory/InventorySystem.h"
#include "Classes/Phone/Map/PhoneMapScreen.h"
#include "Classes/Phone/MessagesManager.h"
#include "Classes/Phone/PhoneGui.h"
#include "Classes/Phone/PhoneViews.h"
#include "Classes/Phone/PhotoStorage.h"
#include "Classes/Sessions/Scripts/SessionLogic.h"
#include "Classes/Story/StoryLine.h"

using testing::ElementsAre;

namespace {

class Phone : public GameTest {
protected:
    bool begin() {
        if (!start()) return false;
        reach({"PHONE_BTN_UNLOCK"});
        player().ignoring = {"phone", "photos", "messages"};
        return true;
    }

    static PhoneGui& gui() { return static_cast<PhoneGui&>(*GuiManager::getInstance().getGuiLayerByID("UI_PHONE")); }
    static void shoot(const char* id) { sight::hud()->openPhone(PGST_CAMERA, BValue::Map{{"template", id}}); }
    static void write(const char* block) { sight::hud()->openPhone(PGST_MESSAGES, BValue::Map{{"abonent_id", "TEST_MUM"}, {"block_id", block}}); }
    static std::string shownPhoto() { return sight::find("big_photo") ? sight::find("big_photo")->getCustomID() : ""; }

    static std::vector<std::string> transcript() {
        std::vector<std::string> texts;
        for (const auto& message : MessagesManager::getInstance().getAbonentConversation("TEST_MUM")->completedMsgs)
            texts.push_back(gui::translated(message.msgStrId).substr(0, 8));
        return texts;
    }
};

TEST_F(Phone, photosAreFocusedTakenAndFoundInTheJournal) {
    ASSERT_TRUE(begin());
    shoot("TEST_SELFIE");
    ASSERT_TRUE(did(player().await("the camera", [] { return sight::find("screen_camera"); })));
    pass(0.4);
    picture("phone_blurred");
    player().pressBackKey();
    ASSERT_TRUE(play("slide screen_camera 0.1,0.5 0.1,0.5"));
    EXPECT_FALSE(sight::find("btn_camera")) << "the scenery isn't the subject";
    ASSERT_TRUE(play("slide screen_camera 0.5,0.5 0.5,0.5\nexpect sight btn_camera"));
    picture("phone_focused");
    ASSERT_TRUE(play("forget photos\nexpect CAMERA@TEST_SELFIE@END\nwait\nmind photos"));

    shoot("TEST_CLUES");
    ASSERT_TRUE(play("expect sight rect_1"));
    picture("phone_survey");
    ASSERT_TRUE(play("tap rect_1\nforget photos\nexpect sight photos\nmind photos"));
    pass(2.6);
    picture("phone_prints");
    ASSERT_TRUE(play("expect CAMERA@TEST_CLUES@END"));
    EXPECT_THAT(PhotoStorage::getInstance().getStoredPhotos(),
                ElementsAre("PHOTO_TEST_CLUES_3_BIG", "PHOTO_TEST_CLUES_BIG", "PHOTO_TEST_CLUES_2_BIG", "PHOTO_TEST_SELFIE_BIG"));

    EXPECT_TRUE(gui().isExistUnreadNotifications());
    ASSERT_TRUE(play("tap btn_phone\nexpect sight TEST_EVIDENCE"));
    picture("phone_journal");
    EXPECT_TRUE(gui().isExistUnreadNotifications()) << "the first note is above the page";
    ASSERT_TRUE(play("slide scroll_panel 0.9,0.9 0.9,0.2\nwait\ntap TEST_ARRIVAL/clickable_note_photo"));
    EXPECT_FALSE(gui().isExistUnreadNotifications());
    pass(0.3);
    picture("phone_photo");
    ASSERT_TRUE(play("slide big_photo 0.3,0.5 0.8,0.5\nwait"));
    EXPECT_EQ(shownPhoto(), "PHOTO_TEST_CLUES_3|TEST_EVIDENCE") << "round the end";

    // An open photo must not keep the back key once the phone has gone.
    ASSERT_TRUE(play("tap btn_exit\nwait"));
    reach({"TEST_DAWN"});
    ASSERT_TRUE(play("tap btn_phone\nexpect sight TEST_MORNING\nslide scroll_panel 0.2,0.2 0.8,0.2\nexpect sight TEST_ARRIVAL"));
    picture("phone_days");
    ASSERT_TRUE(play("back"));
    EXPECT_FALSE(gui().isPhoneOpen());
}

TEST_F(Phone, aJournalThatHasMissedANoteFindsItAsItOpens) {
    ASSERT_TRUE(begin());
    StoryLine::getInstance().addStoryPoint("TEST_DAWN"); // it was made in a memory, where that didn't count
    EXPECT_TRUE(play("tap btn_phone\nexpect sight TEST_MORNING"));
}

TEST_F(Phone, whoBeginsLaterInTheStoryHasReadOfWhatCameBefore) {
    options.storyJump = "TEST_LATER";
    ASSERT_TRUE(begin());
    EXPECT_FALSE(gui().isExistUnreadNotifications());
    EXPECT_TRUE(play("tap btn_phone btn_journal\nexpect sight btn_day"));
}

TEST_F(Phone, whoBeginsInALaterChapterFindsWhatHasBeenWrittenBefore) {
    options.storyJump = "CH26";
    ASSERT_TRUE(begin());
    EXPECT_FALSE(gui().isExistUnreadNotifications());
    ASSERT_TRUE(play("tap btn_phone btn_messages chats_list/ZIVUZ\nwait"));
    picture("phone_history");
    EXPECT_GT(MessagesManager::getInstance().getAbonentConversation("ZIVUZ")->completedMsgs.size(), 10u);
}

TEST_F(Phone, aBlockGoesOnAfterARestartFromTheLastReply) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        reach({"TEST_OLD", "TEST_OLDER"});
        write("OARS");
        ASSERT_TRUE(play("expect sight chats_list/TEST_MUM"));
        picture("phone_chats");
        ASSERT_TRUE(play("tap chats_list/TEST_MUM\nexpect sight text_field"));
        pass(0.35);
        player().tapNode(*sight::find("text_field"));
        ASSERT_TRUE(play("wait\ntap text_field\nwait\ntap variant_tmp_btn"));
        picture("phone_replies");
        ASSERT_TRUE(play("wait"));
        EXPECT_EQ(transcript().size(), 3u) << "a tap is no reply";
        ASSERT_TRUE(play("forget messages\nreply TEST_LOCKER"));
    });
    ASSERT_TRUE(begin());
    EXPECT_THAT(transcript(), ElementsAre("Have you", "Two.", "And a ha", "Your fat", "They are"));
    write("OARS");
    ASSERT_TRUE(play("forget messages\nexpect TEST_MUM@OARS@END"));
    pass(0.5);
    picture("phone_conversation");
    ASSERT_TRUE(play("wait"));
    EXPECT_FALSE(gui().isPhoneOpen());

    // Outside a block there is no signal; a block that ends on a reply, begun with the phone away, mustn't lose that message.
    ASSERT_TRUE(play("tap btn_phone btn_messages chats_list/TEST_MUM\nwait\ntap text_field\nwait\nhold variant_tmp_btn 0.5\nexpect sight no_signal\nwait"));
    picture("phone_no_signal");
    ASSERT_TRUE(play("tap btn_exit\nwait"));
    MessagesManager::getInstance().startAbonentPlayableBlock("TEST_MUM", "BYE");
    ASSERT_TRUE(play("expect TEST_MUM@BYE@PHONE_CLOSE\nwait"));
    EXPECT_FALSE(gui().isPhoneOpen());
    const auto lived = transcript();
    EXPECT_THAT(std::span(lived).subspan(5), ElementsAre("Wet?", "I'll loo", "Be caref", "Get me o", "Good nig"));
    MessagesManager::getInstance().loadProgress();
    EXPECT_EQ(transcript(), lived);

    ASSERT_TRUE(play("tap btn_phone\nback"));
    EXPECT_FALSE(gui().isPhoneOpen()) << "no conversation keeps the back key";
    EXPECT_FALSE(sight::find("btn_phone/flare")) << "it glows only when there is news";
}

TEST_F(Phone, aBlockWithoutRepliesOutlastsAStopBeforeThePhoneHasClosed) {
    inAnEarlierLife([&] {
        ASSERT_TRUE(begin());
        write("HINT");
        ASSERT_TRUE(play("tap chats_list/TEST_MUM\nexpect TEST_MUM@HINT@END"));
        EXPECT_TRUE(gui().isPhoneOpen());
    });
    ASSERT_TRUE(begin());
    EXPECT_THAT(transcript(), ElementsAre("Look beh"));
}

TEST_F(Phone, aBlockWithALoneMessageWithinItIsReadBackWhole) {
    ASSERT_TRUE(begin());
    MessagesManager& messages = MessagesManager::getInstance();
    std::map<int, int> selected;
    for (const auto& [id, message] : messages.getAbonentPlayableBlock("TEST_MUM", "OARS")->messages)
        if (message.sender == MST_SELF) selected[id] = message.selfMsg.msgVariants.rbegin()->first;
    messages.savePlayableBlockInfo("TEST_MUM", "OARS", {*selected.begin()});
    messages.abonentManualMsgComplete("TEST_MUM", 1);
    reach({"TEST_MUM@OARS@END"});
    messages.abonentPlayableBockFinish("TEST_MUM", "OARS", selected);
    messages.resetProgress();
    messages.loadProgress();
    EXPECT_THAT(transcript(), ElementsAre("Your fat", "They are", "Wet?", "I'm fine", "I'll loo", "Be caref"));
}

TEST_F(Phone, whoCannotPayForAReplyMayPutThePhoneAway) {
    ASSERT_TRUE(begin());
    const auto callBack = [&](const char* block = "OARS") {
        sight::hud()->getSessionLogic()->runAbonentPlayableBlock("TEST_MUM", block);
        pass(1);
        return gui().isPhoneOpen();
    };
    const auto spendTo = [](int energy) { InventorySystem::getInstance().setEnergy(energy, eEnergyOperationType::SET_BY_DEBUG); };
    spendTo(0);
    EXPECT_TRUE(callBack());
    gui().hidePhoneGui();
    pass(1);
    EXPECT_FALSE(callBack());
    spendTo(100);
    EXPECT_TRUE(callBack());

    gui().hidePhoneGui();
    EXPECT_TRUE(callBack()) << "the phone was still on its way down";

    gui().hidePhoneGui();
    pass(1);
    ASSERT_FALSE(callBack("MATCHES")) << "the player begins it";
    ASSERT_TRUE(play("tap btn_phone btn_messages chats_list/TEST_MUM\nwait\ntap text_field\nwait\nhold variant_tmp_btn 0.5\nwait 5"));
    spendTo(0);
    gui().hidePhoneGui();
    pass(1);
    EXPECT_FALSE(callBack("MATCHES"));
}

// The story may begin it while the phone lies open on anything.
TEST_F(Phone, aConversationThatThePlayerBeginsLeavesTheExitAndShowsWhereHeIsWaitingForIt) {
    ASSERT_TRUE(begin());
    const auto start = [](const char* block) { sight::hud()->getSessionLogic()->runAbonentPlayableBlock("TEST_MUM", block); };
    ASSERT_TRUE(play("tap btn_phone\nwait"));
    start("BYE");
    ASSERT_TRUE(play("tap btn_exit\nwait"));
    EXPECT_FALSE(gui().isPhoneOpen());
    ASSERT_TRUE(play("tap btn_phone btn_messages chats_list/TEST_MUM\nwait"));
    start("BYE");
    EXPECT_TRUE(play("forget messages\nexpect TEST_MUM@BYE@END"));
}

TEST_F(Phone, onlyTheStoryLeavesAConversationAtItsEndAndItLeavesNoLock) {
    ASSERT_TRUE(begin());
    write("OARS");
    ASSERT_TRUE(play("tap chats_list/TEST_MUM\nforget messages\nreply TEST_LOCKER"));
    ASSERT_TRUE(did(player().await("the last reply", [] { return transcript().back() == "I'll loo"; })));
    const engine::Vec2 back = sight::middleOf(*sight::find("btn_back"));
    player().touch(engine::TouchPhase::Began, back);
    ASSERT_TRUE(game().passUntil([] { return StoryLine::getInstance().isPointReached("TEST_MUM@OARS@END"); }, 10));
    player().touch(engine::TouchPhase::Ended, back);
    EXPECT_FALSE(sight::find("chats_list"));
    gui().openScreenWithParamsExternal(PGST_JOURNAL, {}); // as a room may
    pass(5);
    EXPECT_THAT(sight::locks(), testing::IsEmpty());
}

TEST_F(Phone, theButtonsMarkIsForWhatIsUnread) {
    ASSERT_TRUE(begin());
    const auto marked = [] { return sight::find("btn_phone/mark")->getScale() > 0; };
    for (const bool isNew : {true, false}) {
        shoot("TEST_SELFIE");
        ASSERT_TRUE(play("slide screen_camera 0.5,0.5 0.5,0.5\nforget photos\nwait"));
        pass(4);
        EXPECT_EQ(marked(), isNew);
        ASSERT_TRUE(play("mind photos\ntap btn_phone\nwait\ntap btn_exit\nwait"));
        EXPECT_FALSE(marked());
    }
}

TEST_F(Phone, whatIsUnknownIsLoggedAndLocksNothing) {
    ASSERT_TRUE(begin());
    gui().openScreenWithParamsExternal(PGST_CAMERA, BValue::Map{{"template", "NO_SUCH"}});
    gui().showPhoneGui();
    ASSERT_TRUE(play("expect CAMERA@NO_SUCH@END\nwait"));
    EXPECT_FALSE(gui().isPhoneOpen());

    write("NO_SUCH");
    ASSERT_TRUE(play("slide chats_list 0.5,0.05 0.5,0.95\nexpect sight no_signal_panel\ntap btn_exit\nwait"));
    EXPECT_FALSE(gui().isPhoneOpen());
    EXPECT_THAT(takeErrors(), ElementsAre(testing::HasSubstr("NO_SUCH"), testing::HasSubstr("NO_SUCH")));
}

TEST_F(Phone, theMapOpensAtThePlayerAndMovesBetweenItsLevels) {
    ASSERT_TRUE(begin());
    ASSERT_TRUE(open("FOYER"));
    ASSERT_TRUE(play("tap btn_phone\nexpect sight btn_map/lock\nslide lock_layer 0.01,0.5 0.01,0.5"));
    EXPECT_FALSE(gui().isPhoneOpen());

    reach({"MAP_SCREEN_UNLOCK"});
    ASSERT_TRUE(play("tap btn_phone\nwait 1\ntap screen_map/btn_info\nwait"));
    const auto& map = dynamic_cast<PhoneMapScreen&>(*sight::find("screen_map"));
    picture("phone_map");
    EXPECT_TRUE(sight::find("screen_map/position_point"));
    EXPECT_FALSE(sight::find("screen_map/secret_tunnel"));
    ASSERT_TRUE(play("slide map_screen 0.4,0.2 0.4,0.95\nwait"));
    EXPECT_EQ(map.getCurrentLevel(), PhoneMapScreen::ZERO);
    ASSERT_TRUE(play("tap screen_map/basement_hall\nwait"));
    EXPECT_EQ(map.getMapViewState(), PhoneMapScreen::ZOOMED);
    picture("phone_map_near");
    ASSERT_TRUE(play("tap arrow_to_dinning_hall\nwait"));
    EXPECT_EQ(map.getCurrentLevel(), PhoneMapScreen::FIRST);
    EXPECT_FALSE(sight::find("map_ui/haven_level"));

    reach({"DLG_CH26_D01@END", "CRACK_PHONE"});
    ASSERT_TRUE(play("back\ntap btn_phone\nwait 1\ntap map_ui/haven_level\nwait"));
    EXPECT_EQ(map.getCurrentLevel(), PhoneMapScreen::HAVEN);
    picture("phone_map_haven");
    EXPECT_TRUE(play("back\nmap FOYER"));
}

} // namespace
