package cn.chengyufang.phone;

import android.app.AlertDialog;
import android.content.ContentResolver;
import android.content.Context;
import android.content.Intent;
import android.graphics.Bitmap;
import android.graphics.ImageDecoder;
import android.net.Uri;
import android.os.Build;
import android.webkit.GeolocationPermissions;
import android.webkit.JsPromptResult;
import android.webkit.JsResult;
import android.webkit.PermissionRequest;
import android.webkit.ValueCallback;
import android.webkit.WebView;
import androidx.core.content.FileProvider;
import com.getcapacitor.Bridge;
import com.getcapacitor.BridgeWebChromeClient;
import com.getcapacitor.JSArray;
import com.getcapacitor.JSObject;
import java.io.File;
import java.io.FileOutputStream;
import java.io.OutputStream;
import java.util.Arrays;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import java.util.UUID;
import java.util.function.BiConsumer;
import java.util.function.Consumer;
import java.util.stream.Collectors;

/** Asks the app before a site uses camera, microphone or location. Capacitor's own client allows it to every site. */
class WebPageChrome extends BridgeWebChromeClient {

    private static final Map<String, String> DEVICES = Map.of(
        PermissionRequest.RESOURCE_VIDEO_CAPTURE, "camera",
        PermissionRequest.RESOURCE_AUDIO_CAPTURE, "microphone"
    );

    private final Bridge bridge;
    private final BiConsumer<String, JSObject> tell;
    private final Map<String, Consumer<Boolean>> questions = new HashMap<>();

    WebPageChrome(Bridge bridge, BiConsumer<String, JSObject> tell) {
        super(bridge);
        this.bridge = bridge;
        this.tell = tell;
    }

    private void ask(String site, List<String> devices, Consumer<Boolean> then) {
        String question = UUID.randomUUID().toString();
        questions.put(question, then);
        tell.accept("wants", new JSObject().put("question", question).put("site", site).put("devices", new JSArray(devices)));
    }

    void answer(String question, boolean isAllowed) {
        Consumer<Boolean> then = questions.remove(question);
        if (then != null) then.accept(isAllowed);
    }

    @Override
    public void onPermissionRequest(PermissionRequest request) {
        List<String> wanted = Arrays.asList(request.getResources());
        if (!DEVICES.keySet().containsAll(wanted)) {
            request.deny();
            return;
        }
        ask(request.getOrigin().toString(), wanted.stream().map(DEVICES::get).collect(Collectors.toList()), (isAllowed) -> {
            if (isAllowed) request.grant(request.getResources());
            else request.deny();
        });
    }

    @Override
    public void onGeolocationPermissionsShowPrompt(String origin, GeolocationPermissions.Callback callback) {
        ask(origin, List.of("location"), (isAllowed) -> callback.invoke(origin, isAllowed, false));
    }

    /**
     * Offers the camera besides the album. The default chooser only opens it when the page asks for nothing else, and
     * only for the types "image/*" and "video/*".
     */
    @Override
    public boolean onShowFileChooser(WebView view, ValueCallback<Uri[]> files, FileChooserParams wish) {
        String types = String.join(",", wish.getAcceptTypes());
        boolean isPicture = types.isEmpty() || types.contains("image/") || types.contains("*/*");
        ValueCallback<Uri[]> scaled = (chosen) -> new Thread(() -> {
            // Several stay as they are: the resident would wait for seconds.
            if (chosen != null && chosen.length == 1) chosen[0] = scale(chosen[0]);
            bridge.getActivity().runOnUiThread(() -> files.onReceiveValue(chosen));
        }).start();
        if (wish.isCaptureEnabled() && (isPicture || types.contains("video/"))) {
            return super.onShowFileChooser(view, scaled, new Capture(wish, isPicture ? "image/*" : "video/*"));
        }
        if (!isPicture) return super.onShowFileChooser(view, files, wish);
        new AlertDialog.Builder(bridge.getActivity())
            .setItems(new String[] { "拍照", "从相册选择" }, (dialog, choice) ->
                super.onShowFileChooser(view, scaled, choice == 0 ? new Capture(wish, "image/*") : wish)
            )
            .setOnCancelListener((dialog) -> files.onReceiveValue(null))
            .show();
        return true;
    }

    /**
     * Copies a photo with at most 2048 pixels a side, and deletes the camera's own file, which would stay on the phone.
     * Returns any other file as it is, and on Android 8, which has no ImageDecoder, photos too.
     */
    private Uri scale(Uri file) {
        Context context = bridge.getContext();
        ContentResolver resolver = context.getContentResolver();
        String ownFiles = context.getPackageName() + ".fileprovider";
        try {
            if (Build.VERSION.SDK_INT < Build.VERSION_CODES.P || !"image/jpeg".equals(resolver.getType(file))) return file;
            Bitmap photo = ImageDecoder.decodeBitmap(ImageDecoder.createSource(resolver, file), (decoder, info, source) -> {
                int width = info.getSize().getWidth();
                int height = info.getSize().getHeight();
                // Only the width of long pictures counts: a product's description would become unreadable.
                float part = Math.min(1, 2048f / (height > 3 * width ? width : Math.max(width, height)));
                decoder.setTargetSize(Math.round(width * part), Math.round(height * part));
                decoder.setAllocator(ImageDecoder.ALLOCATOR_SOFTWARE);
            });
            File copy = File.createTempFile("photo", ".jpg", context.getCacheDir());
            try (OutputStream jpeg = new FileOutputStream(copy)) {
                if (!photo.compress(Bitmap.CompressFormat.JPEG, 85, jpeg)) return file;
            }
            Uri scaled = FileProvider.getUriForFile(context, ownFiles, copy);
            if (ownFiles.equals(file.getAuthority())) resolver.delete(file, null, null);
            return scaled;
        } catch (Exception | OutOfMemoryError error) {
            return file;
        }
    }

    private static class Capture extends FileChooserParams {

        private final FileChooserParams wish;
        private final String type;

        Capture(FileChooserParams wish, String type) {
            this.wish = wish;
            this.type = type;
        }

        @Override
        public boolean isCaptureEnabled() {
            return true;
        }

        @Override
        public String[] getAcceptTypes() {
            return new String[] { type };
        }

        @Override
        public int getMode() {
            return wish.getMode();
        }

        @Override
        public CharSequence getTitle() {
            return wish.getTitle();
        }

        @Override
        public String getFilenameHint() {
            return wish.getFilenameHint();
        }

        @Override
        public Intent createIntent() {
            return wish.createIntent();
        }
    }

    // `false` shows the web view's own dialogs. Unlike Capacitor's, they name the site and use the phone's language.

    @Override
    public boolean onJsAlert(WebView view, String url, String message, JsResult result) {
        return false;
    }

    @Override
    public boolean onJsConfirm(WebView view, String url, String message, JsResult result) {
        return false;
    }

    @Override
    public boolean onJsPrompt(WebView view, String url, String message, String value, JsPromptResult result) {
        return false;
    }
}
