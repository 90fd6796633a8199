import AVFoundation
import Capacitor

/// Says whether another app is playing music, a radio or a film, for src/platform/other_sound.ts.
@objc(OtherSoundPlugin)
public class OtherSoundPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "OtherSoundPlugin"
    public let jsName = "OtherSound"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "isOn", returnType: CAPPluginReturnPromise)
    ]

    @objc func isOn(_ call: CAPPluginCall) {
        call.resolve(["value": AVAudioSession.sharedInstance().secondaryAudioShouldBeSilencedHint])
    }
}
