import { within } from '@/platform/clock';

export interface PetSocketChannel {
  /** Completes when the connection is open; fails when that takes longer than 10 s. */
  ready: Promise<unknown>;
  onFrame?: (text: string) => void;
  /** The open connection has ended; `failed` when not by a proper close. */
  onEnd?: (failed: boolean) => void;
  send(frame: string | Uint8Array<ArrayBuffer>): void;
  close(reason: string): void;
}

/**
 * Opens every websocket of the app. A page can neither send headers with the handshake nor pings afterwards, so the
 * sign-in token travels in the address and the browser keeps the connection alive its own way.
 */
export function createPetWebSocketChannel(address: string): PetSocketChannel {
  const socket = new WebSocket(address);
  const opened = new Promise((resolve, reject) => {
    socket.onopen = resolve;
    socket.onclose = ({ wasClean }) => {
      reject('连接失败');
      channel.onEnd?.(!wasClean);
    };
  });
  const close = (reason: string) => socket.close(1000, reason);
  const channel: PetSocketChannel = {
    ready: within(10_000, opened, '连接超时').catch((error) => {
      close('close');
      throw error;
    }),
    send: (frame) => socket.send(frame),
    close,
  };
  socket.onmessage = ({ data }) => typeof data === 'string' && channel.onFrame?.(data);
  return channel;
}
