package com.sablewright.adsystem;

import corvel.desktop.Setting;
import java.util.Map;
import java.util.function.Consumer;
import java.util.function.ObjIntConsumer;

/** The maker's own full-screen ad, which nobody sees. A setting presses its button. */
public class SablewrightInterstitial extends AdModule<SablewrightInterstitial.ISablewrightInterstitial> {
    public interface ISablewrightInterstitial {
        void OnSablewrightInterstitialShow();
        void OnSablewrightInterstitialClose(int button);
        void OnSablewrightInterstitialButtonPress(int button);
        void OnSablewrightInterstitialButtonWithError(int button, int error);
        void OnSablewrightInterstitialReloaded();
        void OnSablewrightInterstitialRemoved(int reason);
        void OnSablewrightInterstitialImageBitmapReady(byte[] bitmap, int width, int height);
        void OnSablewrightInterstitialCustomShow();
        void OnSablewrightInterstitialCustomClose(int button);
        void OnSablewrightInterstitialCustomButtonPress(int button);
        void OnSablewrightInterstitialCustomButtonWithError(int button, int error);
        void OnSablewrightInterstitialCustomReloaded();
        void OnSablewrightInterstitialCustomRemoved(int reason);
    }

    private static final int INSTALL = 0, CLOSE = 1;
    private static final int NO_CONNECTION = 1, INSTALLED = 1;

    /** The ad comes in two forms, each with events of its own. */
    private final class Form {
        private final Consumer<ISablewrightInterstitial> shown, reloaded;
        private final ObjIntConsumer<ISablewrightInterstitial> pressed, failed, closed, removed;
        private boolean loaded, open;

        Form(Consumer<ISablewrightInterstitial> reloaded, Consumer<ISablewrightInterstitial> shown,
                ObjIntConsumer<ISablewrightInterstitial> pressed, ObjIntConsumer<ISablewrightInterstitial> failed,
                ObjIntConsumer<ISablewrightInterstitial> closed, ObjIntConsumer<ISablewrightInterstitial> removed) {
            this.reloaded = reloaded;
            this.shown = shown;
            this.pressed = pressed;
            this.failed = failed;
            this.closed = closed;
            this.removed = removed;
        }

        void load() {
            later(500, () -> {
                synchronized (this) {
                    loaded = true;
                }
                tell(reloaded);
            });
        }

        synchronized boolean show() {
            if (!loaded) return false;
            loaded = false;
            open = true;
            final int button = Setting.ADS_INTERSTITIAL.number();
            tell(100, shown);
            later(1000, () -> press(button));
            return true;
        }

        private void press(int button) {
            if (!isOpen()) return;
            final boolean fails = button == INSTALL && !isOnline();
            tell(listener -> (fails ? failed : pressed).accept(listener, button));
            close(fails ? CLOSE : button);
        }

        void close(int button) {
            synchronized (this) {
                if (!open) return;
                open = false;
            }
            tell(listener -> closed.accept(listener, button));
            if (button == INSTALL) tell(listener -> removed.accept(listener, INSTALLED));
            else load();
        }

        private synchronized boolean isOpen() { return open; }
    }

    private final Form plain = new Form(
            ISablewrightInterstitial::OnSablewrightInterstitialReloaded, ISablewrightInterstitial::OnSablewrightInterstitialShow,
            ISablewrightInterstitial::OnSablewrightInterstitialButtonPress,
            (listener, button) -> listener.OnSablewrightInterstitialButtonWithError(button, NO_CONNECTION),
            ISablewrightInterstitial::OnSablewrightInterstitialClose, ISablewrightInterstitial::OnSablewrightInterstitialRemoved);
    private final Form custom = new Form(
            ISablewrightInterstitial::OnSablewrightInterstitialCustomReloaded, ISablewrightInterstitial::OnSablewrightInterstitialCustomShow,
            ISablewrightInterstitial::OnSablewrightInterstitialCustomButtonPress,
            (listener, button) -> listener.OnSablewrightInterstitialCustomButtonWithError(button, NO_CONNECTION),
            ISablewrightInterstitial::OnSablewrightInterstitialCustomClose, ISablewrightInterstitial::OnSablewrightInterstitialCustomRemoved);

    public SablewrightInterstitial(Communicator communicator, ISablewrightInterstitial listener, Map<Integer, Object> parameters) {
        super(communicator, listener);
    }

    @Override void start() {
        if (Setting.ADS_INTERSTITIAL.text().equals("off")) return;
        plain.load();
        custom.load();
    }

    public boolean Show() {
        note("Show");
        return plain.show();
    }

    public boolean ShowCustom() {
        note("ShowCustom");
        return custom.show();
    }

    public void Hide() {
        note("Hide");
        later(0, () -> plain.close(CLOSE));
    }

    public void HideCustom() {
        note("HideCustom");
        later(0, () -> custom.close(CLOSE));
    }

    public int GetInstallRewardCount() { return 20; }
    public int GetInstallRewardType() { return 1; }
    public String GetImageLink() { return "https://ads.example/lantern.png"; }
    public String GetInstallLink() { return "https://ads.example/lantern"; }
    public String GetText() { return "Light the way home"; }

    public void RequestImageBitmap() {
        note("RequestImageBitmap");
        tell(100, listener -> listener.OnSablewrightInterstitialImageBitmapReady(new byte[4 * 4 * 4], 4, 4));
    }

    public void SetButtonTexts(String first, String second) { note("SetButtonTexts", first, second); }
}
