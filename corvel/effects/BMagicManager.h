#pragma once

#include "corvel/effects/BMagicDevice.h"
#include "corvel/effects/BMagicEmitter.h"

#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <vector>

// The particle effects of all files that were loaded. Each keeps one emitter of every effect as a model, of which
// nodes take duplicates, and knows how many there are.
class BMagicManager {
public:
    BMagicManager();
    virtual ~BMagicManager();

    // --- Files (.ptc). They stay open, for their pictures, until closed; their emitters stay after that.
    bool isPtcFileLoaded(const std::string& path) const { return uses_.contains(path); }
    // Answers the open file, 0 with a log line where there is none or it is damaged.
    int loadEmittersFromFile(const std::string& path);
    int loadEmittersFromFileInMemory(std::string bytes) { return load(std::move(bytes), {}); }
    // Every file of the list. They lie wherever the search paths lead.
    void loadAllEmitters(const std::vector<std::string>& paths);
    bool closeFile(int file);
    void closeFiles();

    // --- Emitters. Null where there is none.
    BMagicEmitter* getEmitter(int handle) const;
    // Handles in the order of loading, 0 behind the last.
    int getFirstEmitter() const;
    int getNextEmitter(int handle) const;
    // The first that was loaded, from any file unless one is named.
    BMagicEmitter* getEmitterByName(const std::string& name, const std::string& path = {}) const;
    BMagicEmitter* getFirstPtcEmitter(const std::string& path) const;
    // In ascending order.
    std::vector<std::string> getEmittersNamesForPtcFile(const std::string& path) const;
    // How many there are, the model included.
    int getUseCount(const std::string& path, const std::string& name) const;

    // Answers the new one's handle, 0 for an unknown handle.
    int duplicateEmitter(int handle);
    // Models are there for their file's lifetime: deleting one is reported unless the check is skipped.
    bool deleteEmitter(int handle, bool skipCheck);
    // Forgets the files of which only the models are left.
    void removeUnusedEmitters();

    // Brings an effect that has been playing for a while when it comes to sight to that state. It is worked out once
    // for all its duplicates.
    void loadStartingParticles(int handle);
    // Gives new effects room in the atlases.
    void refreshAtlas();
    // Makes all atlases anew, for when their textures were lost. Not while a frame is being drawn.
    void restoreAtlas();
    BMagicDevice& getDevice() { return device_; }

    // --- All effects at once, for those who show them without nodes. Times are milliseconds.
    // By how much an effect goes on when so much time has passed: after a long pause it stays about where it was.
    static double getStep(double passed) { return passed > 500 ? 0.01 : passed; }
    void update(double milliseconds);
    // By the time since the last call. Answers how many calls there were a second lately.
    int updateByTimer();
    // Answers how many particles there are to see.
    int render(float globalZ, engine::Renderer& renderer);
    void stop();

protected:
    // What the kit tells of single particles during an update.
    virtual void EventCreation(const engine::MagicEvent&) {}
    virtual void EventDestruction(const engine::MagicEvent&) {}
    virtual void EventExistence(const engine::MagicEvent&) {}
    virtual void EventCollision(const engine::MagicEvent&) {}
    virtual void EventMagnetism(const engine::MagicEvent&) {}

private:
    struct MP_PTC {
        int file = 0, stream = 0;
        std::string bytes;
    };
    int load(std::string bytes, const std::string& path);
    void loadFolder(int file, const std::string& folder, const std::string& path);
    void loadEmitter(int file, const std::string& name, const std::string& path);
    static void close(const MP_PTC& file);

    BMagicDevice device_;
    std::vector<std::unique_ptr<BMagicEmitter>> emitters_; // in the order of loading
    std::map<std::string, std::map<std::string, int>> uses_; // of each effect of each file
    std::vector<MP_PTC> files_;
    std::vector<int> withoutAtlas_;
    std::chrono::steady_clock::time_point lastUpdate_, rateStart_;
    int rate_ = 0, callsSinceRate_ = 0;
    std::map<int, int> startingParticles_; // streams, by what duplicates have in common
};
