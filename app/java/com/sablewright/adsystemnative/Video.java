package com.sablewright.adsystemnative;

import java.util.Map;

public class Video extends Twin implements com.sablewright.adsystem.Video.IVideo {
    public Video(long listener) { super(listener); }

    private native void nativeOnVideoLoad(long listener, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoLoadFailed(long listener, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoOpen(long listener, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoOpenFailed(long listener, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoClose(long listener, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoReward(long listener, String currency, int points, String adUnit, Map<String, String> parameters);
    private native void nativeOnVideoImpressionSuccess(long listener, int provider, String text, Map<String, String> parameters);
    private native void nativeOnVideoProviderInitialized(long listener, int provider, Map<String, String> parameters);

    @Override public void OnVideoLoad(String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoLoad(listener, adUnit, parameters));
    }

    @Override public void OnVideoLoadFailed(String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoLoadFailed(listener, adUnit, parameters));
    }

    @Override public void OnVideoOpen(String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoOpen(listener, adUnit, parameters));
    }

    @Override public void OnVideoOpenFailed(String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoOpenFailed(listener, adUnit, parameters));
    }

    @Override public void OnVideoClose(String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoClose(listener, adUnit, parameters));
    }

    @Override public void OnVideoReward(String currency, int points, String adUnit, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoReward(listener, currency, points, adUnit, parameters));
    }

    @Override public void OnVideoImpressionSuccess(int provider, String text, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoImpressionSuccess(listener, provider, text, parameters));
    }

    @Override public void OnVideoProviderInitialized(int provider, Map<String, String> parameters) {
        tell(listener -> nativeOnVideoProviderInitialized(listener, provider, parameters));
    }
}
