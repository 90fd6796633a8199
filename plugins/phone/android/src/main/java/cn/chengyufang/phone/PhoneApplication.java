package cn.chengyufang.phone;

import android.app.Application;

/** Runs first in each process of the app, also in the one where Umeng waits for pushes. */
public class PhoneApplication extends Application {

    @Override
    public void onCreate() {
        super.onCreate();
        PushPlugin.start(this);
    }
}
