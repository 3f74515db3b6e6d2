package com.sablewright.adsystem;

import corvel.desktop.Setting;

/** What the player has agreed to. */
public class Privacy extends AdModule<Privacy.IPrivacy> {
    public interface IPrivacy {
        void OnGDPRConsentPopupClosed();
    }

    public enum EGDPRConsentStatus {
        UNKNOWN, REFUSED, GIVEN;

        public int GetCode() { return ordinal(); }
    }

    /** The ads that may be shown. */
    public enum EGoogleAdsConfiguration {
        PERSONAL, GENERAL, NONE;

        public int GetCode() { return ordinal(); }
    }

    private volatile EGDPRConsentStatus status = EGDPRConsentStatus.UNKNOWN;

    Privacy() { super(null); }

    public void AddListener(IPrivacy listener, boolean flag) { listen(listener); }

    public void RequestGDPRConsentPopup() {
        note("RequestGDPRConsentPopup");
        askPlayer();
    }

    public void ShowGDPROptionsPopup() {
        note("ShowGDPROptionsPopup");
        askPlayer();
    }

    private void askPlayer() {
        later(300, () -> {
            status = Setting.ADS_CONSENT.isOn() ? EGDPRConsentStatus.GIVEN : EGDPRConsentStatus.REFUSED;
            tell(IPrivacy::OnGDPRConsentPopupClosed);
        });
    }

    public EGDPRConsentStatus GetGDPRConsentStatus() { return status; }

    public EGoogleAdsConfiguration GetGoogleAdsConfiguration() {
        return status == EGDPRConsentStatus.GIVEN ? EGoogleAdsConfiguration.PERSONAL : EGoogleAdsConfiguration.NONE;
    }
}
