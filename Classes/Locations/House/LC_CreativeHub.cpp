/*
 * Runs a projector whose tap plays the current slide's action, then moves on to the next slide.
 */
#include "Classes/Locations/House/LC_CreativeHub.h"

#include "Classes/Sessions/Scripts/Room.h"

void LC_CreativeHub::onLocationOpened() {
    // Without a slides node the amount stays 0, and each change returns to slide 1.
    if (const Node* slides = nodeOf("slides")) slidesAmount_ = static_cast<int>(slides->getChildren().size());
    stop("projector", "light");
    act("projector", "light");
    switchProjectorState(false);
}

void LC_CreativeHub::switchProjectorState(bool changingSlide) {
    changingSlide_ = changingSlide;
    setEnabled("cr_projector", !changingSlide);
    onProjectorChanged();
}

void LC_CreativeHub::onCatcherClickUp(Name catcher) {
    if (catcher != "cr_projector") return;
    // Turns the catcher off first, so no second tap can overlap the change.
    switchProjectorState(true);
    act("slides", "action" + std::to_string(slide_)).then([this] {
        // Three slides run 1, 2, 3, 1.
        slide_ = slide_ >= slidesAmount_ ? 1 : slide_ + 1;
        switchProjectorState(false);
    });
}

const SceneLogic<LC_CreativeHub> creativeHubLocation{"CREATIVE_HUB", {"DEFAULT"}};
