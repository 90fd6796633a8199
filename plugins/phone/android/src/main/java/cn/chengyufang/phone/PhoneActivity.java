package cn.chengyufang.phone;

import android.content.Intent;
import com.getcapacitor.BridgeActivity;

/** The window of the app. The generated MainActivity extends it. */
public class PhoneActivity extends BridgeActivity {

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
