/*
 * Declares the interstitial module and the listener that hears what becomes of its ad. A game
 * overrides operations of the listener, creates the module with it and with parameters, and then
 * shows or hides either form. The reports come on Java's threads, so overrides have to guard what
 * they share with the rest of the game.
 */
#pragma once

#include "adsystem/JavaPeer.h"
#include "adsystem/Listener.h"

namespace adsystem {

// No values are named, but with int as the fixed underlying type each int is a valid value, so
// Java's codes pass through unchanged.
enum ESablewrightInterstitialButtons : int {};
enum ESablewrightInterstitialError : int {};
enum ESablewrightInterstitialRemoveReason : int {};

// Listener is a virtual base, so an object that implements several such interfaces still has one
// list of twins, with one entry for each interface.
class ISablewrightInterstitial : public virtual Listener {
public:
    ISablewrightInterstitial();
    // By now the overrider's part is destroyed, which is why its own destructor has to call
    // Release() first; this call then finds nothing left to do.
    virtual ~ISablewrightInterstitial() { Release(); }

    virtual void OnSablewrightInterstitialShow() {}
    virtual void OnSablewrightInterstitialClose(ESablewrightInterstitialButtons button) {}
    virtual void OnSablewrightInterstitialButtonPress(ESablewrightInterstitialButtons button) {}
    virtual void OnSablewrightInterstitialButtonWithError(ESablewrightInterstitialButtons button, ESablewrightInterstitialError error) {}
    virtual void OnSablewrightInterstitialReloaded() {}
    virtual void OnSablewrightInterstitialRemoved(ESablewrightInterstitialRemoveReason reason) {}
    // The bytes are a temporary made for this call. An override that needs them afterwards has to
    // copy them, not keep the reference.
    virtual void OnSablewrightInterstitialImageBitmapReady(const Bytes& bitmap, int width, int height) {}

    virtual void OnSablewrightInterstitialCustomShow() {}
    virtual void OnSablewrightInterstitialCustomClose(ESablewrightInterstitialButtons button) {}
    virtual void OnSablewrightInterstitialCustomButtonPress(ESablewrightInterstitialButtons button) {}
    virtual void OnSablewrightInterstitialCustomButtonWithError(ESablewrightInterstitialButtons button, ESablewrightInterstitialError error) {}
    virtual void OnSablewrightInterstitialCustomReloaded() {}
    virtual void OnSablewrightInterstitialCustomRemoved(ESablewrightInterstitialRemoveReason reason) {}
};

// A full-screen ad for another game of ours, with a reward for installing it. It has a plain and a custom form.
class SablewrightInterstitial : public ListenedModule {
public:
    SablewrightInterstitial(const Communicator& communicator, const ISablewrightInterstitial* listener, const Parameters& parameters);

    // Whether there was one to show.
    bool Show();
    bool ShowCustom();
    void Hide();
    void HideCustom();

    int GetInstallRewardCount() const;
    int GetInstallRewardType() const;
    std::string GetImageLink() const;
    std::string GetInstallLink() const;
    std::string GetText() const;
    // The listener gets it.
    void RequestImageBitmap() const;
    void SetButtonTexts(std::string_view first, std::string_view second);
};

} // namespace adsystem
