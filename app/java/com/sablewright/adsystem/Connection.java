package com.sablewright.adsystem;

import android.support.v4.util.Pair;
import corvel.desktop.Digest;
import corvel.desktop.Recording;
import java.net.URL;
import java.nio.charset.StandardCharsets;

/** A way to a server that answers with what it was sent, and signs that with a hash. */
public class Connection {
    public Connection() {}
    public Connection(String name) {}
    public Connection(URL[] addresses) {}
    public Connection(URL[] addresses, String name) {}
    public void Release() {}

    public Request Request(Request.Data data) { return new Request(data, this); }

    public Request RequestStartWithListener(Request.Data data, Request.Listener listener) {
        final Request request = Request(data);
        request.SetListener(listener);
        request.Start();
        return request;
    }

    public String SyncRequest(Request.Data data) { return Validate(SyncRequestWithoutValidation(data)); }

    /** Null where there is no answer. */
    public Pair<String, String> SyncRequestWithoutValidation(Request.Data data) {
        if (!AdModule.isOnline()) return null;
        final String text = data.Build();
        return new Pair<>(text, GetHash(text));
    }

    public String Validate(Pair<String, String> response) {
        return response != null && GetHash(response.first).equals(response.second) ? response.first : null;
    }

    public String GetHash(String text) { return Digest.of(text.getBytes(StandardCharsets.UTF_8)); }
    public void SetRetryCount(int count) { Recording.note("Connection.SetRetryCount", count); }
}
