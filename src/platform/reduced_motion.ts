/** Whether the resident has set the phone to show fewer animations. */
export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
