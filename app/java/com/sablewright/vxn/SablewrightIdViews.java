package com.sablewright.vxn;

import corvel.desktop.Callbacks;
import corvel.desktop.Host;
import corvel.desktop.Messages;
import corvel.desktop.Natives;
import corvel.desktop.Recording;
import corvel.desktop.Setting;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayDeque;
import java.util.Queue;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * The account's web pages. There is no browser here: a page opens, makes the calls that pages.json in the writable
 * folder lists for it, one after the other, and closes. {"login": [{"hook": "get-lang", "arguments": {}}, ...], ...}
 * Without any, the player reads why nothing comes.
 * An argument "@code" stands for the code in the player's mail, "@id" for the verification that the last reply named.
 * app/stand-ins/pages.json is one that signs in.
 */
public class SablewrightIdViews {
    private static final long PATIENCE = 10000;
    private static final Pattern VERIFICATION = Pattern.compile("\"id\":(\"[^\"]*\")");

    private static final Queue<JSONObject> calls = new ArrayDeque<>();
    private static boolean open;
    private static String verification = "null";
    private static int lastCall;
    private static String awaited; // the call that the page waits for
    private static Callbacks.Pending patience;

    private static native void nativeInit();
    private static native void nativeShowDefault(boolean flag);
    private static native boolean nativeInvoke(String hook, String callback, String arguments);
    private static native String nativeGetGameLanguage();
    private static native void nativeReportOpenState(boolean open);

    public static void init() { Natives.call(SablewrightIdViews::nativeInit); }

    public static void showView(String page, String query, boolean flag) {
        final String language = Natives.ask(SablewrightIdViews::nativeGetGameLanguage, null);
        Recording.note("SablewrightIdViews.showView", page, query, flag, language);
        open(page);
    }

    public static void showVerify(String text, boolean flag) {
        Recording.note("SablewrightIdViews.showVerify", flag); // the text lets its owner in: it is kept nowhere
        open("verify");
    }

    public static void javascriptReply(String callback, String json) { answered("javascriptReply", callback, json); }
    public static void javascriptReplyError(String callback, String json) { answered("javascriptReplyError", callback, json); }
    public static void javascriptFinish(String callback) { answered("javascriptFinish", callback, null); }

    private static synchronized void open(String page) {
        final JSONArray scripted = script(page);
        if (scripted == null || scripted.length() == 0)
            Messages.ask("Your account", "Signing in and support are for phones. On this computer you can play on without an account, and your progress is kept.",
                new String[] {"OK"}, button -> {});
        for (int i = 0; scripted != null && i < scripted.length(); ++i)
            if (scripted.optJSONObject(i) != null) calls.add(scripted.optJSONObject(i));
        if (open) return; // it follows the page that shows
        open = true;
        Callbacks.soon(() -> Natives.call(() -> nativeReportOpenState(true)));
        Callbacks.after(100, SablewrightIdViews::next);
    }

    private static JSONArray script(String page) {
        final Path path = Path.of(Host.writableFolder(), "pages.json");
        try {
            return Files.exists(path) ? new JSONObject(Files.readString(path)).optJSONArray(page) : new JSONArray();
        } catch (IOException | JSONException error) {
            Host.logError("SablewrightIdViews.script: " + error);
            return new JSONArray();
        }
    }

    private static void next() {
        final JSONObject call;
        final String callback;
        synchronized (SablewrightIdViews.class) {
            if (patience != null) patience.cancel();
            call = calls.poll();
            open = call != null;
            callback = awaited = call == null ? null : Integer.toString(++lastCall);
            patience = call == null ? null : Callbacks.after(PATIENCE, SablewrightIdViews::next);
        }
        if (call == null) {
            Natives.call(() -> nativeReportOpenState(false));
            return;
        }
        final String arguments = call.opt("arguments") == null ? "{}" : filledIn(call.opt("arguments").toString());
        final boolean known = Natives.ask(() -> nativeInvoke(call.optString("hook", ""), callback, arguments), false);
        if (!known) answered("unknown hook", callback, null);
    }

    private static synchronized String filledIn(String arguments) {
        String code = "null";
        try {
            if (arguments.contains("@code")) code = Files.readString(Path.of(Host.writableFolder()).resolve(Setting.MAILBOX.text())).trim();
        } catch (IOException error) {
            Host.logError("SablewrightIdViews.filledIn: no mail has come: " + error);
        }
        return arguments.replace("\"@code\"", code).replace("\"@id\"", verification);
    }

    private static void answered(String how, String callback, String json) {
        final Matcher named = VERIFICATION.matcher(json != null && json.contains("\"code_digits\"") ? json : "");
        final boolean secret = named.find();
        final String shown = secret ? json.replace(named.group(1), "\"***\"") : json;
        Recording.note("SablewrightIdViews." + how, callback, shown == null ? null : shown.replaceAll("[^\"\\s]+@[^\"\\s]+", "***"));
        synchronized (SablewrightIdViews.class) {
            if (secret) verification = named.group(1);
            if (!callback.equals(awaited)) return;
            awaited = null;
        }
        Callbacks.after(100, SablewrightIdViews::next); // the answer may bring another page with it
    }
}
