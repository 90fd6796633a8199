import Capacitor
import CoreLocation
import WebKit

/// Positions in the background, for src/platform/location_always.ts. iOS only lets the app run there while it measures them,
/// so calls depend on this, too.
@objc(LocationAlwaysPlugin)
public class LocationAlwaysPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "LocationAlwaysPlugin"
    public let jsName = "LocationAlways"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "start", returnType: CAPPluginReturnCallback),
        CAPPluginMethod(name: "stop", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "checkPermissions", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "requestPermissions", returnType: CAPPluginReturnPromise)
    ]
    private let manager = CLLocationManager()
    /// The call that gets the positions, and when it may get the next one.
    private var watch: CAPPluginCall?
    private var nextAt = ContinuousClock.now
    /// The last position of this watch.
    private var position: CLLocation?

    /// iOS suspends apps that ask for less exact positions than this, filter them by distance or hide the indicator.
    override public func load() {
        manager.delegate = self
        manager.desiredAccuracy = kCLLocationAccuracyHundredMeters
        manager.allowsBackgroundLocationUpdates = true
        manager.showsBackgroundLocationIndicator = true
        manager.pausesLocationUpdatesAutomatically = false
    }

    @objc func start(_ call: CAPPluginCall) {
        call.keepAlive = true
        DispatchQueue.main.async {
            self.watch = call
            self.nextAt = .now
            self.manager.startUpdatingLocation()
            self.tick(for: call)
        }
    }

    @objc func stop(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.watch = nil
            self.position = nil
            self.manager.stopUpdatingLocation()
            call.resolve()
        }
    }

    /// Keeps the page running: in the background, iOS 17 stops it eight minutes after the last message.
    private func tick(for call: CAPPluginCall) {
        DispatchQueue.main.asyncAfter(deadline: .now() + 20) {
            guard self.watch === call else { return }
            self.notifyListeners("tick", data: [:])
            if #unavailable(iOS 17.0) {
                // iOS 16 stops it at once, unless a message waits for its answer. One may wait for up to 30 seconds.
                let script = "await new Promise((resolve) => setTimeout(resolve, 15000))"
                self.webView?.callAsyncJavaScript(script, in: nil, in: .page)
            }
            // While the phone lies still, iOS may report no positions, but the last one still holds.
            self.tellPosition()
            self.tick(for: call)
        }
    }

    private func tellPosition() {
        guard let watch, let position, ContinuousClock.now >= nextAt else { return }
        nextAt = .now + .milliseconds(watch.getInt("interval", 0))
        watch.resolve([
            "latitude": position.coordinate.latitude,
            "longitude": position.coordinate.longitude,
            "accuracy": position.horizontalAccuracy,
            "timestamp": position.timestamp.timeIntervalSince1970 * 1000
        ])
    }

    @objc override public func checkPermissions(_ call: CAPPluginCall) {
        DispatchQueue.main.async { self.answer(call) }
    }

    private func answer(_ call: CAPPluginCall) {
        let isAllowed = manager.authorizationStatus == .authorizedAlways
        call.resolve(["backgroundLocation": isAllowed ? "granted" : "prompt"])
    }

    @objc override public func requestPermissions(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            let status = self.manager.authorizationStatus
            if [.denied, .restricted].contains(status) { return self.answer(call) }
            if call.getArray("permissions", String.self) == ["location"] {
                self.manager.requestWhenInUseAuthorization()
            } else {
                self.manager.requestAlwaysAuthorization()
            }
            self.answerLater(call, asked: status)
        }
    }

    /// iOS doesn't say when the resident changes nothing, when it asks nothing, or when the phone was locked meanwhile. But the
    /// app isn't active while a dialog is open, and even a slow phone opens it within three seconds.
    private func answerLater(_ call: CAPPluginCall, asked status: CLAuthorizationStatus, calm: Int = 0) {
        if manager.authorizationStatus != status || calm == 12 { return answer(call) }
        DispatchQueue.main.asyncAfter(deadline: .now() + 0.25) {
            let isActive = UIApplication.shared.applicationState == .active
            self.answerLater(call, asked: status, calm: isActive ? calm + 1 : 0)
        }
    }
}

extension LocationAlwaysPlugin: CLLocationManagerDelegate {
    public func locationManager(_ manager: CLLocationManager, didUpdateLocations locations: [CLLocation]) {
        // The first one may be old, from the phone's memory. Approximate ones are only renewed every 15 minutes.
        guard watch != nil, let latest = locations.last,
              latest.timestamp.timeIntervalSinceNow > -60 || manager.accuracyAuthorization == .reducedAccuracy
        else { return }
        position = latest
        tellPosition()
    }

    /// Also called when the resident switches the phone's location service off, which counts as a refusal.
    public func locationManagerDidChangeAuthorization(_ manager: CLLocationManager) {
        if [.denied, .restricted].contains(manager.authorizationStatus) {
            watch?.reject("the location may not be used", "NOT_AUTHORIZED")
        }
    }
}
