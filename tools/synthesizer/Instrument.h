#pragma once

#include <string_view>
#include <vector>

constexpr int sampleRate = 22050;

// Something that can be struck, blown or rubbed.
struct Instrument {
    // One of the pure tones that its sound consists of.
    struct Partial {
        float ratio; // to the note's frequency
        float level;
        float fading; // seconds until a third is left; 0: it sounds as long as the note is held
    };

    std::string_view name;
    std::vector<Partial> partials; // none: it is made of wind
    float swelling;                // seconds that a note takes to begin, and a held one to end; a short one is at its loudest half way

    // Null for a name that nobody knows.
    static const Instrument* find(std::string_view name);
    // The samples of a note.
    std::vector<float> play(float frequency, float seconds) const;
};
