package com.sablewright.adsystem;

import java.util.Map;

/** Analytics events go to the recording. */
public class Events extends AdModule<Void> {
    public Events(Communicator communicator, Map<Integer, Object> parameters) { super(communicator, null); }

    public void SendEvent(String name, int providers) { note("SendEvent", name, providers); }
    public void SendEvent(int providers, String name, Map<String, String> texts, Map<String, Object> objects) {
        note("SendEvent", providers, name, texts, objects);
    }
    public void SendEvent(int first, int second) { note("SendEvent", first, second); }
    public void SetSessionParameter(int provider, String name, String value) { note("SetSessionParameter", provider, name, value); }
    public void SetStoreLocale(String locale) { note("SetStoreLocale", locale); }
}
