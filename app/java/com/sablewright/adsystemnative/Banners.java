package com.sablewright.adsystemnative;

public class Banners extends Twin implements com.sablewright.adsystem.Banners.IBanners {
    public Banners(long listener) { super(listener); }

    private native void nativeOnBannersOpen(long listener, int provider);
    private native void nativeOnBannersClose(long listener, int provider);
    private native void nativeOnBannersLoaded(long listener, int provider);
    private native void nativeOnBannersLoadFailed(long listener, int provider);

    @Override public void OnBannersOpen(int provider) { tell(listener -> nativeOnBannersOpen(listener, provider)); }
    @Override public void OnBannersClose(int provider) { tell(listener -> nativeOnBannersClose(listener, provider)); }
    @Override public void OnBannersLoaded(int provider) { tell(listener -> nativeOnBannersLoaded(listener, provider)); }
    @Override public void OnBannersLoadFailed(int provider) {
        tell(listener -> nativeOnBannersLoadFailed(listener, provider));
    }
}
