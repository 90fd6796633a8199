import type { Resident, World } from '../world.ts';

type Write = (from: Resident, to: Resident, text: string) => void;

/** Writes to somebody in a resident's name. The chats' own file (domains/messages.ts) delivers it. */
export const privateMessages = (world: World): { write: Write } =>
  world.part('privateMessages', () => ({ write: () => {} }));
