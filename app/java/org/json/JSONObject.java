package org.json;

import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.Map;

/** A JSON object whose members keep their order. */
public class JSONObject {
    /** Stands for null inside objects and arrays, and says that it equals it. */
    public static final Object NULL = new Object() {
        @Override public boolean equals(Object other) { return other == null || other == this; }
        @Override public int hashCode() { return 0; }
        @Override public String toString() { return "null"; }
    };

    private final Map<String, Object> members = new LinkedHashMap<>();

    public JSONObject() {}

    public JSONObject(String text) throws JSONException {
        final Object value = new Reader(text).document();
        if (!(value instanceof JSONObject)) throw new JSONException("Not an object: " + Reader.shortened(text));
        members.putAll(((JSONObject) value).members);
    }

    /** A null value removes the member. */
    public JSONObject put(String name, Object value) throws JSONException {
        if (value == null) members.remove(name);
        else members.put(Writer.nameOf(name), Writer.checked(value));
        return this;
    }

    public JSONObject put(String name, int value) throws JSONException { return put(name, (Object) value); }
    public JSONObject put(String name, double value) throws JSONException { return put(name, (Object) value); }

    public Object opt(String name) { return members.get(name); }
    public Object remove(String name) { return members.remove(name); }
    public Iterator<String> keys() { return members.keySet().iterator(); }
    public int length() { return members.size(); }

    public String optString(String name, String otherwise) {
        final Object value = members.get(name);
        return value == null || value == NULL ? otherwise : value.toString();
    }

    /** The array of that name; an empty one if there is none. */
    public JSONArray optJSONArray(String name) {
        final Object value = members.get(name);
        return value instanceof JSONArray ? (JSONArray) value : new JSONArray();
    }

    @Override public String toString() {
        final StringBuilder text = new StringBuilder("{");
        members.forEach((name, value) -> {
            if (text.length() > 1) text.append(',');
            Writer.quote(text, name);
            Writer.write(text.append(':'), value);
        });
        return text.append('}').toString();
    }
}
