package cn.chengyufang.phone;

import android.Manifest;
import com.getcapacitor.Plugin;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;

/** Answers `checkPermissions`, which every plugin has, for src/platform/permissions.ts. */
@CapacitorPlugin(name = "Microphone", permissions = @Permission(alias = "microphone", strings = { Manifest.permission.RECORD_AUDIO }))
public class MicrophonePlugin extends Plugin {}
