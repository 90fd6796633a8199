/**
 * The app preloads the code of all pages, and with it their style sheets. Browsers match each new element against the
 * rules of all enabled sheets, which makes lists stutter. So sheets that are still unused are disabled. One is enabled
 * again when a component reads one of its classes, which happens before the component is drawn.
 */
type Classes = Record<string, string>;

const usedModules = new Set<string>();
const disabledSheets = new Map<string, CSSStyleSheet>();
const known = new WeakSet<CSSStyleSheet>();

/** Returns the CSS module's id from a generated class name: "10vxc" from "_card_10vxc_1". */
const moduleOf = (name = '') => name.split('_').slice(-2)[0] ?? '';

/** Enables a module's style sheet when one of its classes is read. `vite.config.ts` wraps all CSS modules in this. */
export function enableOnUse(classes: Classes): Classes {
  const module = moduleOf(Object.values(classes)[0]);
  let isEnabled = false;
  return new Proxy(classes, {
    get(target, name: string) {
      if (!isEnabled) {
        isEnabled = true;
        usedModules.add(module);
        const sheet = disabledSheets.get(module);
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

/** Disables the style sheets that were added since the last call and aren't used yet. */
export function disableUnusedStyles() {
  for (const sheet of document.styleSheets) {
    if (known.has(sheet)) continue;
    known.add(sheet);
    // A sheet that failed to load has no readable rules.
    if (!isReadable(sheet)) continue;
    const text = [...sheet.cssRules].map(({ cssText }) => cssText).join('');
    const modules = new Set([...text.matchAll(/\.(_[\w-]+_\d+)/g)].map(([, name]) => moduleOf(name)));
    if (modules.size === 0 || [...modules].some((module) => usedModules.has(module))) continue;
    for (const module of modules) disabledSheets.set(module, sheet);
    sheet.disabled = true;
  }
}
