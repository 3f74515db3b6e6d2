#include "Classes/Server/ServerCommunicator.h"

#include <gtest/gtest.h>

TEST(ServerCommunicator, startsOnceByWhicheverWayComesFirst) {
    struct Link : ServerCommunicator {
        std::string log;
        void startCommunicateOnce() override { log += "plain "; }
        void startCommunicateWithGCInfoOnce(const std::string& id, const std::string& name) override { log += id + ":" + name + " "; }
    } first, second;
    first.startCommunicate();
    first.startCommunicate();
    first.startCommunicateWithGCInfo("7", "Ada");
    EXPECT_EQ(first.log, "plain ");
    second.startCommunicateWithGCInfo("7", "Ada");
    second.startCommunicate();
    EXPECT_EQ(second.log, "7:Ada ");
}
