package com.sablewright.adsystem;

import android.support.v4.util.Pair;
import corvel.desktop.Callbacks;
import corvel.desktop.Device;
import corvel.desktop.Recording;
import java.util.Iterator;
import org.json.JSONException;
import org.json.JSONObject;

public class Request {
    public interface Listener {
        void OnRequestCanceled();
        void OnRequestFailed(int code, String message);
        boolean OnResponseReceived(String first, String second);
        void OnResponseValidationFailed(String first, String second);
        void OnResponseValidated(String text);
    }

    /** A text as it is, or JSON with the members that the SDK always sends. */
    public static class Data {
        private JSONObject data = new JSONObject();
        private String rawData;
        private boolean addDefaults;

        public Data() {}
        public Data(String rawData) { SetRawData(rawData); }
        public Data(JSONObject data, boolean addDefaults) {
            SetData(data);
            SetAddDefaults(addDefaults);
        }

        public void SetData(JSONObject data) {
            this.data = data;
            rawData = null;
        }

        public void SetRawData(String rawData) { this.rawData = rawData; }
        public void SetAddDefaults(boolean addDefaults) { this.addDefaults = addDefaults; }

        public String Build() {
            if (rawData != null) return rawData;
            if (!addDefaults) return data.toString();
            try {
                final JSONObject complete = new JSONObject().put("device", Device.identifier("ads"));
                for (Iterator<?> keys = data.keys(); keys.hasNext();) {
                    final String key = (String) keys.next();
                    complete.put(key, data.opt(key));
                }
                return complete.toString();
            } catch (JSONException error) {
                return null;
            }
        }
    }

    private static final int NO_CONNECTION = 1;

    private final Data data;
    private final Connection connection;
    private volatile Listener listener;
    private Callbacks.Pending answer;

    public Request(Data data, Connection connection) {
        this.data = data;
        this.connection = connection;
    }

    public void Release() { SetListener(null); }
    public void SetListener(Listener listener) { this.listener = listener; }
    public void SetRetryCount(int count) { Recording.note("Request.SetRetryCount", count); }
    public String Sync() { return connection.SyncRequest(data); }
    public Pair<String, String> SyncWithoutValidation() { return connection.SyncRequestWithoutValidation(data); }

    public synchronized void Start() {
        Recording.note("Request.Start");
        answer = Callbacks.after(200, this::receive);
    }

    public synchronized void Cancel() {
        Recording.note("Request.Cancel");
        if (answer == null) return;
        answer.cancel();
        answer = null;
        Callbacks.soon(() -> { if (listener != null) listener.OnRequestCanceled(); });
    }

    private void receive() {
        synchronized (this) {
            if (answer == null) return;
            answer = null;
        }
        final Listener told = listener;
        if (told == null) return;
        final Pair<String, String> response = SyncWithoutValidation();
        if (response == null) {
            told.OnRequestFailed(NO_CONNECTION, "No connection");
            return;
        }
        if (!told.OnResponseReceived(response.first, response.second)) return;
        final String text = connection.Validate(response);
        if (text != null) told.OnResponseValidated(text);
        else told.OnResponseValidationFailed(response.first, response.second);
    }
}
