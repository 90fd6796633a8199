import { encodeJson } from '@/app/core/utils/json_value';

// These functions are sent to the shop's pages as text, so they can't use anything from outside their own body, nor
// what `older_web_views.ts` adds. The shop's pages rely on every name in them.

/** The object through which the pages post their requests. */
export const channel = 'FlutterBridge';

type Result = Record<string, unknown>;
type Callback = (result: Result) => void;
type Options = Record<string, unknown> & { success?: Callback; fail?: Callback; complete?: Callback };
type Method = (options?: Options) => unknown;
type Methods = Record<string, Method>;

interface MerchantWindow {
  [name: string]: unknown;
  FlutterBridge: { postMessage(text: string): void };
  QZTNative: Methods;
  uni: Methods;
  wx: Methods;
  flutter_inappwebview: { callHandler?: (method: string, options?: Options) => unknown };
  __qztNativeResolvers: Record<string, { resolve: Callback; reject: (reason: unknown) => void }>;
  __qztNativeSequence: number;
  __qztOriginalUniNavigateBack?: Method;
  getCurrentPages?: () => unknown[];
  open: (...args: unknown[]) => unknown;
}

interface Given {
  values: Record<string, string>;
  os: string;
  outsideSchemes: readonly string[];
  mapHosts: readonly string[];
}

function install({ values, os, outsideSchemes, mapHosts }: Given) {
  const page = window as unknown as MerchantWindow;
  for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  page.flutterOS = os;
  page.__qztNativeResolvers ||= {};
  page.__qztNativeSequence ||= 0;

  const invoke = (method: string, params?: Options) =>
    new Promise<Result>((resolve, reject) => {
      page.__qztNativeSequence += 1;
      const requestId = `qzt_${Date.now()}_${page.__qztNativeSequence}`;
      page.__qztNativeResolvers[requestId] = { resolve, reject };
      console.log('[MerchantH5] invoke native', method, requestId);
      page.FlutterBridge.postMessage(JSON.stringify({ method, requestId, params: params || {} }));
    });

  const plain = [
    'requestCameraPermission',
    'requestPhotoPermission',
    'requestCameraAndPhotoPermission',
    'closePage',
    'goBack',
  ];
  const withOptions = [
    'scanCode',
    'saveImageToPhotosAlbum',
    'requestLocationPermission',
    'getLocation',
    'openLocation',
    'openAlipay',
    'bindAlipay',
  ];
  page.QZTNative ||= {};
  const native = page.QZTNative;
  for (const name of [...plain, 'openAppSettings']) native[name] = () => invoke(name);
  for (const name of withOptions) native[name] = (options) => invoke(name, options);
  // Only these methods become globals, not what the shop itself has put into `QZTNative`.
  for (const name of [...plain, ...withOptions]) page[name] = native[name];

  const tell = (callback: Callback | undefined, result: Result) => {
    if (typeof callback === 'function') callback(result);
  };
  const withCallbacks =
    (method: string): Method =>
    (options = {}) => {
      const answer = native[method]?.(options);
      Promise.resolve(answer as Promise<Result | undefined>).then(
        (result) => {
          if (result?.success === true) tell(options.success, result);
          else tell(options.fail, result || { success: false, message: 'native call failed' });
          tell(options.complete, result || { success: false });
        },
        (error) => {
          const result = { success: false, errMsg: error?.message || String(error) };
          tell(options.fail, result);
          tell(options.complete, result);
        },
      );
    };
  page.uni ||= {};
  const { uni } = page;
  for (const name of ['scanCode', 'saveImageToPhotosAlbum', 'getLocation', 'openLocation'])
    uni[name] = withCallbacks(name);

  const findCanvas = (id: unknown) => {
    const byId = document.getElementById(String(id));
    if (byId instanceof HTMLCanvasElement) return byId;
    const all = Array.from(document.querySelectorAll('canvas'));
    return all.find((canvas) => canvas.getAttribute('canvas-id') === String(id));
  };
  /** Shops give the quality as 0 to 1, or as a percentage. */
  const qualityOf = (given: unknown) => {
    const quality = given === undefined ? Number.NaN : Number(given);
    if (!Number.isFinite(quality)) return 1;
    return Math.min(1, Math.max(0, quality > 1 ? quality / 100 : quality));
  };
  /** The canvas itself, or a copy of it in the size that the shop wants. */
  const sized = (canvas: HTMLCanvasElement, { destWidth, destHeight }: Options) => {
    const width = Number(destWidth) > 0 ? Number(destWidth) : canvas.width || 1;
    const height = Number(destHeight) > 0 ? Number(destHeight) : canvas.height || 1;
    if (width === canvas.width && height === canvas.height) return canvas;
    const copy = document.createElement('canvas');
    copy.width = width;
    copy.height = height;
    const context = copy.getContext('2d');
    if (!context) throw new Error('canvas context unavailable');
    context.drawImage(canvas, 0, 0, width, height);
    return copy;
  };
  const draw = (options: Options) => {
    const id = options.canvasId || options.id;
    const canvas = id ? findCanvas(id) : undefined;
    if (!canvas) throw new Error(`canvas not found: ${id || ''}`);
    const isJpeg = /^jpe?g$/i.test(String(options.fileType || 'png'));
    return sized(canvas, options).toDataURL(isJpeg ? 'image/jpeg' : 'image/png', qualityOf(options.quality));
  };
  uni.canvasToTempFilePath = (options = {}) => {
    let result: Result;
    try {
      result = { tempFilePath: draw(options), errMsg: 'canvasToTempFilePath:ok' };
      tell(options.success, result);
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      result = { success: false, errMsg: `canvasToTempFilePath:fail ${reason}` };
      console.error('[MerchantH5] canvas export failed', error);
      tell(options.fail, result);
    }
    tell(options.complete, result);
    return result;
  };

  // The shop goes back within its own pages; only its first page leads back to the app.
  const own = uni.navigateBack as (Method & { __qztBridgeWrapper?: true }) | undefined;
  if (!page.__qztOriginalUniNavigateBack && typeof own === 'function' && !own.__qztBridgeWrapper)
    page.__qztOriginalUniNavigateBack = own.bind(uni) as Method;
  const canGoBack = (options?: Options) => {
    try {
      const delta = Math.max(1, Number(options?.delta) || 1);
      return (page.getCurrentPages?.().length ?? 0) > delta;
    } catch {
      return false;
    }
  };
  const navigateBack = (options?: Options) => {
    const goBack = page.__qztOriginalUniNavigateBack;
    if (goBack && canGoBack(options)) return Promise.resolve(goBack(options || {}));
    return withCallbacks('goBack')(options);
  };
  page.__qztNavigateBackWithinMerchant = (options?: Options) => {
    const goBack = page.__qztOriginalUniNavigateBack;
    if (!goBack || !canGoBack(options)) return false;
    goBack(options || {});
    return true;
  };
  uni.navigateBack = Object.assign((options?: Options) => navigateBack(options), {
    __qztBridgeWrapper: true,
  });
  page.goBack = navigateBack;

  page.flutter_inappwebview ||= {};
  page.flutter_inappwebview.callHandler = (method, options) => {
    if (method === 'navigateBack' || method === 'goBack') return navigateBack(options);
    const known = new Map(Object.entries(native)).get(method);
    if (known) return known(options || {});
    return Promise.resolve({ success: false, message: `Unsupported native method: ${method}` });
  };
  page.wx ||= {};
  page.wx.getLocation = uni.getLocation as Method;
  page.wx.openLocation = uni.openLocation as Method;

  const open = typeof page.open === 'function' ? page.open.bind(window) : undefined;
  page.open = (address, ...more) => {
    const text = typeof address === 'string' ? address.trim().toLowerCase() : '';
    const scheme = text.slice(0, Math.max(0, text.indexOf(':')));
    const host = /^https?:\/\/([^/?#:]+)/.exec(text)?.[1] ?? '';
    if (!outsideSchemes.includes(scheme) && !mapHosts.includes(host)) return open?.(address, ...more) ?? null;
    window.location.href = String(address);
    return null;
  };

  page.flutterInAppWebViewPlatformReady = true;
  window.dispatchEvent(new Event('flutterInAppWebViewPlatformReady'));
  window.dispatchEvent(new CustomEvent('QZTAuthReady', { detail: values }));
}

function deliver(result: Result) {
  const page = window as unknown as MerchantWindow;
  const id = String(result.requestId);
  const waiting = page.__qztNativeResolvers?.[id];
  if (waiting) {
    waiting.resolve(result);
    delete page.__qztNativeResolvers[id];
  }
  window.dispatchEvent(new CustomEvent('QZTNativeResult', { detail: result }));
  if (typeof page.onQZTNativeResult === 'function') page.onQZTNativeResult(result);
}

function goBackWithin() {
  const goBack = (window as unknown as MerchantWindow).__qztNavigateBackWithinMerchant;
  return typeof goBack === 'function' && goBack({ delta: 1 });
}

export const installScript = (given: Given) => `(${install})(${encodeJson(given)})`;
export const deliverScript = (result: Result) => `(${deliver})(${encodeJson(result)})`;
export const goBackScript = `(${goBackWithin})()`;
