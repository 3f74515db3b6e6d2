package com.sablewright.adsystemnative;

public class Interstitials extends Twin implements com.sablewright.adsystem.Interstitials.IInterstitials {
    public Interstitials(long listener) { super(listener); }

    private native void nativeOnInterstitialsLoadStarted(long listener, int provider);
    private native void nativeOnInterstitialsLoadCompleted(long listener, int provider);
    private native void nativeOnInterstitialsLoadFailed(long listener, int provider);
    private native void nativeOnInterstitialsShow(long listener, int provider);
    private native void nativeOnInterstitialsHide(long listener, int provider);

    @Override public void OnInterstitialsLoadStarted(int provider) {
        tell(listener -> nativeOnInterstitialsLoadStarted(listener, provider));
    }

    @Override public void OnInterstitialsLoadCompleted(int provider) {
        tell(listener -> nativeOnInterstitialsLoadCompleted(listener, provider));
    }

    @Override public void OnInterstitialsLoadFailed(int provider) {
        tell(listener -> nativeOnInterstitialsLoadFailed(listener, provider));
    }

    @Override public void OnInterstitialsShow(int provider) {
        tell(listener -> nativeOnInterstitialsShow(listener, provider));
    }

    @Override public void OnInterstitialsHide(int provider) {
        tell(listener -> nativeOnInterstitialsHide(listener, provider));
    }
}
