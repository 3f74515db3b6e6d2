package org.json;

import java.util.ArrayList;
import java.util.List;

public class JSONArray {
    private final List<Object> elements = new ArrayList<>();

    public JSONArray() {}

    public JSONArray(String text) throws JSONException {
        final Object value = new Reader(text).document();
        if (!(value instanceof JSONArray)) throw new JSONException("Not an array: " + Reader.shortened(text));
        elements.addAll(((JSONArray) value).elements);
    }

    public JSONArray put(Object value) throws JSONException {
        elements.add(Writer.checked(value));
        return this;
    }

    public JSONArray put(int value) throws JSONException { return put((Object) value); }
    public JSONArray put(double value) throws JSONException { return put((Object) value); }

    public Object opt(int index) { return index >= 0 && index < elements.size() ? elements.get(index) : null; }
    public Object remove(int index) { return index >= 0 && index < elements.size() ? elements.remove(index) : null; }
    public int length() { return elements.size(); }

    /** The object at that place; an empty one if there is none. */
    public JSONObject optJSONObject(int index) {
        final Object value = opt(index);
        return value instanceof JSONObject ? (JSONObject) value : new JSONObject();
    }

    @Override public String toString() {
        final StringBuilder text = new StringBuilder("[");
        for (Object element : elements) {
            if (text.length() > 1) text.append(',');
            Writer.write(text, element);
        }
        return text.append(']').toString();
    }
}
