package cn.chengyufang.phone;

import com.alipay.sdk.app.AuthTask;
import com.alipay.sdk.app.PayTask;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;
import java.util.function.Supplier;

/** The native half of src/platform/alipay.ts. */
@CapacitorPlugin(name = "Alipay")
public class AlipayPlugin extends Plugin {

    @PluginMethod
    public void isInstalled(PluginCall call) {
        boolean found = getContext().getPackageManager().getLaunchIntentForPackage("com.eg.android.AlipayGphone") != null;
        call.resolve(new JSObject().put("value", found));
    }

    @PluginMethod
    public void pay(PluginCall call) {
        String order = call.getString("order");
        visit(call, () -> new PayTask(getActivity()).payV2(order, true));
    }

    @PluginMethod
    public void authorize(PluginCall call) {
        String info = call.getString("info");
        visit(call, () -> new AuthTask(getActivity()).authV2(info, true));
    }

    /** Uses a thread of its own: all plugins share one, and the resident may stay in Alipay for long. */
    private static void visit(PluginCall call, Supplier<Map<String, String>> alipay) {
        new Thread(() -> {
            JSObject reply = new JSObject();
            for (Map.Entry<String, String> field : alipay.get().entrySet()) reply.put(field.getKey(), field.getValue());
            call.resolve(reply);
        }).start();
    }
}
