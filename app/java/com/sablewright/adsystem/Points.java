package com.sablewright.adsystem;

import corvel.desktop.Setting;

/** Gives points that the player earned outside the game, again and again until a listener takes them. */
public class Points extends AdModule<Points.IPoints> {
    public interface IPoints {
        boolean OnPointsReceived(String name, int count, int type);
    }

    public Points(Communicator communicator, IPoints listener) { super(communicator, listener); }

    @Override void start() {
        final int points = Setting.ADS_POINTS.number();
        if (points > 0) offer(points);
    }

    private void offer(int points) {
        tell(100, listener -> { if (!listener.OnPointsReceived("gift", points, 0)) offer(points); });
    }
}
