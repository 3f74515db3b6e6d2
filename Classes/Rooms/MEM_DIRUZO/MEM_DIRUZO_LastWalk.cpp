// The fourth act's way through the garden and the jungle, on which Diruzo leads Freddie to the old house.

#include "Classes/Locations/Island/LC_Backyard.h"
#include "Classes/Locations/Island/LC_Garden.h"
#include "Classes/Locations/Island/LC_Jungle.h"
#include "Classes/Locations/Island/LC_Ruins.h"
#include "Classes/Rooms/MEM_DIRUZO/DiruzoDeeds.h"
#include "Classes/Rooms/MemoryScene.h"

// Freddie has one dialog here, and has gone ahead when Diruzo comes again.
template <class Location> class FreddiesHalt : public MemoryScene<Location> {
protected:
    FreddiesHalt(const char* dialog, const char* idleDialog) : dialog_(dialog), idleDialog_(idleDialog) {}
    virtual bool isFreddieDue() const = 0;

private:
    bool hasTalked() const { return Location::after(dialog_ + "@END"); }

    void setUpScene() override {
        if (!this->isAct(4) || !isFreddieDue()) return;
        if (hasTalked()) return this->removeCharFromCurrentScene("CHAR_FREDDIE");
        if (this->isHere("CHAR_FREDDIE")) return;
        this->placeHere("CHAR_FREDDIE");
        this->loop("CHAR_FREDDIE", "idle");
    }

    void updateSceneDynamicState() override {
        if (this->isAct(4) && !hasTalked()) this->runStoryDialog(dialog_);
    }

    void onQVCharSATouched(const std::string& character, const std::string&) override {
        if (character == "CHAR_FREDDIE" && hasTalked()) this->runIdleDialog(idleDialog_);
    }

    std::string dialog_, idleDialog_;
};

class MEM_DIRUZO_Garden : public MemoryScene<LC_Garden> {};

class MEM_DIRUZO_Backyard : public FreddiesHalt<LC_Backyard> {
public:
    MEM_DIRUZO_Backyard() : FreddiesHalt("DLG_MEM5_D15", "DLG_MEM5_IDLE_FREDDIE_05") {}

private:
    bool isFreddieDue() const override { return diruzo::flashlightFetched; }
};

class MEM_DIRUZO_Jungle : public MemoryScene<LC_Jungle> {
    void setUpScene() override {
        if (isAct(4)) reportOnce("ACT_4_MUSIC_START");
    }
};

class MEM_DIRUZO_Ruins : public FreddiesHalt<LC_Ruins> {
public:
    MEM_DIRUZO_Ruins() : FreddiesHalt("DLG_MEM5_D16", "DLG_MEM5_IDLE_FREDDIE_06") {}

private:
    bool isFreddieDue() const override { return after("DLG_MEM5_D15@END"); }
};

const SceneLogic<MEM_DIRUZO_Garden> memDiruzoGarden{"GARDEN", {"MEM_DIRUZO"}};
const SceneLogic<MEM_DIRUZO_Backyard> memDiruzoBackyard{"BACKYARD", {"MEM_DIRUZO"}};
const SceneLogic<MEM_DIRUZO_Jungle> memDiruzoJungle{"JUNGLE", {"MEM_DIRUZO"}};
const SceneLogic<MEM_DIRUZO_Ruins> memDiruzoRuins{"RUINS", {"MEM_DIRUZO"}};
