package cn.chengyufang.phone;

import android.Manifest;
import android.content.Intent;
import android.content.pm.PackageManager;
import android.location.Location;
import android.location.LocationListener;
import android.location.LocationManager;
import android.os.Build;
import android.os.Bundle;
import android.os.Handler;
import android.os.Looper;
import android.os.PowerManager;
import android.os.SystemClock;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/**
 * The native half of src/platform/location_always.ts. Each measurement asks everything that can locate the phone, but for
 * 20 seconds at most: indoors, the search for satellites would never end, and empty the battery.
 */
@CapacitorPlugin(
    name = "LocationAlways",
    permissions = @Permission(alias = "backgroundLocation", strings = { Manifest.permission.ACCESS_BACKGROUND_LOCATION })
)
public class LocationAlwaysPlugin extends Plugin implements LocationListener {

    private final Handler main = new Handler(Looper.getMainLooper());
    private final Runnable tick = this::tick;
    private LocationManager locations;
    private PowerManager.WakeLock wakeLock;
    /** The page's call, which gets the positions. This and what follows are only used in the main thread. */
    private PluginCall watch;
    private long measuredAt;
    /** The most accurate position of the measurement that is under way. */
    private Location best;

    @Override
    public void load() {
        locations = getContext().getSystemService(LocationManager.class);
        PowerManager power = getContext().getSystemService(PowerManager.class);
        wakeLock = power.newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "chengyufang:location");
    }

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void start(PluginCall call) {
        call.setKeepAlive(true);
        main.post(() -> {
            end();
            watch = call;
            // Calls and messages arrive over a socket, which the server closes if the phone sleeps for a minute.
            wakeLock.acquire();
            keepRunning();
            measure();
            main.postDelayed(tick, 20_000);
        });
    }

    @PluginMethod
    public void stop(PluginCall call) {
        main.post(() -> {
            end();
            call.resolve();
        });
    }

    @Override
    protected void handleOnDestroy() {
        end();
    }

    /** Android refuses the service if the resident was just leaving the app. Then it starts when they return. */
    @Override
    protected void handleOnResume() {
        if (watch != null) keepRunning();
    }

    private void keepRunning() {
        Intent service = new Intent(getContext(), LocationAlwaysService.class);
        service.putExtra("title", watch.getString("title")).putExtra("text", watch.getString("text"));
        try {
            // Not `startForegroundService`: Android ends the app if the notification is late after that.
            getContext().startService(service);
        } catch (IllegalStateException error) {
            // The app isn't on the screen.
        }
    }

    private void end() {
        if (watch == null) return;
        watch.release(bridge);
        watch = null;
        best = null;
        locations.removeUpdates(this);
        main.removeCallbacks(tick);
        getContext().stopService(new Intent(getContext(), LocationAlwaysService.class));
        wakeLock.release();
    }

    private void tick() {
        notifyListeners("tick", new JSObject());
        finish();
        if (SystemClock.elapsedRealtime() - measuredAt >= watch.getInt("interval")) measure();
        main.postDelayed(tick, 20_000);
    }

    private void measure() {
        measuredAt = SystemClock.elapsedRealtime();
        for (String provider : locations.getProviders(true)) {
            try {
                locations.requestLocationUpdates(provider, 0, 0, this);
            } catch (RuntimeException error) {
                // The resident doesn't allow this one. Others may do.
            }
        }
    }

    @Override
    public void onLocationChanged(Location position) {
        // Android may still deliver one after `removeUpdates`.
        if (watch == null) return;
        if (best == null || position.getAccuracy() < best.getAccuracy()) best = position;
        if (best.getAccuracy() <= 100) finish();
    }

    private void finish() {
        locations.removeUpdates(this);
        if (best == null) return;
        JSObject position = new JSObject().put("timestamp", best.getTime()).put("accuracy", best.getAccuracy());
        watch.resolve(position.put("latitude", best.getLatitude()).put("longitude", best.getLongitude()));
        best = null;
    }

    // Android 8 to 10 call these, and would end the app without them.

    @Override
    public void onStatusChanged(String provider, int status, Bundle extras) {}

    @Override
    public void onProviderEnabled(String provider) {}

    @Override
    public void onProviderDisabled(String provider) {}

    @Override
    @PluginMethod
    public void checkPermissions(PluginCall call) {
        String name = isAskedApart() ? Manifest.permission.ACCESS_BACKGROUND_LOCATION : Manifest.permission.ACCESS_COARSE_LOCATION;
        boolean isAllowed = getContext().checkSelfPermission(name) == PackageManager.PERMISSION_GRANTED;
        call.resolve(new JSObject().put("backgroundLocation", isAllowed ? "granted" : "prompt"));
    }

    @Override
    @PluginMethod
    public void requestPermissions(PluginCall call) {
        if (isAskedApart()) super.requestPermissions(call);
        else checkPermissions(call);
    }

    /** Before Android 10, the permission for the location also holds in the background. */
    private static boolean isAskedApart() {
        return Build.VERSION.SDK_INT >= 29;
    }
}
