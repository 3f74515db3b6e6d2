/*
 * Plain records for the phone's journal, map and camera, with no behaviour of their own. The
 * journal nests by value: a day holds its notes, a note its content units, a unit its photos, so
 * copying a day copies the whole tree.
 */
#pragma once

#include "engine/core/Color.h"

#include <cstdint>
#include <string>
#include <vector>

// --- The journal: days, their notes, what a note tells and shows.

struct sJournalNotePhotoInfo {
    std::string photoID, whiteBarStrID;
    float scale = 1, relativeXPos = 0;
};

struct sJournalNoteContentUnitInfo {
    std::string textStrID;
    std::vector<sJournalNotePhotoInfo> photos;
};

struct sJournalNoteInfo {
    std::string startStoryPoint, noteID, headerStrID;
    std::vector<sJournalNoteContentUnitInfo> content;
};

struct sJournalDayInfo {
    uint32_t dayNumber = 0;
    std::string nameStrID, shortNameStrID;
    std::vector<sJournalNoteInfo> notes;
};

// --- The map

struct sPhoneMapParams {
    // The two minimums are separate fields that merely share the default 0.3; setting one leaves
    // the other.
    float mapScaleMin = 0.3f, mapScaleMinAfterHavenUnlock = 0.3f, mapScaleDefault = 1;
    // The last 0 is the alpha: a colour that isn't set is wholly transparent, not black.
    engine::Color4F locationBackground{0, 0, 0, 0}, lockedLocationBackground{0, 0, 0, 0}, playersLocationBackground{0, 0, 0, 0};
    engine::Color4F lockSprite{0, 0, 0, 0}, unselectedLevelModifier{0, 0, 0, 0};
    float delayBeforeButtonsAnimationStart = 0, buttonsAnimationDuration = 0;
    float scrollStartOffsetRelativeLimit = 0;
};

// --- The camera

struct sPhoneCameraParams {
    float shutterResponseTime = 0.1f, backgroundMoveTime = 0.3f, nextPhotoFlyDelay = 0.1f, photoFlyTime = 0.4f;
};

enum ePhoneCameraTemplateType { PCTT_BLUR_LAYER, PCTT_SELECT_RECT };

struct sPhoneCameraCatcherInfo {
    std::string catcherName, receivedPhotoID, blurTemplateNodeName;
};

struct sPhoneCameraTemplateInfo {
    std::string id, receivedPhotoID, containerNodeName, notSmoothNodeName;
    ePhoneCameraTemplateType type = PCTT_BLUR_LAYER;
    std::vector<sPhoneCameraCatcherInfo> catchers;
};
