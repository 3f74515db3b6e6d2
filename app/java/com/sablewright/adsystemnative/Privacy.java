package com.sablewright.adsystemnative;

public class Privacy extends Twin implements com.sablewright.adsystem.Privacy.IPrivacy {
    public Privacy(long listener) { super(listener); }

    private native void nativeOnGDPRConsentPopupClosed(long listener);

    @Override public void OnGDPRConsentPopupClosed() { tell(listener -> nativeOnGDPRConsentPopupClosed(listener)); }
}
