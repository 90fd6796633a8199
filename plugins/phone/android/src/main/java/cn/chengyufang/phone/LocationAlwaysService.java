package cn.chengyufang.phone;

import android.app.Notification;
import android.app.NotificationChannel;
import android.app.NotificationManager;
import android.app.Service;
import android.content.Intent;
import android.os.IBinder;

/** Lets the app run and locate the phone in the background. Android wants a notification for that. */
public class LocationAlwaysService extends Service {

    @Override
    public int onStartCommand(Intent intent, int flags, int startId) {
        NotificationChannel channel = new NotificationChannel("location", "后台位置服务", NotificationManager.IMPORTANCE_LOW);
        String title = intent.getStringExtra("title");
        String text = intent.getStringExtra("text");
        Notification notification = Notices.lasting(this, channel, title, text).build();
        try {
            startForeground(1, notification);
        } catch (RuntimeException error) {
            // The resident has just left the app, or taken the permission away.
        }
        return START_NOT_STICKY;
    }

    @Override
    public IBinder onBind(Intent intent) {
        return null;
    }
}
