import type { MakeDomain } from '../domain.ts';
import { account } from './account.ts';
import { behavior } from './behavior.ts';
import { cashier } from './cashier.ts';
import { dictionary } from './dictionary.ts';
import { file } from './file.ts';

export const domains: MakeDomain[] = [account, behavior, cashier, dictionary, file];
