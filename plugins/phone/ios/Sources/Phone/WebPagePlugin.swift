import Capacitor
import WebKit

/// The native half of src/platform/native_web_host.ts: shows other sites in web views of their own, over the app's.
@objc(WebPagePlugin)
public class WebPagePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "WebPagePlugin"
    public let jsName = "WebPage"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "open", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "place", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "show", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "picture", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "visit", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "reload", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "run", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "goBack", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "forget", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "answer", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "close", returnType: CAPPluginReturnPromise)
    ]
    private var pages: [String: GuestPage] = [:]
    private var questions: [String: (Bool) -> Void] = [:]

    /// The app's own page reaches up to the edges of the screen. From iOS 26 on, the system would blur its bars there.
    override public func load() {
        guard #available(iOS 26.0, *), let scrollView = webView?.scrollView else { return }
        scrollView.topEdgeEffect.isHidden = true
        scrollView.bottomEdgeEffect.isHidden = true
    }

    /// Capacitor calls this whenever the app's own page reloads, for example after iOS has ended it to free memory. The
    /// reloaded page doesn't know the web pages that it had opened. Unless they are closed here, they stay on top.
    override public func removeAllListeners(_ call: CAPPluginCall) {
        super.removeAllListeners(call)
        for answer in questions.values { answer(false) }
        for page in pages.values { page.end() }
        questions = [:]
        pages = [:]
    }

    private func with(_ call: CAPPluginCall, _ step: @escaping (GuestPage) -> Void) {
        DispatchQueue.main.async {
            guard let page = self.pages[call.getString("page", "")] else { return call.reject("the page is closed") }
            step(page)
        }
    }

    /// Asks the app whether a site may use the phone's devices.
    func ask(_ site: String, _ devices: [String], _ then: @escaping (Bool) -> Void) {
        let question = UUID().uuidString
        questions[question] = then
        notifyListeners("wants", data: ["question": question, "site": site, "devices": devices])
    }

    @objc func answer(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            self.questions.removeValue(forKey: call.getString("question", ""))?(call.getBool("isAllowed", false))
            call.resolve()
        }
    }

    @objc func open(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            let page = GuestPage(self, call)
            page.isHidden = true
            self.webView?.addSubview(page)
            self.pages[page.name] = page
            call.resolve()
        }
    }

    @objc func place(_ call: CAPPluginCall) {
        with(call) { page in
            let side = { (name: String) in CGFloat(call.getDouble(name, 0)) }
            page.frame = CGRect(x: side("x"), y: side("y"), width: side("width"), height: side("height"))
            call.resolve()
        }
    }

    @objc func show(_ call: CAPPluginCall) {
        with(call) { page in
            page.isHidden = !call.getBool("isShown", true)
            call.resolve()
        }
    }

    @objc func picture(_ call: CAPPluginCall) {
        with(call) { page in
            page.takeSnapshot(with: nil) { image, error in
                guard let jpeg = image?.jpegData(compressionQuality: 0.8) else {
                    return call.reject("no picture", nil, error)
                }
                call.resolve(["jpeg": jpeg.base64EncodedString()])
            }
        }
    }

    @objc func visit(_ call: CAPPluginCall) {
        with(call) { page in
            guard let address = URL(string: call.getString("address", "")) else { return call.reject("no address") }
            page.visit(address, headers: call.getObject("headers") as? [String: String] ?? [:])
            call.resolve()
        }
    }

    @objc func reload(_ call: CAPPluginCall) {
        with(call) { page in
            page.reload()
            call.resolve()
        }
    }

    @objc func run(_ call: CAPPluginCall) {
        with(call) { page in
            page.evaluateJavaScript(call.getString("script", "")) { answer, error in
                if let error { return call.reject(error.localizedDescription, nil, error) }
                call.resolve(["answer": answer ?? NSNull()])
            }
        }
    }

    @objc func goBack(_ call: CAPPluginCall) {
        with(call) { page in
            call.resolve(["value": page.goBack() != nil])
        }
    }

    /// The app's own data in the web view is deleted, too, but it can fetch that again.
    @objc func forget(_ call: CAPPluginCall) {
        with(call) { page in
            let store = page.configuration.websiteDataStore
            let everything = WKWebsiteDataStore.allWebsiteDataTypes()
            store.removeData(ofTypes: everything, modifiedSince: .distantPast) { call.resolve() }
        }
    }

    @objc func close(_ call: CAPPluginCall) {
        with(call) { page in
            page.end()
            self.pages[page.name] = nil
            call.resolve()
        }
    }
}
