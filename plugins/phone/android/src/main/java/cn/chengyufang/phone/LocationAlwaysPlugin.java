package cn.chengyufang.phone;

import android.Manifest;
import com.getcapacitor.Plugin;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/** Only declares the permission. src/platform/permissions.ts calls `requestPermissions`, which every plugin inherits. */
@CapacitorPlugin(
    name = "LocationAlways",
    permissions = @Permission(alias = "backgroundLocation", strings = { Manifest.permission.ACCESS_BACKGROUND_LOCATION })
)
public class LocationAlwaysPlugin extends Plugin {}
