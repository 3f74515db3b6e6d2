package com.sablewright.adsystem;

import java.util.Map;

/** Tasks that ad networks give points for. The player does one at each visit. */
public class Offerwalls extends AdModule<Offerwalls.IOfferwalls> {
    public interface IOfferwalls {
        void OnOfferwallsShow(int provider);
        void OnOfferwallsHide(int provider);
        void OnOfferwallsPointsReceived(int provider, int points);
    }

    private static final int PROVIDER = 2;

    public Offerwalls(Communicator communicator, IOfferwalls listener, Map<Integer, Object> parameters) { super(communicator, listener); }

    public boolean Show() {
        note("Show");
        if (!isOnline()) return false;
        tell(100, listener -> listener.OnOfferwallsShow(PROVIDER));
        tell(1000, listener -> {
            listener.OnOfferwallsPointsReceived(PROVIDER, 5);
            listener.OnOfferwallsHide(PROVIDER);
        });
        return true;
    }
}
