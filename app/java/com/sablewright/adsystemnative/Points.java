package com.sablewright.adsystemnative;

public class Points extends Twin implements com.sablewright.adsystem.Points.IPoints {
    public Points(long listener) { super(listener); }

    private native boolean nativeOnPointsReceived(long listener, String name, int count, int type);

    @Override public boolean OnPointsReceived(String name, int count, int type) {
        return ask(listener -> nativeOnPointsReceived(listener, name, count, type));
    }
}
