package com.sablewright.adsystemnative;

public class SablewrightOfferwall extends Twin implements com.sablewright.adsystem.SablewrightOfferwall.ISablewrightOfferwall {
    public SablewrightOfferwall(long listener) { super(listener); }

    private native void nativeOnSablewrightOfferwallLoaded(long listener, int count);
    private native void nativeOnSablewrightOfferwallLoadFailed(long listener);

    @Override public void OnSablewrightOfferwallLoaded(int count) {
        tell(listener -> nativeOnSablewrightOfferwallLoaded(listener, count));
    }

    @Override public void OnSablewrightOfferwallLoadFailed() {
        tell(listener -> nativeOnSablewrightOfferwallLoadFailed(listener));
    }
}
