package com.sablewright.adsystemnative;

public class Offerwalls extends Twin implements com.sablewright.adsystem.Offerwalls.IOfferwalls {
    public Offerwalls(long listener) { super(listener); }

    private native void nativeOnOfferwallsShow(long listener, int provider);
    private native void nativeOnOfferwallsHide(long listener, int provider);
    private native void nativeOnOfferwallsPointsReceived(long listener, int provider, int points);

    @Override public void OnOfferwallsShow(int provider) {
        tell(listener -> nativeOnOfferwallsShow(listener, provider));
    }

    @Override public void OnOfferwallsHide(int provider) {
        tell(listener -> nativeOnOfferwallsHide(listener, provider));
    }

    @Override public void OnOfferwallsPointsReceived(int provider, int points) {
        tell(listener -> nativeOnOfferwallsPointsReceived(listener, provider, points));
    }
}
