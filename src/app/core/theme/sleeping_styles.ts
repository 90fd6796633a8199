/**
 * The code of all pages is fetched ahead, and with it their styles. Browsers compare every new element with the rules of
 * every page: lists began to stutter a few seconds after the start. So what came ahead sleeps until something reads one of
 * its classes, which a component does before it is drawn.
 */
type Classes = Record<string, string>;

const usedModules = new Set<string>();
const asleep = new Map<string, CSSStyleSheet>();
const known = new WeakSet<CSSStyleSheet>();

/** "_card_10vxc_1" is the card of the module 10vxc. */
const moduleOf = (name = '') => name.split('_').at(-2) ?? '';

/** Production builds wrap the classes of each CSS module in this. */
export function wakeOnUse(classes: Classes): Classes {
  const module = moduleOf(Object.values(classes)[0]);
  let isAwake = false;
  return new Proxy(classes, {
    get(target, name: string) {
      if (!isAwake) {
        isAwake = true;
        usedModules.add(module);
        const sheet = asleep.get(module);
        if (sheet) sheet.disabled = false;
      }
      return target[name];
    },
  });
}

function isReadable(sheet: CSSStyleSheet) {
  try {
    return sheet.cssRules.length > 0;
  } catch {
    return false;
  }
}

/** Puts the styles to sleep that have come since and that nothing has used. */
export function restUnusedStyles() {
  for (const sheet of document.styleSheets) {
    if (known.has(sheet)) continue;
    known.add(sheet);
    // What a lost connection kept away has no rules to read.
    if (!isReadable(sheet)) continue;
    const text = [...sheet.cssRules].map(({ cssText }) => cssText).join('');
    const modules = new Set([...text.matchAll(/\.(_[\w-]+_\d+)/g)].map(([, name]) => moduleOf(name)));
    if (modules.size === 0 || [...modules].some((module) => usedModules.has(module))) continue;
    for (const module of modules) asleep.set(module, sheet);
    sheet.disabled = true;
  }
}
