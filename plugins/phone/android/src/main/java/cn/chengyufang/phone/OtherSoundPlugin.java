package cn.chengyufang.phone;

import android.content.Context;
import android.media.AudioManager;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Says whether music is playing or a call is going on, for src/platform/other_sound.ts. */
@CapacitorPlugin(name = "OtherSound")
public class OtherSoundPlugin extends Plugin {

    @PluginMethod
    public void isOn(PluginCall call) {
        AudioManager audio = (AudioManager) getContext().getSystemService(Context.AUDIO_SERVICE);
        boolean isCalling = audio.getMode() != AudioManager.MODE_NORMAL;
        boolean isMusicOn = audio.isMusicActive();
        // Only in a Bluetooth headset do recordings end music. Without one, this may be an app that plays silence all day, so
        // that the phone doesn't end it.
        boolean isSure = isCalling || (isMusicOn && audio.isBluetoothA2dpOn());
        call.resolve(new JSObject().put("value", isSure).put("isMaybe", isMusicOn));
    }
}
