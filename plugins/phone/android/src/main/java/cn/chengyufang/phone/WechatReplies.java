package cn.chengyufang.phone;

import com.getcapacitor.JSObject;
import java.util.function.Consumer;

/** Takes WeChat's replies to the app's page. One that starts the app is kept until the page asks for it. */
final class WechatReplies {

    private static Consumer<JSObject> listener;
    private static JSObject launchReply;

    static synchronized void listen(Consumer<JSObject> to) {
        listener = to;
    }

    static synchronized void deliver(JSObject reply) {
        if (listener == null) launchReply = reply;
        else listener.accept(reply);
    }

    static synchronized JSObject takeLaunchReply() {
        JSObject reply = launchReply;
        launchReply = null;
        return reply;
    }
}
