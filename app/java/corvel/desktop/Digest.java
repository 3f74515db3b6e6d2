package corvel.desktop;

import java.io.IOException;
import java.io.InputStream;
import java.nio.file.Files;
import java.nio.file.Path;
import java.security.MessageDigest;
import java.security.NoSuchAlgorithmException;

/** SHA-1 in lower-case hexadecimal digits, as the game's server writes it. */
public final class Digest {
    private Digest() {}

    public static String of(byte[] bytes) { return text(sha1().digest(bytes)); }

    /** Empty if the file can't be read. */
    public static String ofFile(Path path) {
        final MessageDigest digest = sha1();
        final byte[] block = new byte[1 << 16];
        try (InputStream file = Files.newInputStream(path)) {
            for (int read; (read = file.read(block)) > 0;) digest.update(block, 0, read);
            return text(digest.digest());
        } catch (IOException error) {
            return "";
        }
    }

    private static MessageDigest sha1() {
        try {
            return MessageDigest.getInstance("SHA-1");
        } catch (NoSuchAlgorithmException error) {
            throw new IllegalStateException(error); // every Java has it
        }
    }

    private static String text(byte[] digest) {
        final StringBuilder text = new StringBuilder();
        for (byte b : digest) text.append(Character.forDigit(b >> 4 & 15, 16)).append(Character.forDigit(b & 15, 16));
        return text.toString();
    }
}
