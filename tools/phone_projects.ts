import { execFileSync } from 'node:child_process';
import { appendFileSync, copyFileSync, cpSync, globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { build, parse } from 'plist';
import sharp from 'sharp';

/** The settings that the phone projects need; `.env` explains them. */
export type Settings = Record<
  | 'APPLE_TEAM'
  | 'VITE_APP_BUILD'
  | 'VITE_APP_VERSION'
  | 'VITE_PRODUCT_APP_HOST'
  | 'VITE_PRODUCT_HOST'
  | 'VITE_PUSH_IOS_KEY'
  | 'VITE_WECHAT_APP_ID'
  | 'WECHAT_UNIVERSAL_LINK',
  string
>;

const brand = (name: string) => readFileSync(`src/assets/brand/${name}.svg`, 'utf8');

/** Replaces texts in a file of Capacitor's template. Throws when one is missing, as only phones would show that. */
function edit(file: string, changes: [from: string | RegExp, to: string | ((found: string) => string)][]) {
  let text = readFileSync(file, 'utf8');
  for (const [from, to] of changes) {
    if (text.split(from).length === 1) throw new Error(`${file} has no ${from}`);
    text = text.replaceAll(from, to as string);
  }
  writeFileSync(file, text);
}

/** Draws an SVG at that width, with a density that keeps it sharp: the narrowest brand picture is 375 units wide. */
const draw = (svg: string, width: number) =>
  sharp(Buffer.from(svg), { density: (72 * width) / 375 }).resize(width);

/**
 * Generates the projects `android` and `ios` in a folder that holds the built app. They are made anew each time and
 * never edited by hand, so a newer Capacitor needs no migration.
 */
export async function makeProjects(folder: string, settings: Settings) {
  describeIosPlugin();
  mendBluetooth();
  for (const platform of ['android', 'ios']) {
    rmSync(join(folder, platform), { recursive: true, force: true });
    const capacitor = resolve('node_modules/@capacitor/cli/bin/capacitor');
    execFileSync(process.execPath, [capacitor, 'add', platform], {
      cwd: folder,
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  }
  await fillAndroid(join(folder, 'android/app'), settings);
  await fillIos(join(folder, 'ios/App'), settings);
  // Loads pictures with HTTPS if their address begins with "http:". Phones' web views refuse them, unlike browsers.
  for (const app of ['android/app/src/main/assets', 'ios/App/App'])
    edit(join(folder, app, 'public/index.html'), [['form-action', 'upgrade-insecure-requests; form-action']]);
}

/**
 * Writes the Swift package of our plugins, with the names of the SDKs that are there. Xcode keeps what a package says of
 * itself until its text changes, so it would miss new SDKs if the package looked for them.
 */
function describeIosPlugin() {
  const plugin = 'plugins/phone';
  const sdks = globSync(`${plugin}/ios/sdks/*.xcframework`).map((file) => basename(file, '.xcframework'));
  copyFileSync(`${plugin}/ios/manifest.swift`, `${plugin}/Package.swift`);
  edit(`${plugin}/Package.swift`, [['= []', `= ${JSON.stringify(sdks.sort())}`]]);
}

/**
 * Where an app wants its Bluetooth notifications in a thread of its own, Android 8.0 gives those in quick succession the
 * data of the last one. A pulse measurement would be wrong, so there the plugin does as on Android 7.
 */
function mendBluetooth() {
  const [device = 'Device.kt'] = globSync('node_modules/@capacitor-community/bluetooth-le/**/Device.kt');
  edit(device, [[/>=? Build\.VERSION_CODES\.O\)/g, '> Build.VERSION_CODES.O)']]);
}

async function fillAndroid(app: string, settings: Settings) {
  editGradle(app, settings);
  editManifest(app, settings);
  const [activity = 'MainActivity.java'] = globSync(`${app}/src/main/java/**/MainActivity.java`);
  edit(activity, [
    ['com.getcapacitor.BridgeActivity', 'cn.chengyufang.phone.PhoneActivity'],
    ['extends BridgeActivity', 'extends PhoneActivity'],
  ]);
  const resources = `${app}/src/main/res`;
  edit(`${resources}/values/strings.xml`, [
    // For phones whose web view doesn't start. Capacitor's own text is English.
    [
      '</resources>',
      '    <string name="no_webview_text">请重启手机，或更新手机的 WebView</string>\n</resources>',
    ],
  ]);
  editStyles(resources);
  await drawAndroidIcons(resources);
}

function editGradle(app: string, settings: Settings) {
  edit(`${app}/build.gradle`, [
    // For a higher targetSdk, the app has to request ACCESS_LOCAL_NETWORK. Without it, Android 17 blocks calls between two
    // phones in the same Wi-Fi.
    ['versionCode 1', `targetSdk = 36\n        versionCode ${settings.VITE_APP_BUILD}`],
    // Only for the processors of phones: Google Play refuses the libraries that Umeng's SDK has for others.
    [
      'versionName "1.0"',
      `versionName "${settings.VITE_APP_VERSION}"
        ndk { abiFilters "arm64-v8a", "armeabi-v7a" }`,
    ],
  ]);
  // To check and shrink a release takes more memory than Capacitor's template allows.
  edit(`${app}/../gradle.properties`, [['-Xmx1536m', '-Xmx4g']]);
}

function editManifest(app: string, settings: Settings) {
  const links = [
    ['velmora', 'host1', '/collect258'],
    ['https', settings.VITE_PRODUCT_HOST, '/8j67u6f5r6/qzt_ios.html'],
    ['https', settings.VITE_PRODUCT_APP_HOST, '/productdesc.html'],
    ['https', settings.VITE_PRODUCT_APP_HOST, '/productDesc.html'],
  ].map(([scheme, host, path]) =>
    host
      ? `
            <intent-filter android:autoVerify="${scheme === 'https'}">
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="${scheme}" android:host="${host}" android:pathPrefix="${path}" />
            </intent-filter>`
      : '',
  );
  // These come with other software, but the app doesn't need them. App stores want a reason for each permission.
  const unneeded = [
    'uses-permission android:name="android.permission.RECEIVE_BOOT_COMPLETED"',
    'uses-permission android:name="com.google.android.gms.permission.AD_ID"',
    'uses-permission android:name="freemme.permission.msa"',
  ].map((tag) => `\n    <${tag} xmlns:tools="http://schemas.android.com/tools" tools:node="remove" />`);
  edit(`${app}/src/main/AndroidManifest.xml`, [
    // Allows plain HTTP for web pages that residents open by scanning a code. The app itself only uses HTTPS.
    [
      'android:allowBackup="true"',
      'android:allowBackup="false"\n        android:usesCleartextTraffic="true"',
    ],
    // The page adapts by itself when the phone's settings change. For changes that aren't listed, Android would start the
    // app anew, without what has been typed. A new wallpaper counts as "assetsPaths".
    [
      '|density"',
      '|density|touchscreen|layoutDirection|colorMode|grammaticalGender|fontScale|fontWeightAdjustment|assetsPaths"',
    ],
    [
      'android:name=".MainActivity"',
      'android:name=".MainActivity"\n            android:screenOrientation="portrait"',
    ],
    ['</activity>', `${links.join('')}\n        </activity>`],
    ['</manifest>', `${unneeded.join('')}\n</manifest>`],
  ]);
}

/** Replaces the picture that Android shows while the app starts by the icon on a coloured ground. */
function editStyles(resources: string) {
  edit(`${resources}/values/styles.xml`, [
    ['Theme.AppCompat.DayNight.NoActionBar', 'Theme.AppCompat.Light.NoActionBar'],
    // Some makers' dark mode otherwise inverts the colours of every app that has none of its own.
    [
      '<item name="android:background">@null</item>',
      `<item name="android:background">@null</item>
        <item name="android:forceDarkAllowed">false</item>`,
    ],
    [
      '<item name="android:background">@drawable/splash</item>',
      `<item name="windowSplashScreenBackground">#d2f8fc</item>
        <item name="windowSplashScreenAnimatedIcon">@mipmap/ic_launcher</item>`,
    ],
  ]);
  for (const file of globSync(`${resources}/drawable*/splash.png`)) rmSync(file);
}

async function drawAndroidIcons(resources: string) {
  const icon = brand('app-icon');
  for (const file of globSync(`${resources}/mipmap-*/*.png`)) {
    const { width } = await sharp(file).metadata();
    // Phones crop this layer to their own shape, so the icon gets a margin of a sixth on each side.
    const isLayer = file.endsWith('foreground.png');
    const margin = isLayer ? width / 6 : 0;
    const sides = { top: margin, right: margin, bottom: margin, left: margin };
    const picture = draw(icon, width - 2 * margin).extend({ ...sides, extendWith: 'copy' });
    writeFileSync(file, await picture.png().toBuffer());
  }
}

const usage = {
  NSBluetoothAlwaysUsageDescription: '用于连接智能戒指和脉诊仪等健康设备',
  NSCameraUsageDescription: '用于扫码、拍照、拍摄视频和视频通话',
  NSLocalNetworkUsageDescription: '用于和同一无线网络里的家人、邻居通话',
  NSLocationAlwaysAndWhenInUseUsageDescription:
    '用于查找附近的门店、服务和活动，并记录健康设备异常预警时的位置',
  NSLocationWhenInUseUsageDescription: '用于查找附近的门店、服务和活动，并记录健康设备异常预警时的位置',
  NSMicrophoneUsageDescription: '用于和小屿说话、发送语音、拍摄视频和通话',
  NSPhotoLibraryAddUsageDescription: '用于把图片和二维码保存到相册',
  NSPhotoLibraryUsageDescription: '用于选择要发送或发布的照片和视频',
};

/** Apple's privacy manifest: the app and its plugins store settings and read the timestamps of their own files. */
const privacy = {
  NSPrivacyTracking: false,
  NSPrivacyAccessedAPITypes: [
    { type: 'UserDefaults', reason: 'CA92.1' },
    { type: 'FileTimestamp', reason: 'C617.1' },
  ].map(({ type, reason }) => ({
    NSPrivacyAccessedAPIType: `NSPrivacyAccessedAPICategory${type}`,
    NSPrivacyAccessedAPITypeReasons: [reason],
  })),
};

async function fillIos(project: string, settings: Settings) {
  const app = `${project}/App`;
  writeInfo(app, settings);
  writeEntitlements(app, settings);
  editXcodeProject(project, settings);
  writeFileSync(`${app}/PrivacyInfo.xcprivacy`, build(privacy));
  addResource(project, 'PrivacyInfo.xcprivacy', 'text.xml', '2FAD977');
  // On iPhones without Alipay, its SDK opens a pay page of its own, and looks here for its script and back button.
  const [alipayFiles] = globSync('plugins/phone/ios/sdks/**/AlipaySDK.bundle');
  if (alipayFiles) {
    cpSync(alipayFiles, `${app}/AlipaySDK.bundle`, { recursive: true });
    addResource(project, 'AlipaySDK.bundle', 'wrapper.plug-in', '2FAD978');
  }
  completeAppDelegate(app);
  keepPageRunning(app);
  await drawIosPictures(app);
}

function writeInfo(app: string, settings: Settings) {
  const schemes = ['velmora', 'velmoraalipay', settings.VITE_WECHAT_APP_ID].filter(Boolean);
  const info = {
    ...(parse(readFileSync(`${app}/Info.plist`, 'utf8')) as object),
    ...usage,
    CFBundleDevelopmentRegion: 'zh-Hans',
    CFBundleLocalizations: ['zh-Hans'],
    CFBundleShortVersionString: settings.VITE_APP_VERSION,
    CFBundleVersion: settings.VITE_APP_BUILD,
    CFBundleURLTypes: schemes.map((scheme) => ({ CFBundleURLName: scheme, CFBundleURLSchemes: [scheme] })),
    LSApplicationQueriesSchemes: ['weixin', 'weixinULAPI', 'weixinURLParamsAPI', 'alipay', 'alipays'],
    // Allows plain HTTP for web pages, as on Android.
    NSAppTransportSecurity: { NSAllowsArbitraryLoadsInWebContent: true },
    UIBackgroundModes: ['location'],
    UISupportedInterfaceOrientations: ['UIInterfaceOrientationPortrait'],
    UIUserInterfaceStyle: 'Light',
  };
  writeFileSync(`${app}/Info.plist`, build(info));
}

function writeEntitlements(app: string, settings: Settings) {
  const hosts = [settings.VITE_PRODUCT_HOST, settings.VITE_PRODUCT_APP_HOST];
  if (settings.WECHAT_UNIVERSAL_LINK) hosts.push(new URL(settings.WECHAT_UNIVERSAL_LINK).hostname);
  const domains = [...new Set(hosts.filter(Boolean))].map((host) => `applinks:${host}`);
  const entitlements = {
    ...(domains.length && { 'com.apple.developer.associated-domains': domains }),
    ...(settings.VITE_PUSH_IOS_KEY && { 'aps-environment': 'development' }),
  };
  writeFileSync(`${app}/App.entitlements`, build(entitlements));
}

function editXcodeProject(project: string, settings: Settings) {
  edit(`${project}/App.xcodeproj/project.pbxproj`, [
    [
      'CODE_SIGN_STYLE = Automatic;',
      `CODE_SIGN_ENTITLEMENTS = App/App.entitlements;
				CODE_SIGN_STYLE = Automatic;
				DEVELOPMENT_TEAM = "${settings.APPLE_TEAM}";
				OTHER_LDFLAGS = "$(inherited) -ObjC";`,
    ],
    // Names the program ChengyufangApp. As "App", it would end at each start on iOS 16 and 17: Apple's linker takes that
    // name for AppKit, and so links the program directly to SwiftUICore, which iOS has only since 18.
    ['INFOPLIST_FILE = ', 'EXECUTABLE_PREFIX = Chengyufang;\n\t\t\t\tINFOPLIST_FILE = '],
    // The SDKs of WeChat, Alipay and Umeng become part of the app's own code. Xcode would also add each as an empty
    // framework, which phones and the App Store refuse.
    [
      'PRODUCT_NAME = ',
      'PACKAGE_SKIP_AUTO_EMBEDDING_STATIC_BINARY_FRAMEWORKS = YES;\n\t\t\t\tPRODUCT_NAME = ',
    ],
    ['TARGETED_DEVICE_FAMILY = "1,2"', 'TARGETED_DEVICE_FAMILY = 1'],
    // FFmpeg, which converts residents' films, needs web features that iOS has since 16.4.
    ['IPHONEOS_DEPLOYMENT_TARGET = 16.0', 'IPHONEOS_DEPLOYMENT_TARGET = 16.4'],
  ]);
}

/** Adds a file to the app, wherever the Xcode project lists config.xml. */
function addResource(project: string, name: string, type: string, id: string) {
  edit(`${project}/App.xcodeproj/project.pbxproj`, [
    [
      /^.*config\.xml.*\n/gm,
      (line) =>
        line + line.replaceAll('config.xml', name).replace('text.xml', type).replaceAll('2FAD976', id),
    ],
  ]);
}

/**
 * Passes the device token for Apple's pushes on to PushPlugin.swift, which gives it to Umeng. And adds the window that
 * other makers' software may ask the delegate for: without it, such software has ended other apps.
 */
function completeAppDelegate(app: string) {
  const file = `${app}/AppDelegate.swift`;
  edit(file, [['UIApplicationDelegate {', 'UIApplicationDelegate {\n    var window: UIWindow?\n']]);
  appendFileSync(
    file,
    `
extension AppDelegate {
    @objc func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }
}
`,
  );
}

/**
 * Keeps the timers, calls and recordings of the app's page running. iOS would stop them whenever the camera or the album
 * covers the page, as it then takes it off the screen. And it would stop them in the background, even while
 * LocationAlwaysPlugin.swift keeps the app running there.
 */
function keepPageRunning(app: string) {
  const view = `${app}/CapacitorView.swift`;
  edit(view, [
    ['CAPBridgeViewController()', 'AppPage()'],
    ['import Capacitor', 'import Capacitor\nimport WebKit'],
  ]);
  appendFileSync(
    view,
    `
class AppPage: CAPBridgeViewController {
    override func webViewConfiguration(for instance: InstanceConfiguration) -> WKWebViewConfiguration {
        let configuration = super.webViewConfiguration(for: instance)
        if #available(iOS 17.0, *) { configuration.preferences.inactiveSchedulingPolicy = .none }
        return configuration
    }

    override func present(_ cover: UIViewController, animated: Bool, completion: (() -> Void)? = nil) {
        if cover.modalPresentationStyle == .fullScreen {
            cover.modalPresentationStyle = .overFullScreen
            cover.modalPresentationCapturesStatusBarAppearance = true
        }
        super.present(cover, animated: animated, completion: completion)
    }
}
`,
  );
}

async function drawIosPictures(app: string) {
  for (const file of globSync(`${app}/Assets.xcassets/Splash.imageset/*.png`))
    writeFileSync(file, await draw(brand('splash'), 1242).png().toBuffer());
  // Apple takes no icon with an alpha channel.
  const icon = await draw(brand('app-icon'), 1024).flatten().png().toBuffer();
  for (const file of globSync(`${app}/Assets.xcassets/AppIcon.appiconset/*.png`)) writeFileSync(file, icon);
}
