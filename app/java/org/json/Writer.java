package org.json;

final class Writer {
    private Writer() {}

    static String nameOf(String name) throws JSONException {
        if (name == null) throw new JSONException("A member needs a name");
        return name;
    }

    static Object checked(Object value) throws JSONException {
        if (value instanceof Number && !Double.isFinite(((Number) value).doubleValue()))
            throw new JSONException("JSON has no such number: " + value);
        return value == null ? JSONObject.NULL : value;
    }

    static void write(StringBuilder text, Object value) {
        if (value instanceof Float || value instanceof Double) text.append(number(((Number) value).doubleValue(), value));
        else if (value instanceof Number || value instanceof Boolean || value == JSONObject.NULL) text.append(value);
        else if (value instanceof JSONObject || value instanceof JSONArray) text.append(value);
        else quote(text, value.toString());
    }

    /** Whole numbers are written without a fraction. */
    private static String number(double number, Object value) {
        return number == Math.rint(number) && Math.abs(number) < 1e15 ? Long.toString((long) number) : value.toString();
    }

    static void quote(StringBuilder text, String string) {
        text.append('"');
        for (char c : string.toCharArray()) {
            if (c == '"' || c == '\\') text.append('\\').append(c);
            else if (c == '\n') text.append("\\n");
            else if (c == '\t') text.append("\\t");
            else if (c == '\r') text.append("\\r");
            else if (c < ' ') text.append(String.format("\\u%04x", (int) c));
            else text.append(c);
        }
        text.append('"');
    }
}
