package com.sablewright.adsystemnative;

import corvel.desktop.Natives;
import java.util.function.LongConsumer;
import java.util.function.LongPredicate;

/** Stands for a listener in the program, which it knows by its address, until that listener goes. */
abstract class Twin {
    private long listener;

    Twin(long listener) { this.listener = listener; }

    /** Waits for a call that is under way, unless it comes from there. */
    public synchronized void Release() { listener = 0; }

    final synchronized boolean isReleased() { return listener == 0; }

    final synchronized void tell(LongConsumer event) {
        if (listener != 0) Natives.call(() -> event.accept(listener));
    }

    final synchronized boolean ask(LongPredicate question) {
        return listener != 0 && Natives.ask(() -> question.test(listener), false);
    }
}
