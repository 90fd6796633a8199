package cn.chengyufang.phone;

import android.Manifest;
import android.location.LocationManager;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/** Declares the permission. src/platform/permissions.ts calls `requestPermissions`, which every plugin inherits. */
@CapacitorPlugin(
    name = "LocationAlways",
    permissions = @Permission(alias = "backgroundLocation", strings = { Manifest.permission.ACCESS_BACKGROUND_LOCATION })
)
public class LocationAlwaysPlugin extends Plugin {

    @PluginMethod
    public void hasGps(PluginCall call) {
        LocationManager manager = getContext().getSystemService(LocationManager.class);
        call.resolve(new JSObject().put("value", manager.getAllProviders().contains(LocationManager.GPS_PROVIDER)));
    }
}
