#pragma once

#include "corvel/value/BValue.h"

#include <map>
#include <string>

enum eServerType { SRV_OTHER, SRV_LOCALHOST, SRV_DEVELOPMENT, SRV_STAGING, SRV_PRODUCTION };

struct sServerInfo {
    std::string domain;
    int port = 8080;
    bool secure = true;
};

// For links that tell the attribution service where the player came from.
struct sAdjSettings {
    std::string adjToken, adjCampaign, adjAdgroup, adjCreativeEb, adjCreativeEgi;
};

struct sCrossPromoMericsCampId {
    std::string crsprmCampEbDownloadZuq, crsprmCampEbDownloadQmr, crsprmCampEbClaimDownload, crsprmCampEbClaimLaunch;
    std::string crsprmCampEgiPlay, crsprmCampEgiPlayReward, crsprmCampEgiDownload;
};

// The game's tuning, from "data/main_config.json". A field is named after its key there; times are seconds,
// easing factors rates. EB is the energy bank, EGI the invitation at the end of the game, ZUQ the sibling game.
struct sGameMainInfo {
    std::map<eServerType, sServerInfo> servers;
    eServerType serverToConnect = SRV_PRODUCTION;
    BValue::Map otherInfo;

    // Hints
    float hintReloadTime = 1;
    int minHintsAmountToShowAd = 2; // with more hints than this there is no ad for one
    int adsAmountToReceiveHint = 3;

    // Scenes and their close-ups. (*) has a key for each class of screen.
    float sessionParallaxSensitive = 1; // *
    float parallaxBezierRelativeSpeed = 0.39f;
    float sceneCurtainFontSize = 1;
    float sceneAppearanceTime = 0.51f; // no key sets it
    float sceneScrollingSpeed = 1.1f;  // *
    float hoSceneScalingSpeed = 2.5f;
    float cuAppearanceTime = 0.4f, cuFastCloseTime = 0.2f;
    float cuAppearanceScaleScene = 1;                                   // *
    float miniCuHoHorizontalOffset = 0, miniCuLcHorizontalOffset = 0;   // *
    float miniCuHoOffsetTop = 0, miniCuHoOffsetBottom = 0;
    float hintZoneHorizontalOffset = 0; // *, in design units
    float hoFreezeTimeForMisclicking = 0, hoFreezeFreezingTime = 0, hoMemFreezeFreezingTime = 0;
    int hoFreezeMaxMisclickingCount = 3;

    // Teleports
    float fadeTeleportArrowTime = 0.35f, hideTeleportInfoTime = 0.35f;
    float showTeleportNameTime = 1.5f, fadeTeleportNameTime = 2;

    // The inventory and what flies there
    float invBarScrollOrDragOffsetLimitRelative = 0, invBarScaleCell = 0;
    float invItemMaxFlyDuration = 1;
    engine::Vec2 itemDragRoffsets;   // *, of a dragged item from the finger
    float closeupItemUseDelay = 0.5f; // no key sets it
    float energyFlyDuration = 0, energyFlyDelayMin = 0, energyFlyDelayMax = 0, energyFlyEasingFactor = 1;
    float burstEnergyFlyDuration = 0, burstEnergyFlyDelayMin = 0, burstEnergyFlyDelayMax = 0, burstEnergyFlyEasingFactor = 1;
    float tokenFlyDuration = 0, tokenFlyEasingFactor = 0, tokenFlyCurvatureFactor = 0, tokenFadeDuration = 0;
    float collectibleParticlesMoveSpeed = 0, collectibleParticlesMinFlyDuration = 0, collectibleParticlesMaxFlyDuration = 0;
    float menuButtonScaleOnTakeCollectible = 0, menuButtonDownscaleDurationOnTakeCollectible = 0;

    // The HUD and the windows
    float guiButtonHintActivationFadeInTime = 0.1f, guiButtonHintActivationFadeOutTime = 0.1f, guiButtonHintActivationShowTime = 0.9f;
    unsigned guiButtonTimeBoosterFillOpacity = 0; // to 255
    float sofferWindowDelay = 0, mainGuiPopupsHandleDelay = 0;
    float achBadgeDelayForQuestPanel = 1, storyPopupShowDelayForQuestPanel = 1;
    float qvScrollViewAccelerationRate = 0, qvScrollViewMaxAcceleration = 0;
    float qvScrollViewDecelerationTime = 0, qvScrollViewTouchTimeThreshold = 0;
    float qaaChessBoardDefaultShowTime = 0;

    // Black-bar texts in locations, and in mini-games and hidden-object scenes
    float bbtLcFadeInTime = 0, bbtLcFadeOutTime = 0, bbtLcMinShowTime = 0;
    float bbtMgHoFadeInTime = 0, bbtMgHoFadeOutTime = 0, bbtMgHoMinShowTime = 0;

    // The phone's journal
    float phoneJournalMinimalSwipeDistance = 0, phoneJournalTimeToUseShortDistance = 0;
    float phoneJournalChangePhotoDistance = 0, phoneJournalChangePhotoShortDistance = 0; // *
    float phoneJournalGapBetweenNotes = 0, phoneJournalGapBetweenPhotos = 0, phoneJournalGapBeforePhoto = 0;
    float phoneJournalGapAfterHeader = 0, phoneJournalLastGap = 0;
    float phoneJournalNoteLeftRoffset = 0, phoneJournalNoteSeparatorRoffsetY = 0;
    float phoneJournalNoteTextHeightCoef = 0, phoneJournalLblMagicRcoef = 0, phoneJournalBtnDayClickedColorCoef = 0;

    // Dialogs and cutscenes
    float dialogContentFadeTime = 0.35f, dialogButtonFillTime = 1, dialogButtonClearTime = 0.7f;
    float dialogBoxPosY = 0; // *, in design units
    int dialogHistorySpeechesCount = 0;
    float dialogHistoryMinSwipeDistance = 0; // *, in design units
    float lastBubbleLockTime = 1;
    float delayBeforeCsStart = 0, csFadeOutDuration = 0.25f;
    std::string musicFadeInType, musicFadeOutType; // "EXPONENTIAL" or linear
    float globalDialoguesDelay = 0, minimalDialoguesPlayTime = 0;
    float lettersReadPerSecond = 0; // nobody waits for readers where it is 0
    float globalComicsFrameDelayAfterVo = 0, globalComicsFrameDelayWithoutVo = 0, globalComicsDelayForInfAnimation = 0, maxComicLength = 0;
    bool autoPlayDialoguesDefault = false, autoPlayComicsDefault = false, autoPlayPopupEnabled = false; // by the server

    // The invitation at the end, and links to the sibling game
    int endGamePopupDayInterval = 0, zuqLastPlayedDayInterval = 0;
    std::string zuqEgiDownloadDeeplink, zuqEgiPlayRewardDeeplink, zuqEgiPlayNoRewardDeeplink;
    std::string zuqEbDownloadRewardDeeplink, zuqEbClaimDeeplink;
    sAdjSettings adjSettings;
    sCrossPromoMericsCampId crossPromoCampIds;

    // Privacy and updates
    std::string privacyPolicyUrl, privacyPolicyTitleStrId, privacyPolicyMessageStrId, privacyPolicyLinkBtnStrId, privacyPolicyOkBtnStrId;
    std::string forcedUpdateUrlAndroid, forcedUpdateTitleStrId, forcedUpdateMessageStrId, forcedUpdateLinkBtnStrId;
    std::string softUpdateTitleStrId, softUpdateMessageStrId, softUpdateLinkBtnYesStrId, softUpdateLinkBtnNoStrId;

    // Animals and birds that turn up by chance
    float randomAnimalsSpawnProbability = 0, randomAnimalsGeneratorDelayBetweenAnimations = 0;
    float randomBirdsSpawnProbability = 0, randomBirdsSpawnDelay = 0, randomBirdsDelayBeforeAnimMin = 0, randomBirdsDelayBeforeAnimMax = 0;
    int randomBirdsMaxCyclesCount = 0;

    // The reward of a memory: "in", "inout", anything else eases out
    std::string memShardEaseTypeScaleIn, memShardEaseTypeScaleOut;
    float memShardEaseRateScaleIn = 0, memShardEaseRateScaleOut = 0, memShardBlackoutDuration = 0;
};
