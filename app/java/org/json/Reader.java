package org.json;

/** Reads one JSON document. */
final class Reader {
    private static final int DEEPEST = 200; // texts come from servers: nesting must not exhaust the stack

    private final String text;
    private int at, depth;

    Reader(String text) throws JSONException {
        if (text == null) throw new JSONException("No text");
        this.text = text;
    }

    static String shortened(String text) {
        return text.length() > 40 ? text.substring(0, 40) + "..." : text;
    }

    Object document() throws JSONException {
        final Object value = value();
        if (peek() != 0) throw wrong("nothing more");
        return value;
    }

    private Object value() throws JSONException {
        switch (peek()) {
            case '{': return object();
            case '[': return array();
            case '"': return string();
            default: return word();
        }
    }

    private JSONObject object() throws JSONException {
        enter();
        final JSONObject object = new JSONObject();
        while (peek() != '}') {
            if (object.length() > 0) expect(',');
            if (peek() != '"') throw wrong("a name");
            final String name = string();
            expect(':');
            object.put(name, value());
        }
        leave();
        return object;
    }

    private JSONArray array() throws JSONException {
        enter();
        final JSONArray array = new JSONArray();
        while (peek() != ']') {
            if (array.length() > 0) expect(',');
            array.put(value());
        }
        leave();
        return array;
    }

    private void enter() throws JSONException {
        ++at;
        if (++depth > DEEPEST) throw wrong("less nesting");
    }

    private void leave() {
        ++at;
        --depth;
    }

    private String string() throws JSONException {
        final StringBuilder string = new StringBuilder();
        for (++at; at < text.length(); ++at) {
            final char c = text.charAt(at);
            if (c == '"') {
                ++at;
                return string.toString();
            }
            string.append(c == '\\' ? escaped() : c);
        }
        throw wrong("the end of a text");
    }

    /** The character that an escape stands for; leaves {@code at} on the escape's last character. */
    private char escaped() throws JSONException {
        final char c = ++at < text.length() ? text.charAt(at) : 0;
        final int known = "\"\\/bfnrt".indexOf(c);
        if (known >= 0) return "\"\\/\b\f\n\r\t".charAt(known);
        if (c != 'u' || at + 4 >= text.length()) throw wrong("an escape");
        try {
            final char code = (char) Integer.parseInt(text.substring(at + 1, at + 5), 16);
            at += 4;
            return code;
        } catch (NumberFormatException error) {
            throw wrong("four digits");
        }
    }

    private Object word() throws JSONException {
        final int begin = at;
        while (at < text.length() && " \t\r\n,:]}".indexOf(text.charAt(at)) < 0) ++at;
        final String word = text.substring(begin, at);
        switch (word) {
            case "true": return true;
            case "false": return false;
            case "null": return JSONObject.NULL;
            default: return number(word);
        }
    }

    private Object number(String word) throws JSONException {
        if (!word.matches("-?[0-9]+(\\.[0-9]+)?([eE][-+]?[0-9]+)?")) throw wrong("a value");
        try {
            final long whole = Long.parseLong(word);
            if (whole == (int) whole) return (int) whole;
            return whole;
        } catch (NumberFormatException notWhole) {
            return Double.valueOf(word);
        }
    }

    /** The next character that isn't a blank, 0 at the end. */
    private char peek() {
        while (at < text.length() && " \t\r\n".indexOf(text.charAt(at)) >= 0) ++at;
        return at < text.length() ? text.charAt(at) : 0;
    }

    private void expect(char c) throws JSONException {
        if (peek() != c) throw wrong("'" + c + "'");
        ++at;
    }

    private JSONException wrong(String expected) {
        return new JSONException("Expected " + expected + " at " + at + ": " + shortened(text));
    }
}
