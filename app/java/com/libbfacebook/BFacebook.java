package com.libbfacebook;

import corvel.desktop.Callbacks;
import corvel.desktop.Host;
import corvel.desktop.Natives;
import corvel.desktop.Recording;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.function.Consumer;
import org.json.JSONArray;
import org.json.JSONException;
import org.json.JSONObject;

/**
 * The social network, played by friends.json in the writable folder; without it nobody can log in.
 * {"user": "id", "friends": [{"id", "name"}], "invitable": [{"id", "name", "picture"}],
 *  "requests": [{"id", "from": {"id"}, "action_type", "object": {"id"}, "data"}], "pictures": {"id": "file"}}
 */
public class BFacebook {
    private static volatile boolean loggedIn;

    private static native void loginCallback(String user, String error);
    private static native void loadAppFriendListResponce(String json);
    private static native void loadInvitableFriendListResponce(String json);
    private static native void checkAllPendingRequestsResponce(String json);
    private static native void loadUserPicture(String json);
    private static native void sendPresentToFriendCompleted();
    private static native void sendPresentToFriendError();
    private static native void sendPresentToFriendCanceled();

    public static void facebookInit() {}
    public static boolean facebookIsLoggedIn() { return loggedIn; }
    public static String getFBUserID() { return loggedIn ? network().optString("user", "") : ""; }

    public static void facebookLogin(int code) {
        final String user = network().optString("user", "");
        loggedIn = !user.isEmpty();
        answer(() -> loginCallback(user, user.isEmpty() ? "canceled" : ""));
    }

    public static void facebookLogout() { loggedIn = false; }

    public static void loadAppFriendList() { answerList("friends", BFacebook::loadAppFriendListResponce); }
    public static void loadInvitableFriendList() { answerList("invitable", BFacebook::loadInvitableFriendListResponce); }
    public static void checkAllPendingRequests() { answerList("requests", BFacebook::checkAllPendingRequestsResponce); }

    public static void deleteAppRequest(String request) { Recording.note("BFacebook.deleteAppRequest", request); }

    public static void sendPresentToFriend(String a, String b, String c, String d, String e) {
        Recording.note("BFacebook.sendPresentToFriend", a, b, c, d, e);
        answer(loggedIn ? BFacebook::sendPresentToFriendCompleted : BFacebook::sendPresentToFriendCanceled);
    }

    public static void askForItemFromFriends(String a, String b, String c, String d, String friends) {
        Recording.note("BFacebook.askForItemFromFriends", a, b, c, d, friends);
    }

    /** Copies the user's picture into the folder and names the copy; a user without one gives no answer. */
    public static void loadUserPicture(String user, String folder, String key, int width, int height) {
        final Object pictures = network().opt("pictures");
        final String source = pictures instanceof JSONObject ? ((JSONObject) pictures).optString(user, "") : "";
        if (source.isEmpty()) return;
        try {
            final Path copy = Path.of(folder, (user + "_" + key).replaceAll("[^A-Za-z0-9_-]", "_") + ".png");
            Files.copy(Path.of(Host.writableFolder()).resolve(source), copy, StandardCopyOption.REPLACE_EXISTING);
            final String json = new JSONObject().put("fb_id", user).put("key", key).put("path", copy.toString()).toString();
            answer(() -> loadUserPicture(json));
        } catch (IOException | JSONException error) {
            Host.logError("BFacebook.loadUserPicture: " + error);
        }
    }

    private static void answer(Runnable callback) { Callbacks.after(100, () -> Natives.call(callback)); }

    private static void answerList(String name, Consumer<String> callback) {
        final JSONArray list = loggedIn ? network().optJSONArray(name) : null;
        answer(() -> callback.accept("{\"data\":" + (list != null ? list : "[]") + "}"));
    }

    private static JSONObject network() {
        final Path path = Path.of(Host.writableFolder(), "friends.json");
        try {
            return Files.exists(path) ? new JSONObject(Files.readString(path)) : new JSONObject();
        } catch (IOException | JSONException error) {
            Host.logError("BFacebook.network: " + error);
            return new JSONObject();
        }
    }
}
