#if canImport(AlipaySDK)
import AlipaySDK
import Capacitor

/// The native half of src/platform/alipay.ts.
@objc(AlipayPlugin)
public class AlipayPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "AlipayPlugin"
    public let jsName = "Alipay"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "isInstalled", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "pay", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "authorize", returnType: CAPPluginReturnPromise)
    ]
    /// The URL scheme with which Alipay returns to the app. Info.plist has to list it. Alipay wants only letters and digits.
    private let scheme = "velmoraalipay"

    override public func load() {
        NotificationCenter.default.addObserver(self, selector: #selector(opened(_:)), name: .capacitorOpenURL, object: nil)
    }

    /// Alipay replies by opening the app. The SDK then calls the callback of `pay` or `authorize`.
    @objc func opened(_ notification: Notification) {
        guard let link = (notification.object as? [String: Any])?["url"] as? URL, link.scheme == scheme else { return }
        AlipaySDK.defaultService().processOrder(withPaymentResult: link, standbyCallback: nil)
        AlipaySDK.defaultService().processAuth_V2Result(link, standbyCallback: nil)
    }

    @objc func isInstalled(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            call.resolve(["value": UIApplication.shared.canOpenURL(URL(string: "alipays://")!)])
        }
    }

    /// Needed for the page that the SDK opens on phones without Alipay: built with Xcode 26 or later, it may not find the window.
    private func nameWindow() {
        AlipaySDK.defaultService().targetWindow = bridge?.viewController?.view.window
    }

    @objc func pay(_ call: CAPPluginCall) {
        let order = call.getString("order", "")
        DispatchQueue.main.async {
            self.nameWindow()
            AlipaySDK.defaultService().payOrder(order, fromScheme: self.scheme) { self.answer(call, $0) }
        }
    }

    @objc func authorize(_ call: CAPPluginCall) {
        let info = call.getString("info", "")
        DispatchQueue.main.async {
            self.nameWindow()
            AlipaySDK.defaultService().auth_V2(withInfo: info, fromScheme: self.scheme) { self.answer(call, $0) }
        }
    }

    private func answer(_ call: CAPPluginCall, _ reply: [AnyHashable: Any]?) {
        var fields: [String: Any] = [:]
        for name in ["resultStatus", "memo", "result"] { fields[name] = reply?[name].map { "\($0)" } }
        call.resolve(fields)
    }
}
#endif
