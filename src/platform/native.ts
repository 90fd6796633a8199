interface Bridge {
  isNativePlatform(): boolean;
}

/** The phone's shell puts this object into the page before any script runs. */
const bridge = () => (globalThis as { Capacitor?: Bridge }).Capacitor;

export const isNative = () => bridge()?.isNativePlatform() ?? false;
