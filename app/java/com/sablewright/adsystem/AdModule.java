package com.sablewright.adsystem;

import corvel.desktop.Callbacks;
import corvel.desktop.Network;
import corvel.desktop.Recording;
import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.Consumer;

/**
 * What the modules of the SDK have in common: listeners that hear of things later, on another thread, until the release.
 * There is no server and no ad network. Settings say what comes of a call, and a recording keeps what was asked.
 */
abstract class AdModule<Listener> {
    private final List<Listener> listeners = new CopyOnWriteArrayList<>();
    private volatile boolean released;

    AdModule(Listener listener) {
        if (listener != null) listeners.add(listener);
    }

    /** One that begins its work with the communicator's. */
    AdModule(Communicator communicator, Listener listener) {
        this(listener);
        communicator.whenConnected(() -> { if (!released) start(); });
    }

    void start() {}

    final void listen(Listener listener) {
        if (!listeners.contains(listener)) listeners.add(listener);
    }

    public void Release() {
        note("Release");
        released = true;
    }

    final void tell(Consumer<Listener> event) { if (!released) listeners.forEach(event); }
    final void tell(long milliseconds, Consumer<Listener> event) { later(milliseconds, () -> tell(event)); }

    final void later(long milliseconds, Runnable action) {
        Callbacks.after(milliseconds, () -> { if (!released) action.run(); });
    }

    static boolean isOnline() { return Network.isConnected(); }

    final void note(String method, Object... arguments) {
        Recording.note(getClass().getSimpleName() + "." + method, arguments);
    }
}
