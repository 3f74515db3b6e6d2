#include "Classes/Server/ServerErrorViewer.h"
#include "Classes/Server/ServerStateHandler.h"

#include <gtest/gtest.h>

namespace {

struct Viewer : ServerErrorViewer {
    using ServerErrorViewer::ServerErrorViewer;

    void onShowError(eServerSessionError, const std::string& message, unsigned) override { shown = message; }
    void onChangeError(eServerSessionError, const std::string& message, unsigned) override { shown += '>' + message; }
    void onHideError() override { shown.clear(); }

    std::string shown;
};

struct ServerStateHandlerTest : testing::Test {
    ServerStateHandlerTest() {
        handler.init();
        handler.addErrorViewer(&scene);
    }
    void pass(int seconds) {
        for (int i = 0; i < seconds * 4; ++i) stage.scheduler().tick(0.25);
    }

    engine::Stage stage;
    Viewer scene{10}, loading{6}, packs{7};
    ServerStateHandler handler;
};

} // namespace

TEST_F(ServerStateHandlerTest, showsTroubleThatLastsAndNoHiccup) {
    handler.onServerSessionStateFail(SSE_TIME_OUT, "slow", 8);
    pass(1);
    handler.onServerSessionStateSuccess();
    pass(5);
    EXPECT_EQ(scene.shown, "");

    handler.onServerSessionStateFail(SSE_TIME_OUT, "slow", 8);
    pass(1);
    handler.onServerSessionStateFail(SSE_NO_CONNECTION, "offline", 9);
    EXPECT_EQ(scene.shown, "");
    pass(1);
    EXPECT_EQ(scene.shown, "offline");

    handler.onServerSessionStateSuccess();
    pass(1);
    handler.onServerSessionStateFail(SSE_NO_CONNECTION, "still offline", 9);
    handler.onServerSessionStateFail(SSE_BANNED, "banned", 1009);
    pass(5);
    EXPECT_EQ(scene.shown, "offline>banned");

    handler.onServerSessionStateSuccess();
    pass(2);
    EXPECT_EQ(scene.shown, "");
}

TEST_F(ServerStateHandlerTest, theErrorFollowsTheForemostScreen) {
    handler.onServerSessionStateFail(SSE_TIME_OUT, "slow", 8);
    pass(2);
    const auto shown = [this] { return loading.shown + '|' + packs.shown + '|' + scene.shown; };

    handler.addErrorViewer(&loading);
    handler.addErrorViewer(&packs);
    handler.addErrorViewer(&loading);
    EXPECT_EQ(shown(), "slow||");
    handler.delErrorViewer(&loading);
    EXPECT_EQ(shown(), "|slow|");
    handler.delErrorViewer(&packs);
    EXPECT_EQ(shown(), "||slow");

    handler.delErrorViewer(&scene);
    handler.onServerSessionStateFail(SSE_MAINTENANCE, "closed", 1029);
    handler.addErrorViewer(&loading);
    EXPECT_EQ(shown(), "closed||");
}
