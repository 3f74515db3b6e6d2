#include "server-sdk/device/BaseConsole.h"

#include <gtest/gtest.h>

using VXN::Utils::BaseConsole;
using Type = BaseConsole::LogType;

TEST(Console, writesWhatItsLevelLetsPass) {
    const struct {
        int level;
        bool trace, info, warning;
    } cases[] = {{-1, false, false, false}, {0, false, false, false}, {1, true, false, false}, {2, true, true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        BaseConsole console(c.level);
        std::string written;
        console.SetOnLogCallback([&](Type, const std::string& line) {
            written = line;
            return true;
        });
        EXPECT_TRUE(console.Log(Type::Console, "always"));
        EXPECT_EQ(console.Log(Type::Trace, "t"), c.trace);
        EXPECT_EQ(console.Log(Type::Info, "i"), c.info);
        EXPECT_EQ(console.Log(Type::Warning, "w"), c.warning);
        EXPECT_TRUE(console.Log(Type::Error, "Load('<green>%s</>', <b>%d</b>)", "x", 5));
        EXPECT_EQ(written, "Load('x', <b>5</b>)");
    }
}
