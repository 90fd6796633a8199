import Capacitor
import Network
import UIKit

/// The native half of src/platform/internet_plugin.ts. Paths of files are relative to the app's cache folder.
@objc(InternetPlugin)
public class InternetPlugin: CAPPlugin, CAPBridgedPlugin, URLSessionDataDelegate, URLSessionWebSocketDelegate {
    public let identifier = "InternetPlugin"
    public let jsName = "Internet"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "send", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "append", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "openSocket", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "sendFrame", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "stop", returnType: CAPPluginReturnPromise),
        CAPPluginMethod(name: "stopAll", returnType: CAPPluginReturnPromise)
    ]

    private class Exchange {
        let call: CAPPluginCall
        var text = Data()
        var replyFile: FileHandle?
        var size = 0
        var isTelling = false
        /// Only used on the main thread.
        private var extraTime = UIBackgroundTaskIdentifier.invalid

        init(_ call: CAPPluginCall) {
            self.call = call
            if call.getString("replyFile") == nil { DispatchQueue.main.async { self.takeExtraTime() } }
        }

        /// iOS suspends the app soon after the resident has left it. This gives the request some 30 seconds more.
        private func takeExtraTime() {
            extraTime = UIApplication.shared.beginBackgroundTask { self.endExtraTime() }
        }

        func endExtraTime() {
            if extraTime != .invalid { UIApplication.shared.endBackgroundTask(extraTime) }
            extraTime = .invalid
        }
    }

    /// By the ids that the page gives them. `tasks` and `exchanges` are only used in `queue`.
    private var tasks: [String: URLSessionTask] = [:]
    private var exchanges: [URLSessionTask: Exchange] = [:]
    private let queue: OperationQueue = {
        let queue = OperationQueue()
        queue.maxConcurrentOperationCount = 1
        return queue
    }()

    /// Tells why there is no network: on iPhones from mainland China, residents can refuse it to single apps.
    private let networks: NWPathMonitor = {
        let networks = NWPathMonitor()
        networks.start(queue: .main)
        return networks
    }()

    private lazy var session: URLSession = self.makeSession()

    /// Has no cookies and no cache, and a timeout of a day, because the page sets its own.
    private func makeSession() -> URLSession {
        let settings = URLSessionConfiguration.ephemeral
        settings.httpCookieStorage = nil
        settings.urlCache = nil
        settings.timeoutIntervalForRequest = 86400
        // Downloads and event streams stay open for long and must not hold up short requests.
        settings.httpMaximumConnectionsPerHost = 32
        return URLSession(configuration: settings, delegate: self, delegateQueue: queue)
    }

    @objc func send(_ call: CAPPluginCall) {
        start(call) { asked in
            var request = asked
            request.httpMethod = call.getString("method")
            if let body = call.getString("bodyFile") {
                return self.session.uploadTask(with: request, fromFile: self.file(body))
            }
            request.httpBody = call.getString("body")?.data(using: .utf8)
            // URLSession repeats a GET when a kept connection breaks off. A new session has no kept connection, so a
            // GET that changes something is sent only once.
            let session = call.getBool("acts", false) ? self.makeSession() : self.session
            return session.dataTask(with: request)
        }
    }

    @objc func append(_ call: CAPPluginCall) {
        let length = call.getInt("length", 0)
        do {
            let source = try FileHandle(forReadingFrom: file(call.getString("file", "")))
            try source.seek(toOffset: UInt64(call.getInt("from", 0)))
            guard let part = try source.read(upToCount: length), part.count == length else {
                return call.reject("the file is too short")
            }
            let target = try FileHandle(forWritingTo: file(call.getString("to", "")))
            try target.seekToEnd()
            try target.write(contentsOf: part)
            call.resolve()
        } catch {
            call.reject(error.localizedDescription)
        }
    }

    @objc func openSocket(_ call: CAPPluginCall) {
        start(call) { request in
            let socket = self.session.webSocketTask(with: request)
            // The same limit as on Android.
            socket.maximumMessageSize = 16 << 20
            self.hear(socket)
            self.ping(socket)
            call.resolve()
            return socket
        }
    }

    @objc func sendFrame(_ call: CAPPluginCall) {
        queue.addOperation {
            let socket = self.tasks[call.getString("id", "")] as? URLSessionWebSocketTask
            let bytes = Data(base64Encoded: call.getString("bytes", "")) ?? Data()
            socket?.send(call.getString("text").map { .string($0) } ?? .data(bytes)) { _ in }
            call.resolve()
        }
    }

    @objc func stop(_ call: CAPPluginCall) {
        queue.addOperation {
            let task = self.tasks[call.getString("id", "")]
            if let socket = task as? URLSessionWebSocketTask {
                socket.cancel(with: .normalClosure, reason: call.getString("reason", "").data(using: .utf8))
            } else {
                task?.cancel()
            }
            call.resolve()
        }
    }

    @objc func stopAll(_ call: CAPPluginCall) {
        queue.addOperation {
            for task in self.tasks.values { task.cancel() }
            call.resolve()
        }
    }

    private func start(_ call: CAPPluginCall, _ make: @escaping (URLRequest) -> URLSessionTask) {
        // iOS refuses plain HTTP here, except to this machine. The web view also reads such addresses as HTTPS.
        let address = call.getString("url", "")
            .replacingOccurrences(of: "^http:(?!//(localhost|127))", with: "https:", options: .regularExpression)
        queue.addOperation {
            guard let url = URL(string: address), url.host != nil else {
                return call.reject("no web address", "NOT_SENT")
            }
            var request = URLRequest(url: url)
            for (name, value) in call.getObject("headers") ?? [:] {
                request.setValue(value as? String, forHTTPHeaderField: name)
            }
            let task = make(request)
            task.taskDescription = call.getString("id")
            self.tasks[call.getString("id", "")] = task
            if !(task is URLSessionWebSocketTask) { self.exchanges[task] = Exchange(call) }
            task.resume()
        }
    }

    private func file(_ path: String) -> URL {
        FileManager.default.urls(for: .cachesDirectory, in: .userDomainMask)[0].appendingPathComponent(path)
    }

    private func tell(_ event: String, _ task: URLSessionTask, _ said: [String: Any] = [:]) {
        notifyListeners(event, data: said.merging(["id": task.taskDescription ?? ""]) { $1 })
    }

    private func describe(_ response: URLResponse?) -> [String: Any] {
        let reply = response as? HTTPURLResponse
        var headers: [String: String] = [:]
        for (name, value) in reply?.allHeaderFields ?? [:] { headers["\(name)"] = "\(value)" }
        return ["status": reply?.statusCode ?? 0, "url": reply?.url?.absoluteString ?? "", "headers": headers]
    }

    private func hear(_ socket: URLSessionWebSocketTask) {
        socket.receive { result in
            // The delegate methods below report the end of the socket.
            guard case .success(let message) = result else { return }
            if case .string(let text) = message { self.tell("frame", socket, ["text": text]) }
            self.hear(socket)
        }
    }

    private func ping(_ socket: URLSessionWebSocketTask) {
        DispatchQueue.main.asyncAfter(deadline: .now() + 20) { [weak self, weak socket] in
            guard let self, let socket, socket.state == .running else { return }
            let giveUp = DispatchWorkItem { socket.cancel() }
            // Two waits: the first one may run out while iOS suspends the app, which only reads the reply afterwards.
            DispatchQueue.main.asyncAfter(deadline: .now() + 10) {
                DispatchQueue.main.asyncAfter(deadline: .now() + 10, execute: giveUp)
            }
            socket.sendPing { error in
                giveUp.cancel()
                if error == nil { self.ping(socket) } else { socket.cancel() }
            }
        }
    }

    public func urlSession(_ session: URLSession, task: URLSessionTask, willPerformHTTPRedirection response: HTTPURLResponse,
                           newRequest request: URLRequest, completionHandler: @escaping (URLRequest?) -> Void) {
        var next = request
        // URLSession drops the Authorization header on redirects. Only the server that issued the token gets it again.
        let asked = task.originalRequest
        let isSameServer = origin(next.url) == origin(response.url) && origin(next.url) == origin(asked?.url)
        let token = isSameServer ? asked?.value(forHTTPHeaderField: "Authorization") : nil
        next.setValue(token, forHTTPHeaderField: "Authorization")
        completionHandler(next)
    }

    private func origin(_ url: URL?) -> String {
        "\(url?.scheme ?? "")://\(url?.host ?? ""):\(url?.port ?? 0)"
    }

    public func urlSession(_ session: URLSession, task: URLSessionTask, didSendBodyData bytesSent: Int64,
                           totalBytesSent: Int64, totalBytesExpectedToSend: Int64) {
        tell("sent", task, ["bytes": Int(totalBytesSent), "total": Int(totalBytesExpectedToSend)])
    }

    public func urlSession(_ session: URLSession, dataTask: URLSessionDataTask, didReceive response: URLResponse,
                           completionHandler: @escaping (URLSession.ResponseDisposition) -> Void) {
        if let exchange = exchanges[dataTask], let path = exchange.call.getString("replyFile") {
            let target = file(path)
            try? FileManager.default.createDirectory(at: target.deletingLastPathComponent(), withIntermediateDirectories: true)
            FileManager.default.createFile(atPath: target.path, contents: nil)
            exchange.replyFile = try? FileHandle(forWritingTo: target)
            exchange.call.resolve(describe(response))
            // The file can't be written, for example because the phone's storage is full.
            if exchange.replyFile == nil { return completionHandler(.cancel) }
        }
        completionHandler(.allow)
    }

    public func urlSession(_ session: URLSession, dataTask: URLSessionDataTask, didReceive data: Data) {
        guard let exchange = exchanges[dataTask] else { return }
        guard let file = exchange.replyFile else { return exchange.text.append(data) }
        do {
            try file.write(contentsOf: data)
            exchange.size += data.count
            tellSoon(dataTask, exchange)
        } catch {
            dataTask.cancel()
        }
    }

    /// Tells the page how much is saved, at most every 50 ms: the reply comes in many small pieces.
    private func tellSoon(_ task: URLSessionTask, _ exchange: Exchange) {
        if exchange.isTelling { return }
        exchange.isTelling = true
        DispatchQueue.global().asyncAfter(deadline: .now() + 0.05) {
            self.queue.addOperation {
                exchange.isTelling = false
                self.tell("saved", task, ["size": exchange.size])
            }
        }
    }

    public func urlSession(_ session: URLSession, webSocketTask: URLSessionWebSocketTask, didOpenWithProtocol name: String?) {
        tell("opened", webSocketTask)
    }

    public func urlSession(_ session: URLSession, webSocketTask: URLSessionWebSocketTask,
                           didCloseWith code: URLSessionWebSocketTask.CloseCode, reason: Data?) {
        tell("ended", webSocketTask, ["hasFailed": false])
    }

    public func urlSession(_ session: URLSession, task: URLSessionTask, didCompleteWithError error: Error?) {
        tasks[task.taskDescription ?? ""] = nil
        // A session made for one request would otherwise keep this plugin and its connection for ever.
        if session !== self.session { session.finishTasksAndInvalidate() }
        let exchange = exchanges.removeValue(forKey: task)
        defer { DispatchQueue.main.async { exchange?.endExtraTime() } }
        try? exchange?.replyFile?.close()
        // With `replyFile`, the call was already resolved when the reply began.
        if let call = exchange?.call, task.response == nil || call.getString("replyFile") == nil {
            guard let error else {
                let text = String(decoding: exchange?.text ?? Data(), as: UTF8.self)
                return call.resolve(describe(task.response).merging(["text": text]) { $1 })
            }
            let unreached: [URLError.Code] = [
                .notConnectedToInternet, .dataNotAllowed, .internationalRoamingOff, .callIsActive,
                .cannotFindHost, .dnsLookupFailed, .cannotConnectToHost
            ]
            // iOS may report a refused certificate as any of these.
            let untrusted: [URLError.Code] = [
                .secureConnectionFailed, .serverCertificateUntrusted, .serverCertificateHasBadDate,
                .serverCertificateHasUnknownRoot, .serverCertificateNotYetValid
            ]
            let reason = (error as? URLError)?.code ?? .unknown
            let isUntrusted = untrusted.contains(reason)
            let isWhole = task.countOfBytesSent >= task.countOfBytesExpectedToSend
            let hasGoneOut = isWhole && !isUntrusted && !unreached.contains(reason)
            let path = networks.currentPath
            let isForbidden = path.status == .unsatisfied && [.wifiDenied, .cellularDenied].contains(path.unsatisfiedReason)
            let code = hasGoneOut ? "GONE_OUT" : isForbidden ? "FORBIDDEN" : isUntrusted ? "UNTRUSTED" : "NOT_SENT"
            return call.reject(error.localizedDescription, code, error)
        }
        tell("ended", task, ["hasFailed": error != nil, "size": exchange?.size ?? 0])
    }
}
