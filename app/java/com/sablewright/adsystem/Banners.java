package com.sablewright.adsystem;

import java.util.Map;

/** Banners, which nobody sees. */
public class Banners extends AdModule<Banners.IBanners> {
    public interface IBanners {
        void OnBannersOpen(int provider);
        void OnBannersClose(int provider);
        void OnBannersLoaded(int provider);
        void OnBannersLoadFailed(int provider);
    }

    private static final int PROVIDER = 2;

    private volatile boolean loaded;

    public Banners(Communicator communicator, IBanners listener, Map<Integer, Object> parameters) { super(communicator, listener); }

    @Override void start() {
        later(500, () -> {
            loaded = isOnline();
            tell(listener -> {
                if (loaded) listener.OnBannersLoaded(PROVIDER);
                else listener.OnBannersLoadFailed(PROVIDER);
            });
        });
    }

    public boolean AllowedToShow() { return loaded; }

    public void Show() {
        note("Show");
        if (loaded) tell(100, listener -> listener.OnBannersOpen(PROVIDER));
    }

    public void Hide() {
        note("Hide");
        if (loaded) tell(100, listener -> listener.OnBannersClose(PROVIDER));
    }
}
