/*
 * Checks that saved profiles survive rewriting, damage and sudden death of the process, and that
 * the cipher for stored texts works. The usual path is to fill a store, flush it to a file,
 * perhaps spoil that file, and open a second store on it to see which slots and errors come out.
 * Nothing is shared between two stores but the file, so what the second one finds must have been
 * flushed. One test also forks and traces a child process to stop a flush at successive system
 * calls.
 */
#include "tests/corvel/FilesTest.h"

#include "corvel/files/Aes.h"
#include "corvel/files/BProfileManager.h"
#include "corvel/game/BCommonHelper.h"
#include "corvel/game/BConfiguration.h"
#include "corvel/game/BGameManager.h"
#include "engine/core/Random.h"

#include <sys/ptrace.h>
#include <sys/wait.h>

#include <cmath>
#include <functional>
#include <limits>

namespace {

struct Store : BProfileManager {
    using BProfileManager::calculateProfileCid;
    // Checking has to be switched on or off before init, because init already reads the file and
    // records errors.
    explicit Store(const std::string& path, bool checked = true) {
        setSaveSlotCidState(checked);
        init(path);
    }
};

class ProfileTest : public FilesTest {
protected:
    std::string saves = path("saves");
};

TEST_F(ProfileTest, slotsOfAllKindsOfValuesFitTheirDigestsAgain) {
    {
        Store store(saves);
        EXPECT_EQ(store.getLastError(), PE_NONE);
        store.setInt("int", 5);
        store.setFloat("float", 0.1f);
        store.setString("text", "it's \"here\"");
        // The digest is worked out again from what was read, so each value must come back exactly:
        // 0.1 + 0.2 is not the double 0.3. Order matters too, as 10 follows 9 as a number but
        // precedes it as text. The names count from 1, which makes the map "value 19"; anything
        // inserted before it shifts that number.
        const BValue others[] = {
            BValue(), 1e300, 0.1 + 0.2, std::nan(""), std::numeric_limits<float>::infinity(), 1.5L, static_cast<unsigned char>(200), true, "?where", "!", "<a,b", ">x", "",
            engine::Vec2(0.123456789f, -3), engine::Size(1e7f, 2), engine::Color3{1, 2, 3}, engine::Color4F(0.1f, 0.2f, 0.3f, 1),
            BValue::Vector{1, BValue(), "!"}, BValue::Map{{"a", 2.5L}, {"b", BValue::Vector{}}}, BValue::UnMap{{"z", 1}, {"y", 2}, {"x", BValue()}},
            BValue::IntMap{{10, 1}, {9, 2}, {-1, 3}}, BValue::IntUnMap{{3, "?"}, {20, 1.0f}, {100, 7}}};
        int number = 0;
        for (const BValue& value : others) store.setValue("value " + std::to_string(++number), value);
        EXPECT_TRUE(store.addSaveSlot("Player"));
        EXPECT_FALSE(store.addSaveSlot("Default"));
        EXPECT_TRUE(store.setCurrentSaveSlot("Player"));
        store.setBool("here", true);
        store.flushData();
    }
    Store store(saves);
    EXPECT_TRUE(store.getErrors().empty());
    // These values were stored in Default, while Player was current at the flush. A store that has
    // just been opened is thus back in Default.
    EXPECT_EQ(store.getInt("int", 0), 5);
    EXPECT_EQ(store.getString("int", ""), "5");
    EXPECT_EQ(store.getFloat("float", 0), 0.1f);
    EXPECT_EQ(store.getString("text", ""), "it's \"here\"");
    EXPECT_EQ(store.getInt("value 1", 7), 0);  // nothing counts as a simple value
    EXPECT_EQ(store.getInt("value 19", 7), 7); // a map doesn't
    EXPECT_EQ(store.getSaveSlotsVec(), (std::vector<std::string>{"Default", "Player"}));
    // Writes out what was read, to show that a second round through the file keeps the digests
    // valid as well.
    store.flushData();
    EXPECT_TRUE(Store(saves).getErrors().empty());
}

TEST_F(ProfileTest, theCurrentSlotStaysDeleted) {
    Store store(saves);
    store.addSaveSlot("Player");
    store.setCurrentSaveSlot("Player");
    store.setInt("coins", 5);
    EXPECT_TRUE(store.delSaveSlot("Player"));
    EXPECT_EQ(store.getInt("coins", 0), 0);
    // The flush must not bring the slot back by writing the values of what was the current slot.
    store.flushData();
    EXPECT_FALSE(Store(saves).isSaveSlotExists("Player"));
}

TEST_F(ProfileTest, aSlotChangedByHandIsDroppedUnlessNobodyChecks) {
    {
        Store store(saves);
        store.setInt("coins", 10);
        store.addSaveSlot("Other");
        store.flushData();
    }
    // Relies on the exact spacing in the file. If that changed, nothing would be replaced and the
    // unchecked reading of 99 would fail.
    const std::string edited = BCommonHelper::replaceString(read("saves"), "\"coins\": 10", "\"coins\": 99");
    write("saves", edited);
    EXPECT_EQ(Store(saves, false).getInt("coins", 0), 99);
    Store store(saves);
    EXPECT_EQ(store.getErrors(), std::vector{PE_CID});
    EXPECT_EQ(store.getInt("coins", 0), 0);
    EXPECT_TRUE(store.isSaveSlotExists("Other"));
    store.flushData();
    // The slot that was dropped is missing from the new file, so the flush keeps the old text
    // beside it.
    EXPECT_EQ(read("saves.broken"), edited);
}

TEST_F(ProfileTest, damagedFilesGiveTheSlotsThatAreWhole) {
    const std::string sound = R"("Good": {"meta": {"sese": "", "cid": 0}, "data": {"a": 1}})";
    const struct { const char* damaged; BProfileManagerError error; } cases[] = {
        {R"("x": "text")", PE_STRUCTURE}, {R"("x": {"meta": {}})", PE_PARTS}, {R"("x": {"meta": [], "data": {}})", PE_META},
        {R"("x": {"meta": {"sese": "", "cid": -5}, "data": {}})", PE_META}, {R"("x": {"meta": {"sese": "", "cid": 3.5}, "data": {}})", PE_META},
        {R"("x": {"meta": {"sese": 1, "cid": 1}, "data": {}})", PE_META}, {R"("x": {"meta": {"sese": "", "cid": 1}, "data": 5})", PE_STRUCTURE}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.damaged);
        // Only the first slot is damaged; the one after it must still be found, and text behind
        // the closing brace must do no harm. Checking is off because the good slot's cid of 0
        // isn't meant to fit its data.
        write("saves", "{" + std::string(c.damaged) + "," + sound + "} rest");
        Store store(saves, false);
        EXPECT_EQ(store.getErrors(), std::vector{c.error});
        ASSERT_TRUE(store.setCurrentSaveSlot("Good"));
        EXPECT_EQ(store.getInt("a", 0), 1);
    }
    // Leaving out the first 8 characters, the name with its colon and space, puts a slot without a
    // name into an array, which is no valid outermost value.
    write("saves", "[" + sound.substr(8) + "]");
    EXPECT_EQ(Store(saves).getErrors(), std::vector{PE_STRUCTURE});
}

// With the check on, whatever a damaged file gives is what was stored.
TEST_F(ProfileTest, cutAndScrambledFilesGiveNothingWrong) {
    {
        Store store(saves);
        store.setInt("coins", 4711);
        store.setValue("places", BValue::Vector{"hall", engine::Vec2(1, 2)});
        store.flushData();
    }
    const std::string whole = read("saves");
    // Makes sure that the undamaged file is readable. Otherwise -1 would come back each time and
    // the checks below would pass without testing anything.
    ASSERT_EQ(Store(saves).getInt("coins", -1), 4711);
    const auto check = [&](const std::string& damaged) {
        write("saves", damaged);
        Store store(saves);
        const int coins = store.getInt("coins", -1);
        EXPECT_TRUE(coins == 4711 || coins == -1) << damaged;
    };
    for (size_t at = 0; at < whole.size(); at += 7) check(whole.substr(0, at));
    for (size_t at = 0; at < whole.size(); at += 2) {
        std::string damaged = whole;
        // Flips one bit. As the position is always even, the bits take turns as 0, 2, 4 and 6.
        damaged[at] = static_cast<char>(damaged[at] ^ (1 << at % 8));
        check(damaged);
    }
}

// Runs the work in a process of its own and kills that before or after one of its system calls.
// False where the work ended before that.
enum class Fate { Killed, Finished, Untraceable };
Fate killAtCall(int number, const std::function<void()>& work) {
    const pid_t child = fork();
    if (child == 0) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(1);
        // Holds the child until the parent is ready to count, so that no call of the work slips
        // by. It leaves through _exit to keep the test program's own clean-up from running twice.
        raise(SIGSTOP);
        work();
        _exit(0);
    }
    int state = 0;
    waitpid(child, &state, 0);
    if (!WIFSTOPPED(state)) return Fate::Untraceable;
    for (int i = 0; i < number; ++i) {
        // Lets the child run to its next stop, on entering or leaving a system call, so one call
        // accounts for two steps. The null at the end also withholds the stop signal from the
        // child.
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &state, 0);
        if (!WIFSTOPPED(state)) return Fate::Finished;
    }
    kill(child, SIGKILL);
    waitpid(child, &state, 0);
    return Fate::Killed;
}

TEST_F(ProfileTest, killingTheProgramAtAnyMomentLosesNothingStored) {
    Store store(saves);
    store.setString("filling", std::string(20000, 'x'));
    store.setInt("turn", 0);
    store.flushData();
    int stored = 0;
    for (int call = 0;; ++call) {
        store.setInt("turn", call + 1);
        // The flush happens in the child's copy of the store, so the parent's copy still has
        // everything to write next time. At call 0 the child dies before the work begins, and the
        // file must still say turn 0.
        const Fate fate = killAtCall(call, [&] { store.flushData(); });
        if (fate == Fate::Untraceable) GTEST_SKIP() << "processes can't be traced here";
        Store left(saves);
        const int turn = left.getInt("turn", -1);
        ASSERT_TRUE(turn == call + 1 || (turn == stored && fate == Fate::Killed)) << call << ": " << turn;
        ASSERT_EQ(left.getString("filling", "").size(), 20000u);
        ASSERT_TRUE(left.getErrors().empty());
        // A killed flush may already have replaced the file, so the value found now is the oldest
        // that the next round may find.
        stored = turn;
        if (fate == Fate::Finished) break;
        ASSERT_LT(call, 1000);
    }
}

TEST_F(ProfileTest, debugValuesLieInTheDefaultSlot) {
    struct Fresh : BGameManager {};
    BGameManager::forceSharedInstance(new Fresh);
    BProfileManager& store = *BGameManager::getInstance()->createProfileManager(saves);
    store.addSaveSlot("Player");
    store.setCurrentSaveSlot("Player");
    BConfiguration first, second;
    first.setDebugValue("speed", 2);
    first.saveDebugValues();
    second.setDebugValue("sound", false);
    // Loading must add to the values already there: the second configuration gains "speed" and
    // keeps its own "sound".
    second.loadDebugValues();
    EXPECT_EQ(second.getDebugValue("speed", 0).getInt(), 2);
    EXPECT_FALSE(second.getDebugValue("sound", true).getBool());
    EXPECT_EQ(store.getCurrentSaveSlot(), "Player");
    // Opens the file anew, which starts in Default, so the values must have been both flushed and
    // put there although Player was current.
    EXPECT_EQ(Store(saves).getValue("BCONF_DEBUG", 0).at("speed").getInt(), 2);
}

TEST(Cipher, blocksAndTextsAreTheStandardsOwn) {
    uint8_t key[32], block[16], plain[16];
    for (int i = 0; i < 32; ++i) key[i] = static_cast<uint8_t>(i);
    for (int i = 0; i < 16; ++i) block[i] = plain[i] = static_cast<uint8_t>(i * 0x11);
    const uint8_t expected[] = {0x8e, 0xa2, 0xb7, 0xca, 0x51, 0x67, 0x45, 0xbf, 0xea, 0xfc, 0x49, 0x90, 0x4b, 0x49, 0x60, 0x89};
    aes256_context context;
    aes256_init(&context, key);
    aes256_encrypt_ecb(&context, block);
    EXPECT_TRUE(std::equal(block, block + 16, expected));
    // Works in place and with the same context, so encrypting must leave the context fit for
    // decrypting.
    aes256_decrypt_ecb(&context, block);
    EXPECT_TRUE(std::equal(block, block + 16, plain));

    const std::string textKey = "Vn4tKq9sWz2LxR7cHb6YpF3mDj8GaU5e";
    // A fixed cipher text holds the format still. The round trips below would also pass if both
    // directions changed together, and texts stored earlier would then be lost.
    EXPECT_EQ(BCommonHelper::aesDecrypt("eNpbI8dufq7p0Kxd390lMnsbzW9yOfokhrxecvHTDSVtp+5iAPjnD08=", textKey), "48213");
    // The lengths cover the edges of the 16-byte blocks: nothing, less than one block, exactly
    // two, and several with a rest.
    for (const std::string text : {"", "0", "a text of exactly 32 bytes, so..", "longer than that, which takes several blocks of sixteen bytes"})
        EXPECT_EQ(BCommonHelper::aesDecrypt(BCommonHelper::aesEncrypt(text, textKey), textKey), text);
    EXPECT_EQ(BCommonHelper::aesDecrypt("no cipher", textKey), "");
    EXPECT_EQ(BCommonHelper::aesEncrypt("text", "short key"), "");
}

} // namespace
