#pragma once

// The offers that the server can switch on, by its numbers. Other numbers are offers that a link brings.
enum eServerOfferId : int {
    SOI_NONE = 0,
    SOI_INTERSTITIAL = 2000,
    SOI_FACEBOOK_SIGN_IN = 2010,
    SOI_FACEBOOK_LIKE_US = 2020,
    SOI_ENERGY_BANK = 2030,
    SOI_END_GAME = 2050,
    SOI_SEASON = 2060,
    SOI_INSTAGRAM_FOLLOW = 2080,
};

// How far the player is with one; saved as these numbers.
enum eServerOfferState : int { SOS_NOT_STARTED, SOS_UNLOCKED, SOS_LOGIN_ASKED, SOS_COMPLETED, SOS_REWARD_RECEIVED, SOS_NOT_AVAILABLE };

// Where a link that opened the game wants the player to be.
enum eInGameLink : int { IGL_NONE, IGL_SHOP, IGL_SHOP_HINT, IGL_INVALID_OFFER };

// What the sibling game has earned the player; saved as these numbers.
enum eEnergyBankRewardState : int { EBRS_NONE, EBRS_DOWNLOAD_PENDING, EBRS_DOWNLOAD_RECEIVED };
enum eEndGameRewardState : int { EGRS_NONE, EGRS_PLAY_PENDING, EGRS_DOWNLOAD_PENDING, EGRS_RECEIVED };
