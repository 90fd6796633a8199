import AVFoundation
import Capacitor

/// Says whether the app may use the microphone, for src/platform/permissions.ts.
@objc(MicrophonePlugin)
public class MicrophonePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "MicrophonePlugin"
    public let jsName = "Microphone"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "checkPermissions", returnType: CAPPluginReturnPromise)
    ]

    @objc override public func checkPermissions(_ call: CAPPluginCall) {
        let states: [AVAuthorizationStatus: String] = [.authorized: "granted", .notDetermined: "prompt"]
        call.resolve(["microphone": states[AVCaptureDevice.authorizationStatus(for: .audio)] ?? "denied"])
    }
}
