package cn.chengyufang.phone;

import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.PendingIntent;
import android.content.Context;
import android.content.Intent;

/** What the app's own notifications have in common. */
final class Notices {

    /** A notification that stays until the app takes it away. A tap opens the app. */
    static Notification.Builder lasting(Context context, NotificationChannel channel, String title, String text) {
        context.getSystemService(NotificationManager.class).createNotificationChannel(channel);
        Intent app = context.getPackageManager().getLaunchIntentForPackage(context.getPackageName());
        return new Notification.Builder(context, channel.getId())
            .setSmallIcon(smallIcon(context))
            .setContentTitle(title)
            .setContentText(text)
            .setContentIntent(PendingIntent.getActivity(context, 0, app, PendingIntent.FLAG_IMMUTABLE))
            .setOngoing(true);
    }

    /** The app's own icon would crash the system's interface on Android 8.0. */
    static int smallIcon(Context context) {
        return context.getResources().getIdentifier("notification", "drawable", context.getPackageName());
    }
}
