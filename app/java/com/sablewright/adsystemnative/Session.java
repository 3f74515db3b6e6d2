package com.sablewright.adsystemnative;

public class Session extends Twin implements com.sablewright.adsystem.Session.Listener {
    public Session(long listener) { super(listener); }

    private native void nativeOnSessionUpdatedWithUserData(long listener, String text, long userData);
    private native void nativeOnSessionFailedWithUserData(long listener, String text, long userData);
    private native void nativeOnSessionCanceledWithUserData(long listener, long userData);

    @Override public void OnSessionUpdated(String text, Object userData) {
        tell(listener -> nativeOnSessionUpdatedWithUserData(listener, text, (Long) userData));
    }

    @Override public void OnSessionFailed(String text, Object userData) {
        tell(listener -> nativeOnSessionFailedWithUserData(listener, text, (Long) userData));
    }

    @Override public void OnSessionCanceled(Object userData) {
        tell(listener -> nativeOnSessionCanceledWithUserData(listener, (Long) userData));
    }
}
