package cn.chengyufang.phone;

import android.content.Intent;
import android.os.Bundle;
import android.os.Process;
import com.getcapacitor.BridgeActivity;
import java.io.File;

/** The window of the app. The generated MainActivity extends it. */
public class PhoneActivity extends BridgeActivity {

    /**
     * The web view can't start while the app's last process is still ending, or while Android updates it. In this process
     * it may then fail again each time, so the app starts once more in a new one. The intent says when, because Android
     * may use it again weeks later.
     */
    @Override
    protected void onCreate(Bundle state) {
        super.onCreate(state);
        deleteCopies();
        long now = System.currentTimeMillis();
        boolean isSecondStart = now - getIntent().getLongExtra("restartedAt", 0) < 60_000;
        if (bridge != null || isSecondStart) return;
        startActivity(Intent.makeRestartActivityTask(getComponentName()).putExtra("restartedAt", now));
        Process.killProcess(Process.myPid());
    }

    /**
     * Plugins leave copies of pictures and films in the cache: of each picture saved to the album, of photos for web pages,
     * and of whatever was taken or chosen when Android ended the app.
     */
    private void deleteCopies() {
        File[] copies = getCacheDir().listFiles((folder, name) -> name.matches(".+\\.(jpe?g|png|webp|gif|mp4)"));
        if (copies != null) for (File copy : copies) copy.delete();
    }

    /**
     * The camera plugin opens a loading screen while it reads the files that the resident has chosen. If it has read them
     * before the screen is there, the screen stays. So the page shows its own, see src/platform/file_picker.ts.
     */
    @Override
    public void startActivity(Intent intent) {
        boolean isLoadingScreen = String.valueOf(intent.getComponent()).contains("IONCAMRLoadingActivity");
        if (isLoadingScreen) bridge.triggerWindowJSEvent("albumChoice");
        else super.startActivity(intent);
    }
}
