import { clock } from './clock';

export interface HttpRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: string | FormData;
  /** Milliseconds for sending the body, and from then on to the reply. */
  sendTimeout: number;
  receiveTimeout: number;
  onSendProgress?: (sent: number, total: number) => void;
}

export interface HttpReply {
  status: number;
  text: string;
}

export class TransportFailure extends Error {
  constructor(
    readonly kind: 'connection' | 'sendTimeout' | 'receiveTimeout',
    message: string,
    /** The request had gone out, so that the server may have acted on it. */
    readonly hadGoneOut = kind === 'receiveTimeout',
  ) {
    super(message);
  }
}

export type HttpTransport = (request: HttpRequest) => Promise<HttpReply>;

/** XMLHttpRequest, because `fetch` can't report how much of an upload is through. */
const browser: HttpTransport = (request) =>
  new Promise((resolve, reject) => {
    const xhr = new XMLHttpRequest();
    const fail = (kind: TransportFailure['kind'], message: string) => {
      reject(new TransportFailure(kind, message));
      xhr.abort();
    };
    const awaitReply = () =>
      clock.after(request.receiveTimeout, () => fail('receiveTimeout', '服务器响应超时'));
    let cancel = request.body
      ? clock.after(request.sendTimeout, () => fail('sendTimeout', '发送超时，请检查网络'))
      : awaitReply();

    let hasGoneOut = !request.body && navigator.onLine;

    xhr.open(request.method, request.url);
    for (const [name, value] of Object.entries(request.headers)) xhr.setRequestHeader(name, value);
    if (request.body) {
      const { onSendProgress } = request;
      if (onSendProgress) xhr.upload.onprogress = (event) => onSendProgress(event.loaded, event.total);
      xhr.upload.onload = () => {
        hasGoneOut = true;
        cancel();
        cancel = awaitReply();
      };
    }
    xhr.onloadend = () => {
      cancel();
      if (xhr.status === 0)
        reject(new TransportFailure('connection', '网络连接失败，请检查网络', hasGoneOut));
      else resolve({ status: xhr.status, text: xhr.responseText });
    };
    xhr.send(request.body);
  });

let transport = browser;

export const sendHttp: HttpTransport = (request) => transport(request);

/** Tests answer requests themselves. */
export const setHttpTransport = (other: HttpTransport = browser) => {
  transport = other;
};
