#pragma once

#include "corvel/particles/BMagicDevice.h"
#include "corvel/particles/MP_Copy.h"
#include "corvel/particles/MP_PTC.h"

#include <algorithm>
#include <map>

// How the particle kit is to work.
struct sMagicSettings {
    std::array<bool, engine::Magic_StateKinds> renderStates = onlyThese(); // that the device is told
    bool optimisation = true; // only when they change
    int axis = 4;
    int interpolation = 1;    // 1 on, 2 off, 0 as the file says
    int positionMode = 2;     // whether living particles come along: 0 no, 1 yes, 2 as the file says
    int atlasWidth = 1024, atlasHeight = 1024, atlasStep = 1;
    float startingScale = 1, scaleStep = 0.1f; // of pictures in atlases
    bool copyMode = true; // emitters of one kind share what they come to sight with

private:
    static constexpr std::array<bool, engine::Magic_StateKinds> onlyThese() {
        std::array<bool, engine::Magic_StateKinds> told{};
        for (const int kind : {engine::Magic_StateBlending, engine::Magic_StateTexture, engine::Magic_StateAddressU,
                               engine::Magic_StateAddressV, engine::Magic_StateDepthTest, engine::Magic_StateDepthWrite}) told[kind] = true;
        return told;
    }
};

// The particle effects of all files that were loaded. Each keeps one emitter of every effect as a model, of which
// nodes take duplicates, and knows how many there are.
class BMagicManager {
public:
    BMagicManager();
    virtual ~BMagicManager();
    // For another platform or other settings than the usual; before any file is loaded.
    void initialization(std::unique_ptr<BMagicPlatform> platform, const sMagicSettings& settings);
    // Gives everything up.
    virtual void destroy();

    // --- Files (.ptc). They stay open, for their pictures, until closed; their emitters stay after that.
    bool isPtcFileLoaded(const std::string& path) const { return uses_.contains(path); }
    // Answers the open file, 0 with a log line where there is none or it is damaged.
    int loadEmittersFromFile(const std::string& path);
    int loadEmittersFromFileInMemory(MP_FILE_DATA bytes);
    // Those of all files that the platform lists.
    void loadAllEmitters();
    int openPTC(const std::string& path) { return platform_->OpenPTC(*this, path); }
    void addPTC(std::unique_ptr<MP_PTC> file) { files_.push_back(std::move(file)); }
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

    // --- What effects come to sight with that have been playing for a while by then
    bool isCopyMode() const { return settings_.copyMode; }
    MP_Copy* addCopy(int emitter);
    // Null for effects of which there is none, or none to share.
    MP_Copy* findCopy(int emitterID) const;
    void deleteCopy(MP_Copy* copy);

    // --- Atlases
    // Gives new effects room in them.
    void refreshAtlas();
    // Makes all of them anew, for when their textures were lost.
    void restoreAtlas();
    const std::vector<std::unique_ptr<BMagicAtlas>>& getAtlases() const { return atlases_; }
    BMagicAtlas* getAtlas(int index) const { return index >= 0 && index < static_cast<int>(atlases_.size()) ? atlases_[index].get() : nullptr; }

    BMagicDevice& getDevice() { return device_; }

    // --- All effects at once, for those who show them without nodes. Times are milliseconds.
    // By how much an effect goes on when so much time has passed: after a long pause it stays about where it was.
    static double getStep(double passed) { return passed > 500 ? 0.01 : passed; }
    void update(double milliseconds);
    // By the time since the last call. Answers how many calls there were a second lately.
    int updateByTimer();
    // Draws at once. Answers how many particles there are to see.
    int render();
    void stop();

    // --- The platform's
    double getTick() const { return platform_->GetTick(); }
    std::string getPathToTemp() const { return platform_->GetPathToTemp(); }
    std::string getPathToPTC() const { return {}; }     // names lead there by themselves
    std::string getPathToTexture() const { return {}; }
    std::string getFirstFile() { return platform_->GetFirstFile(); }
    std::string getNextFile() { return platform_->GetNextFile(); }
    bool loadFile(const std::string& path, MP_FILE_DATA& data) const { return platform_->LoadFile(path, data); }
    bool saveFile(const std::string& path, std::string_view bytes) { return platform_->SaveFile(path, bytes); }
    bool removeFile(const std::string& path) { return platform_->RemoveFile(path); }
    std::string wchar_to_utf8(std::u32string_view text) const { return platform_->wchar_to_utf8(text); }
    std::u32string utf8_to_wchar(std::string_view text) const { return platform_->utf8_to_wchar(text); }

protected:
    // What the kit tells of single particles during an update.
    virtual void EventCreation(const engine::MagicEvent&) {}
    virtual void EventDestruction(const engine::MagicEvent&) {}
    virtual void EventExistence(const engine::MagicEvent&) {}
    virtual void EventCollision(const engine::MagicEvent&) {}
    virtual void EventMagnetism(const engine::MagicEvent&) {}

private:
    auto find(int handle) const { return std::ranges::find(emitters_, handle, &BMagicEmitter::getHandle); }
    void loadFolder(int file, const std::string& folder, const std::string& path);
    BMagicEmitter* loadEmitter(int file, const std::string& name, const std::string& path);
    void changeAtlases();

    sMagicSettings settings_;
    std::unique_ptr<BMagicPlatform> platform_;
    BMagicDevice device_;
    std::vector<std::unique_ptr<BMagicAtlas>> atlases_; // numbered as the kit does
    std::vector<std::unique_ptr<MP_Copy>> copies_;
    std::vector<std::unique_ptr<BMagicEmitter>> emitters_; // in the order of loading
    std::map<std::string, std::map<std::string, int>> uses_; // of each effect of each file
    std::vector<std::unique_ptr<MP_PTC>> files_;
    std::vector<int> withoutAtlas_;
    double lastUpdate_ = 0, rateStart_ = 0;
    int rate_ = 0, callsSinceRate_ = 0;
};
