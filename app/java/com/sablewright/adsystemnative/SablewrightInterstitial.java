package com.sablewright.adsystemnative;

public class SablewrightInterstitial extends Twin implements com.sablewright.adsystem.SablewrightInterstitial.ISablewrightInterstitial {
    public SablewrightInterstitial(long listener) { super(listener); }

    private native void nativeOnSablewrightInterstitialShow(long listener);
    private native void nativeOnSablewrightInterstitialClose(long listener, int button);
    private native void nativeOnSablewrightInterstitialButtonPress(long listener, int button);
    private native void nativeOnSablewrightInterstitialButtonWithError(long listener, int button, int error);
    private native void nativeOnSablewrightInterstitialReloaded(long listener);
    private native void nativeOnSablewrightInterstitialRemoved(long listener, int reason);
    private native void nativeOnSablewrightInterstitialImageBitmapReady(long listener, byte[] bitmap, int width, int height);
    private native void nativeOnSablewrightInterstitialCustomShow(long listener);
    private native void nativeOnSablewrightInterstitialCustomClose(long listener, int button);
    private native void nativeOnSablewrightInterstitialCustomButtonPress(long listener, int button);
    private native void nativeOnSablewrightInterstitialCustomButtonWithError(long listener, int button, int error);
    private native void nativeOnSablewrightInterstitialCustomReloaded(long listener);
    private native void nativeOnSablewrightInterstitialCustomRemoved(long listener, int reason);

    @Override public void OnSablewrightInterstitialShow() {
        tell(listener -> nativeOnSablewrightInterstitialShow(listener));
    }

    @Override public void OnSablewrightInterstitialClose(int button) {
        tell(listener -> nativeOnSablewrightInterstitialClose(listener, button));
    }

    @Override public void OnSablewrightInterstitialButtonPress(int button) {
        tell(listener -> nativeOnSablewrightInterstitialButtonPress(listener, button));
    }

    @Override public void OnSablewrightInterstitialButtonWithError(int button, int error) {
        tell(listener -> nativeOnSablewrightInterstitialButtonWithError(listener, button, error));
    }

    @Override public void OnSablewrightInterstitialReloaded() {
        tell(listener -> nativeOnSablewrightInterstitialReloaded(listener));
    }

    @Override public void OnSablewrightInterstitialRemoved(int reason) {
        tell(listener -> nativeOnSablewrightInterstitialRemoved(listener, reason));
    }

    @Override public void OnSablewrightInterstitialImageBitmapReady(byte[] bitmap, int width, int height) {
        tell(listener -> nativeOnSablewrightInterstitialImageBitmapReady(listener, bitmap, width, height));
    }

    @Override public void OnSablewrightInterstitialCustomShow() {
        tell(listener -> nativeOnSablewrightInterstitialCustomShow(listener));
    }

    @Override public void OnSablewrightInterstitialCustomClose(int button) {
        tell(listener -> nativeOnSablewrightInterstitialCustomClose(listener, button));
    }

    @Override public void OnSablewrightInterstitialCustomButtonPress(int button) {
        tell(listener -> nativeOnSablewrightInterstitialCustomButtonPress(listener, button));
    }

    @Override public void OnSablewrightInterstitialCustomButtonWithError(int button, int error) {
        tell(listener -> nativeOnSablewrightInterstitialCustomButtonWithError(listener, button, error));
    }

    @Override public void OnSablewrightInterstitialCustomReloaded() {
        tell(listener -> nativeOnSablewrightInterstitialCustomReloaded(listener));
    }

    @Override public void OnSablewrightInterstitialCustomRemoved(int reason) {
        tell(listener -> nativeOnSablewrightInterstitialCustomRemoved(listener, reason));
    }
}
