#pragma once

#include "Classes/Data/SlotMachineInfo.h"

#include <map>

// The chance in the slot machine: draws a zone, a mode or a modifier by its weight, from those that the player had when it was made.
class SlotMachineSimulator {
public:
    struct sMachineSlot {
        std::string slotId;
        int slotWeight = 0;
        int rollCount = 0, repeatCount = 0; // of a simulation: in all, and in a row
        bool isAvailable = false;
    };
    using Reel = std::vector<sMachineSlot>;

    SlotMachineSimulator() { reinit(); }
    void reinit();

    // "6_7_10_11", "pairs", "2time_mirror" or "regular"; empty where there is nothing to draw.
    std::string getRandomSlotID(eSlotBarId bar);
    static std::string getReelIDFromSlotBar(eSlotBarId bar);

    // For whoever tunes the weights: rolls each reel so often, and leaves the counts in it.
    void runDebugSimulation(int rolls);

private:
    void initModsReel();
    void initZonesReel();
    void initModifiersReel();
    // -1 where nothing is available.
    static int getRandomSlotIndex(const Reel& reel);
    static void processRolledIndex(Reel& reel, int index);

    std::map<std::string, Reel> reels_;
    std::string difficultyId_;
};
