/**
 * Does what `inert` does, for Android's web views before version 102: parts with this attribute can't be tapped, typed in
 * or read aloud. Only these load it.
 */
const style = document.createElement('style');
style.textContent = '[inert], [inert] * { pointer-events: none !important; }';
document.head.append(style);

function update(part: Element) {
  const isInert = part.matches('[inert]');
  part.ariaHidden = String(isInert);
  const { activeElement } = document;
  if (isInert && activeElement instanceof HTMLElement && part.contains(activeElement)) activeElement.blur();
}

function updateAll(root: ParentNode) {
  for (const part of root.querySelectorAll('[inert]')) update(part);
}

new MutationObserver((changes) => {
  for (const { type, target } of changes) {
    if (type === 'attributes') update(target as Element);
    else updateAll(target as Element);
  }
}).observe(document, { subtree: true, childList: true, attributeFilter: ['inert'] });
updateAll(document);

export {};
