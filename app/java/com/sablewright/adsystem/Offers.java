package com.sablewright.adsystem;

import corvel.desktop.Setting;

/** One offer, if a setting describes it: announced, then there for a while, then over. Times are in seconds. */
public class Offers extends AdModule<Offers.IOffers> {
    public interface IOffers {
        void OnOffersUpdate(int id, int type, int timeLeft, String data);
        void OnOffersUpdateNext(int type, int timeUntilStart);
        void OnOffersExpired();
    }

    private static final int ID = 1, TYPE = 1, WAIT = 1, DURATION = 60;

    public Offers(Communicator communicator, IOffers listener) { super(communicator, listener); }

    @Override void start() {
        final String data = Setting.ADS_OFFER.text();
        if (data.isEmpty()) return;
        tell(0, listener -> listener.OnOffersUpdateNext(TYPE, WAIT));
        tell(WAIT * 1000, listener -> listener.OnOffersUpdate(ID, TYPE, DURATION, data));
        tell((WAIT + DURATION) * 1000, IOffers::OnOffersExpired);
    }
}
