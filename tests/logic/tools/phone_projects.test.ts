import { copyFileSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { DOMParser } from '@xmldom/xmldom';
import { parse } from 'plist';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { makeProjects } from '../../../tools/phone_projects.ts';

let folder: string;

beforeAll(async () => {
  mkdirSync('tmp', { recursive: true });
  // Inside the repository, so that Capacitor finds the packages.
  folder = mkdtempSync('tmp/projects-');
  for (const file of ['package.json', 'capacitor.config.ts', '.env']) copyFileSync(file, `${folder}/${file}`);
  mkdirSync(`${folder}/dist`);
  writeFileSync(`${folder}/dist/index.html`, `<meta content="form-action 'none'">`);
  await makeProjects(folder, {
    APPLE_TEAM: 'TEAM123456',
    VITE_APP_BUILD: '45',
    VITE_APP_VERSION: '3.2.1',
    VITE_PRODUCT_APP_HOST: 'app.shop.test',
    VITE_PRODUCT_HOST: 'www.shop.test',
    VITE_PUSH_IOS_KEY: 'key',
    VITE_WECHAT_APP_ID: 'wx0123456789abcdef',
    WECHAT_UNIVERSAL_LINK: 'https://links.shop.test/wechat/',
  });
}, 60_000);

afterAll(() => rmSync(folder, { recursive: true, force: true }));

const read = (file: string) => readFileSync(`${folder}/${file}`, 'utf8');

test("the Android project has the app's version, links and plugins", () => {
  const manifests = [
    read('android/app/src/main/AndroidManifest.xml'),
    readFileSync('plugins/phone/android/src/main/AndroidManifest.xml', 'utf8'),
  ].map((text) =>
    new DOMParser({ onError: (_, message) => expect.unreachable(message) }).parseFromString(text, 'text/xml'),
  );
  const links = [...(manifests[0]?.getElementsByTagName('data') ?? [])].map((link) =>
    ['scheme', 'host', 'pathPrefix'].map((part) => link.getAttribute(`android:${part}`)).join(' '),
  );
  expect(links).toContain('velmora host1 /collect258');
  expect(links).toContain('https www.shop.test /8j67u6f5r6/qzt_ios.html');
  expect(read('android/app/build.gradle')).toMatch(/versionCode 45\s+versionName "3.2.1"/);
  // With 37, Android 17 would block calls between two phones in the same Wi-Fi.
  expect(read('android/app/build.gradle')).toContain('targetSdk = 36');
  for (const plugin of ['Alipay', 'Push', 'WebPage', 'Wechat'])
    expect(read('android/app/src/main/assets/capacitor.plugins.json')).toContain(`${plugin}Plugin`);
});

test("the iOS project has the app's version, URL schemes and associated domains", () => {
  const info = parse(read('ios/App/App/Info.plist')) as {
    CFBundleURLTypes: { CFBundleURLSchemes: string[] }[];
  };
  expect(info).toMatchObject({ CFBundleShortVersionString: '3.2.1', CFBundleVersion: '45' });
  const schemes = info.CFBundleURLTypes.flatMap((type) => type.CFBundleURLSchemes);
  expect(schemes).toEqual(['velmora', 'velmoraalipay', 'wx0123456789abcdef']);
  expect(parse(read('ios/App/App/App.entitlements'))).toEqual({
    'com.apple.developer.associated-domains': ['www', 'app', 'links'].map(
      (name) => `applinks:${name}.shop.test`,
    ),
    'aps-environment': 'development',
  });
  expect(read('ios/App/CapApp-SPM/Package.swift')).toContain('plugins/phone');
});
