package cn.chengyufang.phone;

import android.Manifest;
import com.getcapacitor.Plugin;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/** Only declares the permission. src/platform/permissions.ts calls `checkPermissions`, which every plugin inherits. */
@CapacitorPlugin(name = "Microphone", permissions = @Permission(alias = "microphone", strings = { Manifest.permission.RECORD_AUDIO }))
public class MicrophonePlugin extends Plugin {}
