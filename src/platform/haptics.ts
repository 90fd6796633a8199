/** Vibrates briefly, if the phone can, to confirm that holding a button has started something. */
export const lightImpact = () => void navigator.vibrate?.(15);
