// swift-tools-version: 5.9
import Foundation
import PackageDescription

// The iOS SDKs of WeChat, Alipay and Umeng aren't packages. Every .xcframework in this folder becomes part of the app.
let folder = "ios/sdks"
let found = (try? FileManager.default.contentsOfDirectory(atPath: "\(Context.packageDirectory)/\(folder)")) ?? []
let sdks = found.filter { $0.hasSuffix(".xcframework") }.map { String($0.dropLast(12)) }

let package = Package(
    name: "Phone",
    platforms: [.iOS(.v16)],
    products: [.library(name: "Phone", targets: ["Phone"])],
    dependencies: [
        .package(name: "capacitor-ios", path: "../../node_modules/@capacitor/ios")
    ],
    targets: [
        .target(
            name: "Phone",
            dependencies: [.product(name: "Capacitor", package: "capacitor-ios")] + sdks.map { .byName(name: $0) },
            path: "ios/Sources/Phone",
            linkerSettings: sdks.isEmpty ? [] : [
                .linkedFramework("CoreMotion"), .linkedFramework("CoreTelephony"),
                .linkedFramework("SystemConfiguration"), .linkedFramework("WebKit"),
                .linkedLibrary("c++"), .linkedLibrary("sqlite3"), .linkedLibrary("z")
            ])
    ] + sdks.map { .binaryTarget(name: $0, path: "\(folder)/\($0).xcframework") }
)
