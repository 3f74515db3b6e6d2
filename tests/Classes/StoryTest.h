#pragma once

#include "Classes/Profile/PlayerProfile.h"
#include "Classes/Story/StoryLine.h"
#include "Classes/Story/StoryPointDistributeHandler.h"
#include "tests/Classes/ProgressForTests.h"
#include "tests/corvel/FrameworkTest.h"

#include <set>

// A link of the story's chain that holds the points it is told to.
struct Holder : StoryPointDistributeHandler {
    explicit Holder(int rank, std::set<std::string> points = {}) : priority(rank), holds(std::move(points)) {
        StoryLine::getInstance().pushDistributeSPHandlerToChain(this);
    }
    ~Holder() override { StoryLine::getInstance().removeDistributeSPHandlerFromChain(this); }
    int getPriority() override { return priority; }
    bool isStoryPointDelayed(const std::string& point) override {
        if (onAsked) onAsked();
        return holds.contains(point);
    }

    int priority;
    std::set<std::string> holds;
    std::function<void()> onAsked;
};

// The game's story line, empty, in the first chapter, with a server in memory and a chain that holds nothing back.
class StoryTest : public FrameworkTest, private ProfileSurroundings {
protected:
    struct Server : ProgressForTests {
        void setNewDataRecordedToTag(const std::string& tag) override { asked += "resend " + tag + " "; }
        void addSaveFlagToClearOnServer(const std::string& tag) override { asked += "clear " + tag + " "; }
        std::string asked;
    };

    StoryTest() {
        profile.setSurroundings(this);
        profile.setCurrentChapter("CH1");
        story.reset();
    }
    ~StoryTest() override { profile.setSurroundings(nullptr); }

    ServerCommunicator* getServerCommunicator() override { return &server; }

    Server server;
    PlayerProfile& profile = PlayerProfile::getInstance();
    StoryLine& story = StoryLine::getInstance();
    Holder lastLink{0};
};
