package com.sablewright.adsystemnative;

public class Offers extends Twin implements com.sablewright.adsystem.Offers.IOffers {
    public Offers(long listener) { super(listener); }

    private native void nativeOnOffersUpdate(long listener, int id, int type, int timeLeft, String data);
    private native void nativeOnOffersUpdateNext(long listener, int type, int timeUntilStart);
    private native void nativeOnOffersExpired(long listener);

    @Override public void OnOffersUpdate(int id, int type, int timeLeft, String data) {
        tell(listener -> nativeOnOffersUpdate(listener, id, type, timeLeft, data));
    }

    @Override public void OnOffersUpdateNext(int type, int timeUntilStart) {
        tell(listener -> nativeOnOffersUpdateNext(listener, type, timeUntilStart));
    }

    @Override public void OnOffersExpired() { tell(listener -> nativeOnOffersExpired(listener)); }
}
