/*
 * Plays music and sounds through the sound manager for 60 frames and compares the calling thread's
 * time with that of loading one sample. The limit of 0.05 allows a twentieth of it. The files
 * written meanwhile go to a folder of their own, which is removed at the end.
 */
#include "bench-cases/Bench.h"

#include "corvel/audio/BSound.h"
#include "corvel/audio/BSoundManager.h"
#include "engine/files/Files.h"
#include "engine/host/Mixer.h"

#include <filesystem>

// What a scene's own thread spends on its sounds, beside decoding a single one: files and decoders are the others' work.
static const bench::Case sounds([] {
    const std::string home = (std::filesystem::temp_directory_path() / "tollmere-bench").string();
    engine::Files::get().setWritableFolder(home);
    engine::Mixer::get().followFrames();
    engine::java::start({.properties = {"callbacks=frames"}});

    BSoundManager manager;
    const auto playAndFree = [&] {
        manager.playBackgroundMusic("sounds/garden.ogg", 100, true, SMMC_1);
        for (int frame = 0; frame < 60; ++frame) {
            // The frame number serves as the volume, which climbs from 0 to 59.
            manager.setBackgroundMusicVolume(frame, SMMC_1);
            manager.playSound("sounds/night.ogg", true, frame, 1);
        }
        // Part of the measured work, so that freeing counts too.
        manager.freeSound("sounds/night.ogg");
    };
    const auto decode = [] {
        BSound sound;
        bench::use(sound.loadSample("sounds/night.ogg", 100, true, 1));
    };
    bench::compare("A second of music, a fade and 60 sounds, on the main thread", 0.05, playAndFree, decode);
    manager.stopBackgroundMusic(SMMC_1);
    std::filesystem::remove_all(home);
});
