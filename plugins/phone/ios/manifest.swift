// swift-tools-version: 5.9
import PackageDescription

// The iOS SDKs of WeChat, Alipay and Umeng aren't packages. `npm run phone` lists those in the folder `sdks` here.
let sdks: [String] = []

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
                .linkedFramework("CoreMotion"), .linkedFramework("CoreTelephony"), .linkedFramework("Network"),
                .linkedFramework("SystemConfiguration"), .linkedFramework("WebKit"),
                .linkedLibrary("c++"), .linkedLibrary("sqlite3"), .linkedLibrary("z")
            ])
    ] + sdks.map { .binaryTarget(name: $0, path: "ios/sdks/\($0).xcframework") }
)
