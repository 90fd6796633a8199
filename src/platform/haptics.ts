/** A touch that the finger feels, where the phone can: what it holds has begun to work. */
export const lightImpact = () => void navigator.vibrate?.(15);
