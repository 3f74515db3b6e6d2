package com.sablewright.adsystemnative;

import com.sablewright.adsystem.Communicator;
import com.sablewright.adsystem.Connection;
import com.sablewright.adsystem.Request;
import com.sablewright.adsystem.Session;
import corvel.desktop.Callbacks;
import corvel.desktop.Recording;
import org.json.JSONException;
import org.json.JSONObject;

/** A module that the program itself provides: it says what to ask the server and hears the answer. */
public class Module extends Twin {
    private static final int REFRESH = 1;

    private final Communicator communicator;
    private final String name;
    private final Connection connection = new Connection();
    private JSONObject cached;
    private long cachedAt;

    public Module(long listener, Communicator communicator, String name) {
        super(listener);
        this.communicator = communicator;
        this.name = name;
        communicator.whenLanguageChanges(language -> tell(module -> nativeOnLanguageChanged(module, language)));
    }

    private native void nativeStart(long module);
    private native void nativeBuildRefreshQuery(long module, int request, JSONObject query, boolean flag);
    private native void nativeRefresh(long module, int request, JSONObject received);
    private native void nativeRefreshFromCache(long module, JSONObject cached, long cachedAt, long now);
    private native void nativeRefreshFailed(long module, int request);
    private native void nativeOnLanguageChanged(long module, String language);

    public Communicator Communicator() { return communicator; }
    public Connection Connection() { return connection; }
    public Session OpenSession() { return new Session(connection); }
    public boolean IsTestMode() { return communicator.IsTestMode(); }

    /** The module is complete: it starts with the communicator and refreshes itself from then on. */
    public void PostInit() {
        Recording.note("Module.PostInit", name);
        communicator.whenConnected(() -> {
            tell(this::nativeStart);
            refresh();
        });
    }

    private void refresh() {
        if (isReleased()) return;
        final JSONObject query = new JSONObject();
        tell(module -> nativeBuildRefreshQuery(module, REFRESH, query, cached == null));
        final String answer = connection.SyncRequest(new Request.Data(query, false));
        try {
            if (answer == null) throw new JSONException("No connection");
            cached = new JSONObject(answer);
            cachedAt = communicator.GetServerTime();
            tell(module -> nativeRefresh(module, REFRESH, cached));
        } catch (JSONException error) {
            tell(module -> nativeRefreshFailed(module, REFRESH));
            if (cached != null) tell(module -> nativeRefreshFromCache(module, cached, cachedAt, communicator.GetServerTime()));
        }
        Callbacks.after(10000, this::refresh);
    }
}
