package com.sablewright.vxn;

import corvel.desktop.Device;
import corvel.desktop.Host;
import corvel.desktop.Network;
import corvel.desktop.Setting;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.ConnectException;
import java.net.HttpURLConnection;
import java.net.SocketException;
import java.net.SocketTimeoutException;
import java.net.URL;
import java.net.UnknownHostException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardOpenOption;

/** Fetches a file, going on from where an earlier attempt was broken off. */
final class Download {
    static final int NO_ERROR = -1, NO_ROOM = 0, NO_NETWORK = 1, TIMED_OUT = 2, REFUSED = 3, UNKNOWN_HOST = 4, OTHER = 5;

    interface Progress {
        void report(long done, long total);
    }

    private static final int STEPS = 20; // reports at most

    private final String url, path, player;
    private final long size;

    Download(String url, String path, String player, long size) {
        this.url = url;
        this.path = path;
        this.player = player;
        this.size = size;
    }

    /** The error's number. What arrived before a broken connection is kept for the next attempt. */
    int run(Progress progress) {
        final Path file = Path.of(Host.writableFolder() + path).normalize();
        // Names come from a server.
        if (!file.startsWith(Path.of(Host.writableFolder()).normalize())) {
            Host.logError("Download: " + path + " is outside our folder");
            return OTHER;
        }
        if (!Network.isConnected()) return NO_NETWORK;
        try {
            Files.createDirectories(file.getParent());
            final long present = Files.exists(file) ? Files.size(file) : 0;
            if (Device.freeSpace() < size - present) return NO_ROOM;
            return size > 0 && present >= size ? NO_ERROR : fetch(file, present, progress);
        } catch (IOException error) {
            Host.log("Download " + url + ": " + error);
            return errorOf(error);
        }
    }

    private int fetch(Path file, long present, Progress progress) throws IOException {
        final HttpURLConnection connection = Network.open(url);
        connection.setRequestProperty("Player", player);
        if (present > 0) connection.setRequestProperty("Range", "bytes=" + present + "-");
        try {
            final int status = connection.getResponseCode();
            final boolean goesOn = status == HttpURLConnection.HTTP_PARTIAL;
            if (!goesOn && status != HttpURLConnection.HTTP_OK) {
                // It may be why the server refuses, unless that is only in trouble.
                if (status < HttpURLConnection.HTTP_INTERNAL_ERROR) Files.deleteIfExists(file);
                return OTHER;
            }
            final long begin = goesOn ? present : 0, length = connection.getContentLengthLong();
            final long total = length < 0 ? size : begin + length;
            final long done = copy(connection.getInputStream(), file, begin, total, progress);
            if (done > limit()) {
                Files.deleteIfExists(file);
                return OTHER;
            }
            return length >= 0 && done < total ? TIMED_OUT : NO_ERROR;
        } finally {
            connection.disconnect();
        }
    }

    /** Lists have named too small a size, but not by that much. */
    private long limit() {
        return size > 0 ? 2 * size + (1 << 20) : Long.MAX_VALUE;
    }

    private long copy(InputStream from, Path file, long begin, long total, Progress progress) throws IOException {
        final StandardOpenOption how = begin > 0 ? StandardOpenOption.APPEND : StandardOpenOption.TRUNCATE_EXISTING;
        final byte[] block = new byte[1 << 16];
        long done = begin, reported = 0;
        try (InputStream input = from; OutputStream output = Files.newOutputStream(file, StandardOpenOption.CREATE, StandardOpenOption.WRITE, how)) {
            for (int read; done <= limit() && (read = input.read(block)) > 0;) {
                output.write(block, 0, read);
                done += read;
                final long step = total > 0 ? done * STEPS / total : 0;
                if (step != reported) progress.report(done, total);
                reported = step;
            }
        }
        return done;
    }

    private static int errorOf(IOException error) {
        if (error instanceof UnknownHostException) return UNKNOWN_HOST;
        if (error instanceof SocketTimeoutException) return TIMED_OUT;
        if (error instanceof ConnectException) return REFUSED;
        if (error instanceof SocketException) return TIMED_OUT; // closed in the middle
        return error instanceof java.nio.file.FileSystemException ? NO_ROOM : OTHER;
    }
}
