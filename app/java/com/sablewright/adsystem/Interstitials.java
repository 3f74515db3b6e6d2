package com.sablewright.adsystem;

import java.util.Map;

/** Full-screen ads, which nobody sees. */
public class Interstitials extends AdModule<Interstitials.IInterstitials> {
    public interface IInterstitials {
        void OnInterstitialsLoadStarted(int provider);
        void OnInterstitialsLoadCompleted(int provider);
        void OnInterstitialsLoadFailed(int provider);
        void OnInterstitialsShow(int provider);
        void OnInterstitialsHide(int provider);
    }

    private static final int PROVIDER = 2;

    private volatile boolean loaded;

    public Interstitials(Communicator communicator, IInterstitials listener, Map<Integer, Object> parameters) { super(communicator, listener); }

    @Override void start() {
        tell(100, listener -> listener.OnInterstitialsLoadStarted(PROVIDER));
        later(500, () -> {
            loaded = isOnline();
            tell(listener -> {
                if (loaded) listener.OnInterstitialsLoadCompleted(PROVIDER);
                else listener.OnInterstitialsLoadFailed(PROVIDER);
            });
        });
    }

    public boolean Show() {
        note("Show");
        if (!loaded) return false;
        loaded = false;
        tell(100, listener -> listener.OnInterstitialsShow(PROVIDER));
        later(1000, () -> {
            tell(listener -> listener.OnInterstitialsHide(PROVIDER));
            start();
        });
        return true;
    }
}
