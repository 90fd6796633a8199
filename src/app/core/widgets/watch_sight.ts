let sight: IntersectionObserver | undefined;

/**
 * The `ref` of an element with an endless animation: sets `data-in-sight` while it can be seen. Its style sheet stops the
 * animation without that: browsers draw 60 frames a second for one that is out of sight, too, and phones grow warm.
 */
export function watchSight(element: Element | null) {
  if (!element) return;
  sight ??= new IntersectionObserver((changes) => {
    for (const { target, isIntersecting } of changes) target.toggleAttribute('data-in-sight', isIntersecting);
  });
  sight.observe(element);
  return () => {
    sight?.unobserve(element);
  };
}
