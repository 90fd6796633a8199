import Capacitor
import WebKit

/// A page of another site, in a web view of its own.
class GuestPage: WKWebView, WKNavigationDelegate, WKUIDelegate, WKScriptMessageHandler {
    let name: String
    private weak var plugin: WebPagePlugin?
    private let trustedOrigin: String?
    private let channel: String
    private let askedHosts: [String]
    private var headers: [String: String] = [:]
    private var headersOrigin = ""

    init(_ plugin: WebPagePlugin, _ call: CAPPluginCall) {
        self.plugin = plugin
        name = call.getString("page", "")
        trustedOrigin = call.getString("trustedOrigin")
        channel = call.getString("channel", "")
        askedHosts = call.getString("askedHosts", "").components(separatedBy: ",")
        let configuration = WKWebViewConfiguration()
        configuration.allowsInlineMediaPlayback = true
        configuration.mediaTypesRequiringUserActionForPlayback = []
        super.init(frame: .zero, configuration: configuration)
        navigationDelegate = self
        uiDelegate = self
        // From iOS 26 on, the system may blur a site's tab bar at the bottom of the screen.
        if #available(iOS 26.0, *) { scrollView.bottomEdgeEffect.isHidden = true }
        // Safari's inspector shows the page in the same builds as the app's own.
        if #available(iOS 16.4, *) { isInspectable = plugin.webView?.isInspectable ?? false }
        if trustedOrigin != nil {
            // Gives the page an object with `postMessage`, as Android does.
            let script = "window.\(channel) = { postMessage: (text) => webkit.messageHandlers.\(channel).postMessage(text) }"
            let content = configuration.userContentController
            content.addUserScript(WKUserScript(source: script, injectionTime: .atDocumentStart, forMainFrameOnly: true))
            content.add(self, name: channel)
        }
    }

    required init?(coder: NSCoder) {
        fatalError("only made by the plugin")
    }

    func end() {
        configuration.userContentController.removeAllScriptMessageHandlers()
        removeFromSuperview()
    }

    /// Leaves touches at the left edge to the app's own page, where they swipe back. Not at the top: many sites have their
    /// back button there.
    override func point(inside point: CGPoint, with event: UIEvent?) -> Bool {
        (point.x > 16 || point.y < 44) && super.point(inside: point, with: event)
    }

    func visit(_ address: URL, headers: [String: String]) {
        self.headers = headers
        headersOrigin = Self.origin(of: address)
        var request = URLRequest(url: address)
        for (name, value) in headers { request.setValue(value, forHTTPHeaderField: name) }
        load(request)
    }

    private static func origin(of address: URL) -> String {
        origin(address.scheme ?? "", address.host ?? "", address.port ?? 0)
    }

    private static func origin(_ scheme: String, _ host: String, _ port: Int) -> String {
        let isUsual = port == 0 || port == (scheme == "https" ? 443 : 80)
        return "\(scheme)://\(host)\(isUsual ? "" : ":\(port)")"
    }

    private static func origin(of site: WKSecurityOrigin) -> String {
        origin(site.protocol, site.host, site.port)
    }

    private func tell(_ event: String, _ data: [String: Any] = [:]) {
        plugin?.notifyListeners(event, data: data.merging(["page": name]) { $1 })
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        let origin = Self.origin(of: message.frameInfo.securityOrigin)
        guard message.frameInfo.isMainFrame, origin == trustedOrigin, let text = message.body as? String else { return }
        tell("message", ["text": text, "origin": origin])
    }

    // MARK: - Navigation

    func webView(
        _ webView: WKWebView, decidePolicyFor action: WKNavigationAction,
        decisionHandler: @escaping (WKNavigationActionPolicy) -> Void
    ) {
        guard let address = action.request.url else { return decisionHandler(.cancel) }
        let isInFrame = action.targetFrame?.isMainFrame == false
        let scheme = address.scheme?.lowercased() ?? ""
        let isWeb = ["http", "https"].contains(scheme) && !askedHosts.contains(address.host ?? "")
        guard isWeb || (isInFrame && ["about", "data", "blob"].contains(scheme)) else {
            tell("leaves", ["address": address.absoluteString, "isInFrame": isInFrame])
            return decisionHandler(.cancel)
        }
        let carriesHeaders = headers.keys.contains { action.request.value(forHTTPHeaderField: $0) != nil }
        if !isInFrame && carriesHeaders && Self.origin(of: address) != headersOrigin {
            decisionHandler(.cancel)
            load(URLRequest(url: address))
        } else {
            decisionHandler(.allow)
        }
    }

    /// Hands a file that the web view can't show to another app.
    func webView(
        _ webView: WKWebView, decidePolicyFor response: WKNavigationResponse,
        decisionHandler: @escaping (WKNavigationResponsePolicy) -> Void
    ) {
        if !response.canShowMIMEType, let address = response.response.url { UIApplication.shared.open(address) }
        decisionHandler(response.canShowMIMEType ? .allow : .cancel)
    }

    func webView(
        _ webView: WKWebView, createWebViewWith configuration: WKWebViewConfiguration, for action: WKNavigationAction,
        windowFeatures: WKWindowFeatures
    ) -> WKWebView? {
        load(action.request)
        return nil
    }

    func webView(_ webView: WKWebView, didStartProvisionalNavigation navigation: WKNavigation!) {
        tell("started")
    }

    /// Until now the previous page was still shown, so only this event has the new page's address.
    func webView(_ webView: WKWebView, didCommit navigation: WKNavigation!) {
        tell("started", ["address": url?.absoluteString ?? ""])
    }

    func webView(_ webView: WKWebView, didFinish navigation: WKNavigation!) {
        tell("finished", ["address": url?.absoluteString ?? "", "title": title ?? ""])
    }

    func webView(_ webView: WKWebView, didFail navigation: WKNavigation!, withError error: Error) {
        fail(error)
    }

    func webView(_ webView: WKWebView, didFailProvisionalNavigation navigation: WKNavigation!, withError error: Error) {
        fail(error)
    }

    /// iOS ends a page's process when memory runs out. Without a reload the page would stay blank.
    func webViewWebContentProcessDidTerminate(_ webView: WKWebView) {
        reload()
    }

    private func fail(_ error: Error) {
        // Not failures: another page was opened before this one had loaded, another app has taken over (code 102), or the
        // address is a film or a sound, which WebKit goes on to play (204).
        switch (error as NSError).code {
        case NSURLErrorCancelled, 102: break
        case 204: tell("finished", ["address": url?.absoluteString ?? "", "title": title ?? ""])
        default: tell("failed")
        }
    }

    // MARK: - Asking the resident

    func webView(
        _ webView: WKWebView, requestMediaCapturePermissionFor origin: WKSecurityOrigin, initiatedByFrame frame: WKFrameInfo,
        type: WKMediaCaptureType, decisionHandler: @escaping (WKPermissionDecision) -> Void
    ) {
        let devices: [WKMediaCaptureType: [String]] = [.camera: ["camera"], .microphone: ["microphone"]]
        plugin?.ask(Self.origin(of: origin), devices[type] ?? ["camera", "microphone"]) { isAllowed in
            decisionHandler(isAllowed ? .grant : .deny)
        }
    }

    private func say(_ message: String, _ answers: [(String, () -> Void)]) {
        // Only one dialog can be shown at a time. The page must get an answer all the same, or WebKit ends the app.
        guard let screen = plugin?.bridge?.viewController, screen.presentedViewController == nil else {
            answers[0].1()
            return
        }
        let dialog = UIAlertController(title: url?.host, message: message, preferredStyle: .alert)
        for (text, then) in answers { dialog.addAction(UIAlertAction(title: text, style: .default) { _ in then() }) }
        screen.present(dialog, animated: true)
    }

    func webView(
        _ webView: WKWebView, runJavaScriptAlertPanelWithMessage message: String, initiatedByFrame frame: WKFrameInfo,
        completionHandler: @escaping () -> Void
    ) {
        say(message, [("确定", completionHandler)])
    }

    func webView(
        _ webView: WKWebView, runJavaScriptConfirmPanelWithMessage message: String, initiatedByFrame frame: WKFrameInfo,
        completionHandler: @escaping (Bool) -> Void
    ) {
        say(message, [("取消", { completionHandler(false) }), ("确定", { completionHandler(true) })])
    }
}
