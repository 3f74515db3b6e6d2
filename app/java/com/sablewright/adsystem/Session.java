package com.sablewright.adsystem;

import corvel.desktop.Callbacks;
import corvel.desktop.Recording;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;
import java.util.concurrent.atomic.AtomicInteger;

/** Requests that come back with what the caller gave them. */
public class Session {
    public interface Listener {
        void OnSessionUpdated(String text, Object userData);
        void OnSessionFailed(String text, Object userData);
        void OnSessionCanceled(Object userData);
    }

    private final Connection connection;
    private final Map<Integer, Object> running = new ConcurrentHashMap<>();
    private final AtomicInteger lastRequest = new AtomicInteger();
    private volatile Listener listener;

    public Session(Connection connection) { this.connection = connection; }

    public void Release() { SetListener(null); }
    public void SetListener(Listener listener) { this.listener = listener; }
    public void SetRetryCount(int count) { Recording.note("Session.SetRetryCount", count); }

    public void Request(Request.Data data, Object userData) {
        Recording.note("Session.Request", data.Build());
        final int request = lastRequest.incrementAndGet();
        running.put(request, userData);
        Callbacks.after(200, () -> {
            if (running.remove(request) == null || listener == null) return;
            final String text = connection.SyncRequest(data);
            if (text != null) listener.OnSessionUpdated(text, userData);
            else listener.OnSessionFailed("No connection", userData);
        });
    }

    public void Cancel() {
        Recording.note("Session.Cancel");
        for (Integer request : running.keySet()) {
            final Object userData = running.remove(request);
            if (userData != null) Callbacks.soon(() -> { if (listener != null) listener.OnSessionCanceled(userData); });
        }
    }
}
