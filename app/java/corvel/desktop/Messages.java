package corvel.desktop;

import java.util.ArrayList;
import java.util.List;
import java.util.function.IntConsumer;

/** Questions that the system, not the game, puts to the player. Each is answered, by the player or by a setting. */
public final class Messages {
    private Messages() {}

    /** Buttons without a text aren't shown. The answer is the number of the button pressed. */
    public static void ask(String title, String message, String[] buttons, IntConsumer answer) {
        Recording.note("Messages.ask", title, message, String.join("|", buttons));
        final boolean asks = Setting.ALERTS.text().equals("ask");
        if (!asks || !Host.hasDisplay()) {
            final int button = asks ? 0 : Setting.ALERTS.number();
            Callbacks.after(100, () -> answer.accept(button));
            return;
        }
        Callbacks.work(() -> {
            final int button = show(title, message, buttons);
            if (button >= 0) Callbacks.soon(() -> answer.accept(button));
        });
    }

    /** Below 0 where the player could not be asked. */
    private static int show(String title, String message, String[] buttons) {
        final List<Integer> numbers = new ArrayList<>();
        final List<String> shown = new ArrayList<>();
        for (int i = 0; i < buttons.length; ++i) {
            if (buttons[i].isEmpty()) continue;
            numbers.add(i);
            shown.add(buttons[i]);
        }
        if (shown.isEmpty()) {
            numbers.add(0);
            shown.add("OK");
        }
        int pressed;
        do {
            pressed = Host.showMessage(title, message, shown.toArray(new String[0]));
        } while (pressed == -1); // closing the window is no answer, least of all a consent
        if (pressed >= 0) return numbers.get(pressed);
        Host.logError("No message box can be shown here: \"" + title + "\" " + message + "\nTo answer \"" + shown.get(0) + "\", start with --device alerts=0");
        return -1;
    }
}
