import { globSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const read = (files: string) => globSync(files).map((file) => readFileSync(file, 'utf8'));
const names = (text: string | undefined, pattern: RegExp) =>
  [...(text ?? '').matchAll(pattern)].map(([, name]) => name).sort();

const java = read('plugins/phone/android/src/main/java/**/*.java');
const swift = read('plugins/phone/ios/Sources/**/*.swift');
const ports = read('src/platform/*.ts').flatMap((text) => {
  const name = /registerPlugin<Plugin>\('(\w+)'\)/.exec(text)?.[1];
  const methods = names(/interface Plugin \{(.*?)\n\}/s.exec(text)?.[1], /^ {2}(?!addListener)(\w+)\(/gm);
  return name ? [{ name, methods }] : [];
});

test.each(ports)(
  'the plugin $name has all methods that the app calls, on Android and iOS',
  ({ name, methods }) => {
    const android = java.find((text) => new RegExp(`@CapacitorPlugin\\(\\s*name = "${name}"`).test(text));
    const ios = swift.find((text) => text.includes(`jsName = "${name}"`));
    expect(methods).not.toEqual([]);
    // For Android's album, Capacitor has a plugin.
    if (name !== 'Album')
      expect(names(android, /@PluginMethod(?:\(.*\))?\s+public void (\w+)/g)).toEqual(methods);
    expect(names(ios, /CAPPluginMethod\(name: "(\w+)/g)).toEqual(methods);
    expect(names(ios, /@objc (?:override public )?func (\w+)\(_ call/g)).toEqual(methods);
  },
);

test('all plugins share one Capacitor', () => {
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'));
  expect(Object.keys(packages).filter((path) => path.endsWith('/@capacitor/core'))).toHaveLength(1);
});
