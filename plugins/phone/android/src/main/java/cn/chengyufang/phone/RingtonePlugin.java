package cn.chengyufang.phone;

import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.media.AudioAttributes;
import android.media.AudioManager;
import android.media.MediaPlayer;
import android.media.RingtoneManager;
import android.os.Handler;
import android.os.Looper;
import android.os.Vibrator;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.IOException;

/**
 * The native half of src/platform/ringtone.ts. Android's own `Ringtone` can't repeat before Android 9, and never says that
 * it has failed.
 */
@CapacitorPlugin(name = "Ringtone")
public class RingtonePlugin extends Plugin {

    /** Android then applies the resident's settings for telephone calls, such as whether they vibrate. */
    private static final AudioAttributes CALL = new AudioAttributes.Builder()
        .setUsage(AudioAttributes.USAGE_NOTIFICATION_RINGTONE)
        .build();
    /** Milliseconds. No call rings longer, and a page that Android has frozen in the background can't end its ring. */
    private static final int LONGEST = 45_000;

    private final Handler timer = new Handler(Looper.getMainLooper());
    private MediaPlayer player;

    @PluginMethod
    public void play(PluginCall call) {
        end();
        timer.postDelayed(() -> execute(this::end), LONGEST);
        getContext().getSystemService(Vibrator.class).vibrate(new long[] { 0, 1000, 1000 }, 0, CALL);
        try {
            int mode = getContext().getSystemService(AudioManager.class).getRingerMode();
            if (mode == AudioManager.RINGER_MODE_NORMAL) playTone();
            call.resolve();
        } catch (IOException | RuntimeException error) {
            end();
            call.reject("no ring tone", error);
        }
    }

    private void playTone() throws IOException {
        player = new MediaPlayer();
        player.setAudioAttributes(CALL);
        player.setDataSource(getContext(), RingtoneManager.getDefaultUri(RingtoneManager.TYPE_RINGTONE));
        player.setLooping(true);
        player.prepare();
        player.start();
    }

    @PluginMethod
    public void stop(PluginCall call) {
        end();
        call.resolve();
    }

    /** Tells who is calling while the app isn't in front. */
    @PluginMethod
    public void show(PluginCall call) {
        NotificationChannel channel = new NotificationChannel("call", "来电", NotificationManager.IMPORTANCE_HIGH);
        // The phone is ringing already.
        channel.setSound(null, null);
        Notification notification = Notices.lasting(getContext(), channel, call.getString("title"), call.getString("text"))
            .setCategory(Notification.CATEGORY_CALL)
            .setVisibility(Notification.VISIBILITY_PUBLIC)
            .setTimeoutAfter(LONGEST)
            .build();
        notifications().notify("call", 0, notification);
        call.resolve();
    }

    @PluginMethod
    public void hide(PluginCall call) {
        notifications().cancel("call", 0);
        call.resolve();
    }

    private NotificationManager notifications() {
        return getContext().getSystemService(NotificationManager.class);
    }

    private void end() {
        timer.removeCallbacksAndMessages(null);
        getContext().getSystemService(Vibrator.class).cancel();
        if (player != null) player.release();
        player = null;
    }

    /** Capacitor calls this whenever the page reloads. */
    @Override
    public void removeAllListeners() {
        super.removeAllListeners();
        execute(this::end);
    }

    @Override
    protected void handleOnDestroy() {
        execute(this::end);
    }
}
