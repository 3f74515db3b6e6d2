package com.sablewright.adsystemnative;

public class Saves extends Twin implements com.sablewright.adsystem.Saves.ISaves {
    public Saves(long listener) { super(listener); }

    private native void nativeOnSavesModuleReady(long listener);
    private native void nativeOnPlayerConnect(long listener, String playerId);
    private native void nativeOnPlayerDisconnect(long listener);
    private native void nativeOnPlayerConnectionError(long listener);
    private native void nativeOnSavesConnectionError(long listener);
    private native void nativeOnSavesConflict(long listener, int conflict, byte[] data, int number, String text);
    private native void nativeOnSavesStateChanged(long listener, int state);

    @Override public void OnSavesModuleReady() { tell(listener -> nativeOnSavesModuleReady(listener)); }
    @Override public void OnPlayerConnect(String playerId) {
        tell(listener -> nativeOnPlayerConnect(listener, playerId));
    }

    @Override public void OnPlayerDisconnect() { tell(listener -> nativeOnPlayerDisconnect(listener)); }
    @Override public void OnPlayerConnectionError() { tell(listener -> nativeOnPlayerConnectionError(listener)); }
    @Override public void OnSavesConnectionError() { tell(listener -> nativeOnSavesConnectionError(listener)); }
    @Override public void OnSavesConflict(int conflict, byte[] data, int number, String text) {
        tell(listener -> nativeOnSavesConflict(listener, conflict, data, number, text));
    }

    @Override public void OnSavesStateChanged(int state) {
        tell(listener -> nativeOnSavesStateChanged(listener, state));
    }
}
