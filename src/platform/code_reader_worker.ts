import { prepareZXingModule, type ReaderOptions, readBarcodes } from 'zxing-wasm/reader';
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url';

interface Request {
  pixels: ImageData;
  options: ReaderOptions;
}

// Tells the page that the module is loaded, or why not. It keeps a failure, so the page then starts another worker.
prepareZXingModule({ overrides: { locateFile: () => wasm }, fireImmediately: true }).then(
  () => postMessage(''),
  (error) => postMessage(String(error)),
);

addEventListener('message', ({ data: { pixels, options }, ports: [reply] }: MessageEvent<Request>) => {
  readBarcodes(pixels, options).then(
    (codes) => reply?.postMessage({ codes: codes.map(({ text, position }) => ({ text, position })) }),
    (error) => reply?.postMessage({ error: String(error) }),
  );
});
