package cn.chengyufang.phone;

import android.content.Context;
import android.content.Intent;
import android.content.SharedPreferences;
import android.net.Uri;
import android.util.Base64;
import androidx.core.content.FileProvider;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.tencent.mm.opensdk.modelmsg.SendMessageToWX;
import com.tencent.mm.opensdk.modelmsg.WXImageObject;
import com.tencent.mm.opensdk.modelmsg.WXMediaMessage;
import com.tencent.mm.opensdk.modelmsg.WXWebpageObject;
import com.tencent.mm.opensdk.modelpay.PayReq;
import com.tencent.mm.opensdk.openapi.IWXAPI;
import com.tencent.mm.opensdk.openapi.WXAPIFactory;
import java.io.File;
import java.io.IOException;
import java.nio.file.Files;
import java.util.UUID;

/** The native half of src/platform/wechat.ts. */
@CapacitorPlugin(name = "Wechat")
public class WechatPlugin extends Plugin {

    private IWXAPI wechat;

    /** Uses the application id that was registered last: a reply can start the app before `register` is called. */
    static IWXAPI open(Context context) {
        return WXAPIFactory.createWXAPI(context, memory(context).getString("appId", ""), true);
    }

    private static SharedPreferences memory(Context context) {
        return context.getSharedPreferences("wechat", Context.MODE_PRIVATE);
    }

    @Override
    public void load() {
        wechat = open(getContext());
        WechatReplies.listen((reply) -> notifyListeners("reply", reply, true));
    }

    @Override
    protected void handleOnDestroy() {
        WechatReplies.listen(null);
    }

    @PluginMethod
    public void register(PluginCall call) {
        String appId = call.getString("appId");
        memory(getContext()).edit().putString("appId", appId).apply();
        wechat = WXAPIFactory.createWXAPI(getContext(), appId, true);
        answer(call, wechat.registerApp(appId));
    }

    @PluginMethod
    public void isInstalled(PluginCall call) {
        answer(call, wechat.isWXAppInstalled());
    }

    @PluginMethod
    public void pay(PluginCall call) {
        PayReq request = new PayReq();
        request.appId = call.getString("appId");
        request.partnerId = call.getString("partnerId");
        request.prepayId = call.getString("prepayId");
        request.packageValue = call.getString("package");
        request.nonceStr = call.getString("nonceStr");
        // Small numbers arrive as an Integer, which `getLong` doesn't take.
        request.timeStamp = call.getData().optString("timestamp");
        request.sign = call.getString("sign");
        answer(call, wechat.sendReq(request));
    }

    @PluginMethod
    public void share(PluginCall call) {
        SendMessageToWX.Req request = new SendMessageToWX.Req();
        request.transaction = UUID.randomUUID().toString();
        request.scene = "moments".equals(call.getString("scene"))
            ? SendMessageToWX.Req.WXSceneTimeline
            : SendMessageToWX.Req.WXSceneSession;
        try {
            request.message = new WXMediaMessage(content(call));
        } catch (IOException error) {
            call.reject("the picture can't be stored", error);
            return;
        }
        request.message.title = call.getString("title");
        request.message.description = call.getString("description");
        String thumbnail = call.getString("thumbnail");
        if (thumbnail != null) request.message.thumbData = bytes(thumbnail);
        answer(call, wechat.sendReq(request));
    }

    @PluginMethod
    public void repeatReply(PluginCall call) {
        JSObject reply = WechatReplies.takeLaunchReply();
        if (reply != null) notifyListeners("reply", reply, true);
        call.resolve();
    }

    private WXMediaMessage.IMediaObject content(PluginCall call) throws IOException {
        String page = call.getString("webPage");
        if (page != null) return new WXWebpageObject(page);
        String image = call.getString("image");
        WXImageObject picture = new WXImageObject();
        picture.setImagePath(readable(image == null ? new File(call.getString("imagePath")) : store(bytes(image))));
        return picture;
    }

    /** Saves a picture as a file: Android only lets apps send small amounts of data to each other directly. */
    private File store(byte[] image) throws IOException {
        File file = new File(getContext().getCacheDir(), "shared.png");
        Files.write(file.toPath(), image);
        return file;
    }

    /** Gives WeChat permission to read one of the app's files. Returns the file's address. */
    private String readable(File file) {
        Uri address = FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", file);
        getContext().grantUriPermission("com.tencent.mm", address, Intent.FLAG_GRANT_READ_URI_PERMISSION);
        return address.toString();
    }

    private static byte[] bytes(String base64) {
        return Base64.decode(base64, Base64.DEFAULT);
    }

    private static void answer(PluginCall call, boolean value) {
        call.resolve(new JSObject().put("value", value));
    }
}
