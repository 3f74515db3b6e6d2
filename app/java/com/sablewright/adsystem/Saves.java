package com.sablewright.adsystem;

import corvel.desktop.Device;
import corvel.desktop.Setting;
import java.nio.charset.StandardCharsets;

/** One saved game, kept as long as the module. With the setting for it, another device has saved as well. */
public class Saves extends AdModule<Saves.ISaves> {
    public interface ISaves {
        void OnSavesModuleReady();
        void OnPlayerConnect(String playerId);
        void OnPlayerDisconnect();
        void OnPlayerConnectionError();
        void OnSavesConnectionError();
        void OnSavesConflict(int conflict, byte[] data, int number, String text);
        void OnSavesStateChanged(int state);
    }

    private static final int SAVED = 0, PENDING = 1;
    private static final int CONFLICT = 1;

    private String player;
    private byte[] data;
    private boolean savePending, conflictPending;
    private long timestamp;

    public Saves(Communicator communicator, ISaves listener) { super(communicator, listener); }

    @Override void start() { tell(100, ISaves::OnSavesModuleReady); }

    public synchronized boolean IsPlayerSet() { return player != null; }
    public synchronized boolean IsConflictPending() { return conflictPending; }
    public synchronized boolean IsSavePending() { return savePending; }

    public void SetPlayerId(String id) {
        note("SetPlayerId", id);
        later(200, () -> {
            if (!isOnline()) {
                tell(ISaves::OnPlayerConnectionError);
                return;
            }
            final boolean conflict = Setting.ADS_SAVE_CONFLICT.isOn();
            synchronized (this) {
                player = id;
                conflictPending = conflict;
            }
            tell(listener -> listener.OnPlayerConnect(id));
            final byte[] other = "saved elsewhere".getBytes(StandardCharsets.UTF_8);
            if (conflict) tell(listener -> listener.OnSavesConflict(CONFLICT, other, 1, "Another device"));
        });
    }

    public void UnsetPlayerId() {
        note("UnsetPlayerId");
        synchronized (this) {
            player = null;
        }
        tell(0, ISaves::OnPlayerDisconnect);
    }

    public synchronized byte[] Read() { return data; }

    public void Write(byte[] data) {
        note("Write", data.length);
        keep(data);
    }

    public void ResolveConflict(int conflict, byte[] data, boolean first, boolean second) {
        note("ResolveConflict", conflict, data.length, first, second);
        synchronized (this) {
            if (conflict == CONFLICT) conflictPending = false;
        }
        keep(data);
    }

    private void keep(byte[] data) {
        synchronized (this) {
            this.data = data;
            savePending = true;
        }
        tell(0, listener -> listener.OnSavesStateChanged(PENDING));
    }

    public void Flush() {
        note("Flush");
        later(200, () -> {
            if (!isOnline()) {
                tell(ISaves::OnSavesConnectionError);
                return;
            }
            synchronized (this) {
                savePending = false;
                timestamp = GetServerTime();
            }
            tell(listener -> listener.OnSavesStateChanged(SAVED));
        });
    }

    public String GetDeviceId() { return Device.identifier("ads"); }
    public synchronized long GetTimestamp() { return timestamp; }
    public synchronized long GetLastResponseTimestamp() { return timestamp; }
    public long GetServerTime() { return System.currentTimeMillis() / 1000; }
}
