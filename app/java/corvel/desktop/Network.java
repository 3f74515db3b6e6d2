package corvel.desktop;

import java.io.IOException;
import java.net.HttpURLConnection;
import java.net.NetworkInterface;
import java.net.URL;
import java.net.URLConnection;
import java.util.Collections;

public final class Network {
    private Network() {}

    public static boolean isConnected() {
        final String setting = Setting.NETWORK.text();
        return setting.equals("real") ? hasInterface() : setting.equals("online");
    }

    /** Whether one of the pages answers, unless a setting knows better. */
    public static boolean reachesAny(String[] pages, int count) {
        if (!Setting.NETWORK.text().equals("real")) return isConnected();
        for (int i = 0; i < Math.min(count, pages.length); ++i) if (answers(pages[i])) return true;
        return false;
    }

    /** A connection that gives up when nothing comes for too long. */
    public static HttpURLConnection open(String url) throws IOException {
        final URLConnection connection = new URL(url).openConnection();
        if (!(connection instanceof HttpURLConnection)) throw new IOException("Not a web address: " + url);
        final int patience = Setting.NETWORK_PATIENCE.number();
        connection.setConnectTimeout(patience);
        connection.setReadTimeout(patience);
        return (HttpURLConnection) connection;
    }

    private static boolean answers(String page) {
        try {
            final HttpURLConnection connection = open(page);
            connection.setRequestMethod("HEAD");
            final boolean answered = connection.getResponseCode() > 0;
            connection.disconnect();
            return answered;
        } catch (IOException error) {
            return false;
        }
    }

    private static boolean hasInterface() {
        try {
            for (NetworkInterface one : Collections.list(NetworkInterface.getNetworkInterfaces()))
                if (one.isUp() && !one.isLoopback()) return true;
            return false;
        } catch (IOException error) {
            return false;
        }
    }
}
