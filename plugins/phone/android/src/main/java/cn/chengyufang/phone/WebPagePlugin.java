package cn.chengyufang.phone;

import android.content.Intent;
import android.graphics.Bitmap;
import android.graphics.Canvas;
import android.net.Uri;
import android.net.http.SslError;
import android.util.Base64;
import android.view.View;
import android.view.ViewGroup;
import android.webkit.CookieManager;
import android.webkit.JavascriptInterface;
import android.webkit.SslErrorHandler;
import android.webkit.WebResourceError;
import android.webkit.WebResourceRequest;
import android.webkit.WebSettings;
import android.webkit.WebStorage;
import android.webkit.WebView;
import android.webkit.WebViewClient;
import android.widget.Toast;
import androidx.webkit.WebStorageCompat;
import androidx.webkit.WebViewCompat;
import androidx.webkit.WebViewFeature;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.ByteArrayOutputStream;
import java.util.Arrays;
import java.util.HashMap;
import java.util.Iterator;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.function.Consumer;
import org.json.JSONException;

/** The native half of src/platform/native_web_host.ts: shows other sites in web views of their own, over the app's. */
@CapacitorPlugin(name = "WebPage")
public class WebPagePlugin extends Plugin {

    /** Web views that accept a message listener, but never call it: github.com/element-hq/element-x-android/pull/6640 */
    private static final Set<String> SILENT = Set.of("com.huawei.webview", "com.hihonor.webview");

    private final Map<String, Page> pages = new HashMap<>();
    private WebPageChrome chrome;

    @Override
    public void load() {
        // Created now, because its file chooser has to be registered before the app's activity starts.
        chrome = new WebPageChrome(bridge, (event, data) -> notifyListeners(event, data));
    }

    /**
     * Capacitor calls this whenever the app's own page reloads. The reloaded page doesn't know the web pages that it
     * had opened. Unless they are closed here, they stay on top.
     */
    @Override
    public void removeAllListeners() {
        super.removeAllListeners();
        for (Page page : pages.values()) page.end();
        pages.clear();
    }

    /** Pauses the web pages, so that no site follows the phone's location in the background. */
    @Override
    protected void handleOnPause() {
        for (Page page : pages.values()) page.view.onPause();
    }

    @Override
    protected void handleOnResume() {
        for (Page page : pages.values()) page.view.onResume();
    }

    @PluginMethod
    public void open(PluginCall call) {
        getActivity().runOnUiThread(() -> {
            pages.put(call.getString("page"), new Page(call));
            call.resolve();
        });
    }

    @PluginMethod
    public void place(PluginCall call) {
        with(call, (page) -> {
            View app = bridge.getWebView();
            float density = getContext().getResources().getDisplayMetrics().density;
            ViewGroup.LayoutParams size = page.view.getLayoutParams();
            size.width = Math.round(call.getFloat("width") * density);
            size.height = Math.round(call.getFloat("height") * density);
            page.view.setLayoutParams(size);
            page.view.setX(app.getX() + call.getFloat("x") * density);
            page.view.setY(app.getY() + call.getFloat("y") * density);
            call.resolve();
        });
    }

    @PluginMethod
    public void show(PluginCall call) {
        with(call, (page) -> {
            page.view.setVisibility(call.getBoolean("isShown") ? View.VISIBLE : View.INVISIBLE);
            call.resolve();
        });
    }

    @PluginMethod
    public void picture(PluginCall call) {
        with(call, (page) -> {
            if (page.view.getWidth() == 0 || page.view.getHeight() == 0) {
                call.reject("not on the screen yet");
                return;
            }
            Bitmap picture = Bitmap.createBitmap(page.view.getWidth(), page.view.getHeight(), Bitmap.Config.RGB_565);
            Canvas canvas = new Canvas(picture);
            canvas.translate(-page.view.getScrollX(), -page.view.getScrollY());
            page.view.draw(canvas);
            ByteArrayOutputStream jpeg = new ByteArrayOutputStream();
            picture.compress(Bitmap.CompressFormat.JPEG, 80, jpeg);
            call.resolve(new JSObject().put("jpeg", Base64.encodeToString(jpeg.toByteArray(), Base64.NO_WRAP)));
        });
    }

    @PluginMethod
    public void visit(PluginCall call) {
        Map<String, String> headers = new HashMap<>();
        JSObject given = call.getObject("headers");
        for (Iterator<String> names = given.keys(); names.hasNext();) {
            String name = names.next();
            headers.put(name, given.getString(name));
        }
        with(call, (page) -> {
            String address = call.getString("address");
            page.headersOrigin = headers.isEmpty() ? null : originOf(Uri.parse(address));
            page.view.loadUrl(address, headers);
            call.resolve();
        });
    }

    @PluginMethod
    public void reload(PluginCall call) {
        with(call, (page) -> {
            page.view.reload();
            call.resolve();
        });
    }

    @PluginMethod
    public void run(PluginCall call) {
        with(call, (page) ->
            page.view.evaluateJavascript(call.getString("script"), (json) -> {
                try {
                    call.resolve(new JSObject("{\"answer\":" + json + "}"));
                } catch (JSONException error) {
                    call.reject("no JSON", error);
                }
            })
        );
    }

    @PluginMethod
    public void goBack(PluginCall call) {
        with(call, (page) -> {
            boolean goes = page.view.canGoBack();
            if (goes) page.view.goBack();
            call.resolve(new JSObject().put("value", goes));
        });
    }

    /** The app's own data in the web view is deleted, too, but it can fetch that again. */
    @PluginMethod
    public void forget(PluginCall call) {
        with(call, (page) -> {
            WebStorage storage = WebStorage.getInstance();
            if (WebViewFeature.isFeatureSupported(WebViewFeature.DELETE_BROWSING_DATA)) {
                WebStorageCompat.deleteBrowsingData(storage, call::resolve);
            } else {
                storage.deleteAllData();
                page.view.clearCache(true);
                CookieManager.getInstance().removeAllCookies((removed) -> call.resolve());
            }
        });
    }

    @PluginMethod
    public void answer(PluginCall call) {
        getActivity().runOnUiThread(() -> {
            chrome.answer(call.getString("question"), call.getBoolean("isAllowed"));
            call.resolve();
        });
    }

    @PluginMethod
    public void close(PluginCall call) {
        with(call, (page) -> {
            pages.remove(call.getString("page"));
            page.end();
            call.resolve();
        });
    }

    private void with(PluginCall call, Consumer<Page> step) {
        getActivity().runOnUiThread(() -> {
            Page page = pages.get(call.getString("page"));
            if (page == null) call.reject("the page is closed");
            else step.accept(page);
        });
    }

    private static String originOf(Uri address) {
        return address.getScheme() + "://" + address.getAuthority();
    }

    private class Page extends WebViewClient {

        final WebView view = new WebView(getActivity());
        /** The only site that may get the headers of the last visit. */
        String headersOrigin;
        private final String name;
        private final List<String> askedHosts;
        private boolean hasFailed;
        /** The last address whose certificate was wrong. Android reports such a page as finished. */
        private String untrusted;

        Page(PluginCall call) {
            name = call.getString("page");
            askedHosts = Arrays.asList(call.getString("askedHosts").split(","));
            view.getSettings().setJavaScriptEnabled(true);
            view.getSettings().setDomStorageEnabled(true);
            view.getSettings().setAllowFileAccess(false);
            view.getSettings().setMediaPlaybackRequiresUserGesture(false);
            // As on iPhones, a page that is made for a fixed width fits into the screen, and the resident can enlarge it.
            view.getSettings().setUseWideViewPort(true);
            view.getSettings().setLoadWithOverviewMode(true);
            view.getSettings().setBuiltInZoomControls(true);
            view.getSettings().setDisplayZoomControls(false);
            // Keeps the phone's text-size setting out, as on iPhones: pages have no room for larger letters.
            view.getSettings().setTextZoom(100);
            view.setWebViewClient(this);
            view.setWebChromeClient(chrome);
            view.setDownloadListener((address, agent, disposition, type, length) -> openOutside(address));
            String trusted = call.getString("trustedOrigin");
            if (trusted != null && SILENT.contains(WebView.getCurrentWebViewPackage().packageName)) {
                view.addJavascriptInterface(new Channel(trusted), call.getString("channel"));
            } else if (trusted != null) {
                WebViewCompat.addWebMessageListener(view, call.getString("channel"), Set.of(trusted), (from, message, origin, isMainFrame, reply) -> {
                    if (isMainFrame) tell("message", new JSObject().put("text", message.getData()).put("origin", origin.toString()));
                });
            } else {
                // As on iPhones, pictures of other sites may come without HTTPS. Scripts may not.
                view.getSettings().setMixedContentMode(WebSettings.MIXED_CONTENT_COMPATIBILITY_MODE);
            }
            view.setVisibility(View.INVISIBLE);
            ((ViewGroup) bridge.getWebView().getParent()).addView(view, new ViewGroup.LayoutParams(0, 0));
        }

        void end() {
            ((ViewGroup) view.getParent()).removeView(view);
            view.destroy();
        }

        /** Every site in the view can reach it, so it only listens while the trusted one is open. */
        private class Channel {

            private final String trusted;

            Channel(String trusted) {
                this.trusted = trusted;
            }

            @JavascriptInterface
            public void postMessage(String text) {
                getActivity().runOnUiThread(() -> {
                    boolean isOpen = trusted.equals(originOf(Uri.parse(String.valueOf(view.getUrl()))));
                    if (isOpen) tell("message", new JSObject().put("text", text).put("origin", trusted));
                });
            }
        }

        private void tell(String event, JSObject data) {
            notifyListeners(event, data.put("page", name));
        }

        /** Hands a file that the web view can't show to another app. */
        private void openOutside(String address) {
            try {
                getActivity().startActivity(new Intent(Intent.ACTION_VIEW, Uri.parse(address)));
            } catch (RuntimeException error) {
                // No app opens the file, or its address is too long: that of a picture drawn by the page holds all of it.
                Toast.makeText(getActivity(), "暂时无法打开外部应用", Toast.LENGTH_SHORT).show();
            }
        }

        @Override
        public boolean shouldOverrideUrlLoading(WebView view, WebResourceRequest request) {
            Uri address = request.getUrl();
            String scheme = String.valueOf(address.getScheme());
            boolean isInFrame = !request.isForMainFrame();
            boolean isWeb = scheme.equals("https") || scheme.equals("http");
            if (isWeb && !askedHosts.contains(address.getHost())) {
                // Many web views also send the headers to the target of a redirect, so it is loaded again without them.
                boolean leaks = headersOrigin != null && !isInFrame && request.isRedirect() && !originOf(address).equals(headersOrigin);
                if (leaks) view.loadUrl(address.toString());
                return leaks;
            }
            if (isInFrame && Set.of("about", "data", "blob").contains(scheme)) return false;
            tell("leaves", new JSObject().put("address", address.toString()).put("isInFrame", isInFrame));
            return true;
        }

        @Override
        public void onPageStarted(WebView view, String address, Bitmap icon) {
            hasFailed = false;
            tell("started", new JSObject().put("address", address));
        }

        @Override
        public void onPageFinished(WebView view, String address) {
            if (hasFailed) return;
            if (address.equals(untrusted)) {
                untrusted = null;
                tell("failed", new JSObject());
                return;
            }
            // Android also reports links that were given up: the page in view stays, and may belong to another site.
            boolean isInView = originOf(Uri.parse(address)).equals(originOf(Uri.parse(String.valueOf(view.getUrl()))));
            tell("finished", new JSObject().put("address", isInView ? address : "").put("title", view.getTitle()));
        }

        @Override
        public void onReceivedError(WebView view, WebResourceRequest request, WebResourceError error) {
            if (!request.isForMainFrame()) return;
            hasFailed = true;
            tell("failed", new JSObject());
        }

        @Override
        public void onReceivedSslError(WebView view, SslErrorHandler handler, SslError error) {
            untrusted = error.getUrl();
            handler.cancel();
        }
    }
}
