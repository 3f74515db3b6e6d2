package com.sablewright.adsystem;

import corvel.desktop.Device;
import corvel.desktop.Setting;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.function.Consumer;

/** The SDK's connection, with which all modules begin to work. */
public class Communicator extends AdModule<Communicator.ICommunicator> {
    public interface ICommunicator {
        void OnCommunicatorResponseReceived();
        void OnCommunicatorResponseReceiveFailed();
        void OnCommunicatorDeviceIdLoaded();
    }

    private final List<Runnable> waiting = new ArrayList<>();
    private final List<Consumer<String>> languageWatchers = new ArrayList<>();
    private boolean connected;
    private volatile String lastResponse;

    public Communicator(ICommunicator listener, Map<Integer, Object> parameters) { super(listener); }

    public void AddListener(ICommunicator listener, boolean flag) { listen(listener); }

    public void Start() {
        note("Start");
        tell(100, ICommunicator::OnCommunicatorDeviceIdLoaded);
        connect(200);
    }

    /** Tries again until it succeeds. */
    private void connect(long milliseconds) {
        later(milliseconds, () -> {
            if (isOnline()) {
                lastResponse = "{\"time\":" + GetServerTime() + "}";
                tell(ICommunicator::OnCommunicatorResponseReceived);
                takeWaiting().forEach(Runnable::run);
            } else {
                tell(ICommunicator::OnCommunicatorResponseReceiveFailed);
                connect(10000);
            }
        });
    }

    private synchronized List<Runnable> takeWaiting() {
        connected = true;
        final List<Runnable> taken = new ArrayList<>(waiting);
        waiting.clear();
        return taken;
    }

    /** Runs the action once the server has answered. */
    public synchronized void whenConnected(Runnable action) {
        if (connected) later(0, action);
        else waiting.add(action);
    }

    public synchronized void whenLanguageChanges(Consumer<String> watcher) { languageWatchers.add(watcher); }

    public void SetLanguage(String language) {
        note("SetLanguage", language);
        final List<Consumer<String>> watchers;
        synchronized (this) {
            watchers = new ArrayList<>(languageWatchers);
        }
        later(0, () -> watchers.forEach(watcher -> watcher.accept(language)));
    }

    public boolean IsTestMode() { return true; }
    public synchronized boolean IsConnected() { return connected && isOnline(); }
    public long GetTimeStamp() { return System.currentTimeMillis() / 1000; }
    public long GetServerTime() { return System.currentTimeMillis() / 1000; }
    public String GetDeviceID() { return Device.identifier("ads"); }
    public String GetLastResponse() { return lastResponse; }

    public List<String> GetSablewrightGamesTriedOnDevice() {
        final String games = Setting.ADS_GAMES_TRIED.text();
        return games.isEmpty() ? new ArrayList<>() : new ArrayList<>(Arrays.asList(games.split(",")));
    }

    public boolean WasSablewrightGameTriedOnDevice(String game) { return GetSablewrightGamesTriedOnDevice().contains(game); }

    public void ReportError(String message, boolean flag) { note("ReportError", message, flag); }
}
