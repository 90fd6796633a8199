import type { MakeDomain } from '../domain.ts';
import { account } from './account.ts';
import { address } from './address.ts';
import { assistant } from './assistant.ts';
import { behavior } from './behavior.ts';
import { cashier } from './cashier.ts';
import { community } from './community.ts';
import { dictionary } from './dictionary.ts';
import { file } from './file.ts';
import { friends } from './friends.ts';
import { health } from './health.ts';
import { location } from './location.ts';
import { messages } from './messages.ts';

export const domains: MakeDomain[] = [
  account,
  address,
  assistant,
  behavior,
  cashier,
  community,
  dictionary,
  file,
  friends,
  health,
  location,
  messages,
];
