#if canImport(WechatOpenSDK)
import Capacitor
import WechatOpenSDK

/// The native half of src/platform/wechat.ts.
@objc(WechatPlugin)
public class WechatPlugin: CAPPlugin, CAPBridgedPlugin, WXApiDelegate {
    public let identifier = "WechatPlugin"
    public let jsName = "Wechat"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "register", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "isInstalled", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "pay", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "share", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "repeatReply", returnType: CAPPluginReturnPromise)
    ]
    private var isRegistered = false
    /// A link from WeChat that arrived before `register`. `repeatReply` reads it.
    private var launchLink: URL?
    /// Where the last payment's id is stored: WeChat's reply doesn't contain it, and iOS may end the app meanwhile.
    private let paymentKey = "wechat_prepay_id"

    override public func load() {
        for name in [Notification.Name.capacitorOpenURL, .capacitorOpenUniversalLink] {
            NotificationCenter.default.addObserver(self, selector: #selector(opened(_:)), name: name, object: nil)
        }
    }

    @objc func opened(_ notification: Notification) {
        guard let link = (notification.object as? [String: Any])?["url"] as? URL else { return }
        if isRegistered { read(link) } else { launchLink = link }
    }

    private func read(_ link: URL) {
        if link.scheme == "https" {
            let activity = NSUserActivity(activityType: NSUserActivityTypeBrowsingWeb)
            activity.webpageURL = link
            WXApi.handleOpenUniversalLink(activity, delegate: self)
        } else {
            WXApi.handleOpen(link, delegate: self)
        }
    }

    public func onResp(_ reply: BaseResp) {
        let code = Int(reply.errCode)
        if reply is PayResp {
            let payment = UserDefaults.standard.string(forKey: paymentKey) ?? ""
            notifyListeners("reply", data: ["type": "pay", "errCode": code, "prepayId": payment], retainUntilConsumed: true)
        } else if reply is SendMessageToWXResp {
            notifyListeners("reply", data: ["type": "share", "errCode": code], retainUntilConsumed: true)
        }
    }

    @objc func register(_ call: CAPPluginCall) {
        let link = getConfig().getString("universalLink") ?? ""
        DispatchQueue.main.async {
            self.isRegistered = WXApi.registerApp(call.getString("appId", ""), universalLink: link)
            call.resolve(["value": self.isRegistered])
        }
    }

    @objc func isInstalled(_ call: CAPPluginCall) {
        DispatchQueue.main.async { call.resolve(["value": WXApi.isWXAppInstalled()]) }
    }

    @objc func pay(_ call: CAPPluginCall) {
        let request = PayReq()
        request.partnerId = call.getString("partnerId", "")
        request.prepayId = call.getString("prepayId", "")
        request.package = call.getString("package", "")
        request.nonceStr = call.getString("nonceStr", "")
        request.timeStamp = UInt32(clamping: call.getInt("timestamp", 0))
        request.sign = call.getString("sign", "")
        UserDefaults.standard.set(request.prepayId, forKey: paymentKey)
        send(request, call)
    }

    @objc func share(_ call: CAPPluginCall) {
        let message = WXMediaMessage()
        message.title = call.getString("title", "")
        message.description = call.getString("description", "")
        message.thumbData = call.getString("thumbnail").flatMap { Data(base64Encoded: $0) }
        if let address = call.getString("webPage") {
            let page = WXWebpageObject()
            page.webpageUrl = address
            message.mediaObject = page
        } else {
            let picture = WXImageObject()
            let file = URL(fileURLWithPath: call.getString("imagePath", ""))
            picture.imageData = (call.getString("image").flatMap { Data(base64Encoded: $0) } ?? (try? Data(contentsOf: file))) ?? Data()
            message.mediaObject = picture
        }
        let request = SendMessageToWXReq()
        request.bText = false
        request.message = message
        request.scene = Int32((call.getString("scene") == "moments" ? WXSceneTimeline : WXSceneSession).rawValue)
        send(request, call)
    }

    private func send(_ request: BaseReq, _ call: CAPPluginCall) {
        DispatchQueue.main.async {
            WXApi.send(request) { opened in call.resolve(["value": opened]) }
        }
    }

    @objc func repeatReply(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            if let link = self.launchLink { self.read(link) }
            self.launchLink = nil
            call.resolve()
        }
    }
}
#endif
