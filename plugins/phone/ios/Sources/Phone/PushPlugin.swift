#if canImport(UMPush)
import Capacitor
import UMCommon
import UMPush
import UserNotifications

/// The native half of src/platform/push.ts, by way of Umeng.
@objc(PushPlugin)
public class PushPlugin: CAPPlugin, CAPBridgedPlugin, NotificationHandlerProtocol {
    public let identifier = "PushPlugin"
    public let jsName = "Push"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "checkPermissions", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "requestPermissions", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "register", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "registeredId", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "setEnabled", returnType: CAPPluginReturnPromise)
    ]
    private var deviceToken = ""
    /// Runs when the device token arrives: once started, Umeng keeps it from the app.
    private var startUmeng: (() -> Void)?

    override public func load() {
        bridge?.notificationRouter.pushNotificationHandler = self
        NotificationCenter.default.addObserver(
            self, selector: #selector(registered(_:)), name: .capacitorDidRegisterForRemoteNotifications, object: nil)
    }

    @objc func registered(_ notification: Notification) {
        guard let token = notification.object as? Data else { return }
        deviceToken = token.map { String(format: "%02x", $0) }.joined()
        tell("deviceToken", deviceToken)
        startUmeng?()
        startUmeng = nil
        UMessage.registerDeviceToken(token)
    }

    private func tell(_ event: String, _ text: String) {
        notifyListeners(event, data: ["text": text], retainUntilConsumed: true)
    }

    private func tell(_ event: String, _ notification: UNNotification) {
        let json = try? JSONSerialization.data(withJSONObject: notification.request.content.userInfo)
        tell(event, String(data: json ?? Data(), encoding: .utf8) ?? "")
    }

    public func willPresent(notification: UNNotification) -> UNNotificationPresentationOptions {
        tell("notificationReceived", notification)
        return [.banner, .list, .sound]
    }

    public func didReceive(response: UNNotificationResponse) {
        // Umeng would show the push again in its own dialog if the app is open.
        UMessage.setAutoAlert(false)
        UMessage.didReceiveRemoteNotification(response.notification.request.content.userInfo)
        tell("notificationOpened", response.notification)
    }

    @objc override public func checkPermissions(_ call: CAPPluginCall) {
        UNUserNotificationCenter.current().getNotificationSettings { settings in
            let states: [UNAuthorizationStatus: String] = [.notDetermined: "prompt", .denied: "denied"]
            call.resolve(["notifications": states[settings.authorizationStatus] ?? "granted"])
        }
    }

    @objc override public func requestPermissions(_ call: CAPPluginCall) {
        UNUserNotificationCenter.current().requestAuthorization(options: [.alert, .badge, .sound]) { isGranted, _ in
            call.resolve(["notifications": isGranted ? "granted" : "denied"])
        }
    }

    @objc func register(_ call: CAPPluginCall) {
        let key = call.getString("iosKey", "")
        let channel = call.getString("channel", "")
        DispatchQueue.main.async {
            self.startUmeng = {
                UMConfigure.initWithAppkey(key, channel: channel)
                UMessage.registerForRemoteNotifications(launchOptions: nil, entity: UMessageRegisterEntity()) { _, _ in }
            }
            UIApplication.shared.registerForRemoteNotifications()
            call.resolve()
        }
    }

    @objc func registeredId(_ call: CAPPluginCall) {
        call.resolve(["value": deviceToken])
    }

    @objc func setEnabled(_ call: CAPPluginCall) {
        let isEnabled = call.getBool("enabled", true)
        DispatchQueue.main.async {
            if isEnabled {
                UIApplication.shared.registerForRemoteNotifications()
            } else {
                self.startUmeng = nil
                UIApplication.shared.unregisterForRemoteNotifications()
            }
            call.resolve()
        }
    }
}
#endif
