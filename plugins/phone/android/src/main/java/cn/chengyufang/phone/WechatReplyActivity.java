package cn.chengyufang.phone;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.JSObject;
import com.tencent.mm.opensdk.constants.ConstantsAPI;
import com.tencent.mm.opensdk.modelbase.BaseReq;
import com.tencent.mm.opensdk.modelbase.BaseResp;
import com.tencent.mm.opensdk.modelpay.PayResp;
import com.tencent.mm.opensdk.openapi.IWXAPIEventHandler;

/** WeChat opens this with its replies, also when the phone has ended the app meanwhile. */
public class WechatReplyActivity extends Activity implements IWXAPIEventHandler {

    @Override
    protected void onCreate(Bundle state) {
        super.onCreate(state);
        read(getIntent());
    }

    @Override
    protected void onNewIntent(Intent intent) {
        super.onNewIntent(intent);
        read(intent);
    }

    private void read(Intent intent) {
        WechatPlugin.open(this).handleIntent(intent, this);
        startActivity(getPackageManager().getLaunchIntentForPackage(getPackageName()));
        finish();
    }

    @Override
    public void onReq(BaseReq request) {}

    @Override
    public void onResp(BaseResp reply) {
        JSObject event = new JSObject().put("errCode", reply.errCode);
        if (reply instanceof PayResp) event.put("type", "pay").put("prepayId", ((PayResp) reply).prepayId);
        else if (reply.getType() == ConstantsAPI.COMMAND_SENDMESSAGE_TO_WX) event.put("type", "share");
        else return;
        WechatReplies.deliver(event);
    }
}
