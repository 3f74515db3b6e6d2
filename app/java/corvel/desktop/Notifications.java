package corvel.desktop;

import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/** The notifications that a phone would show later: a list in the file "notifications/NAME". */
public final class Notifications {
    private static final Store store = new Store("notifications");

    private final String name;

    public Notifications(String name) { this.name = name; }

    /** The texts are those the game gave, the time is in its own unit. */
    public void add(double time, String... texts) {
        synchronized (store) {
            try {
                final JSONArray list = list(), given = new JSONArray();
                for (String text : texts) given.put(text);
                store.save(name, list.put(new JSONObject().put("time", time).put("texts", given)).toString());
            } catch (JSONException error) {
                Host.logError("Notifications.add: " + error);
            }
        }
    }

    public void removeAll() { store.remove(name); }

    private JSONArray list() {
        final String known = store.load(name);
        try {
            return known == null ? new JSONArray() : new JSONArray(known);
        } catch (JSONException damaged) {
            return new JSONArray();
        }
    }
}
