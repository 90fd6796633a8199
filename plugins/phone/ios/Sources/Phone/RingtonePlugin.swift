import Capacitor
import UserNotifications

/// Tells who is calling while the app isn't in front, for src/platform/ringtone.ts. Each `show` replaces the last notification
/// and sounds again. A single long sound may go on after the call, and the phone's own ring tone is only for pushes.
@objc(RingtonePlugin)
public class RingtonePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "RingtonePlugin"
    public let jsName = "Ringtone"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "show", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "hide", returnType: CAPPluginReturnPromise)
    ]

    @objc func show(_ call: CAPPluginCall) {
        let content = UNMutableNotificationContent()
        content.title = call.getString("title", "")
        content.body = call.getString("text", "")
        content.sound = .default
        UNUserNotificationCenter.current().add(UNNotificationRequest(identifier: "call", content: content, trigger: nil))
        call.resolve()
    }

    @objc func hide(_ call: CAPPluginCall) {
        UNUserNotificationCenter.current().removeDeliveredNotifications(withIdentifiers: ["call"])
        call.resolve()
    }
}
