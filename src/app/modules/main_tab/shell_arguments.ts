import { squareChannels, squareTab } from '@/app/core/navigation/main_tabs';
import { type Int64, isMap, type Json, parseInt64 } from '@/app/core/utils/json_value';
import {
  type PetChatSubTab,
  type PetTopTab,
  parseChatSubTab,
  parseTopTab,
} from '@/app/modules/pet_manager/data/pet_manager_tab';

/** The arguments of the page "/main/tab". */
export interface ShellArguments {
  tab?: number;
  /** One of the `squareChannels`. */
  squareChannel?: number;
  petTopTab?: PetTopTab;
  petChatSubTab?: PetChatSubTab;
}

/** The value of the first key that has one, even if it is invalid. */
const first = (args: Json, ...keys: string[]) =>
  keys.map((key) => args[key]).find((value) => value !== null && value !== undefined);

function readInt(value: unknown): Int64 | undefined {
  if (typeof value === 'string') return parseInt64(value);
  return Number.isInteger(value) ? (value as number) : undefined;
}

const upTo = (last: number, value: Int64 | undefined) =>
  value !== undefined && value >= 0 && value <= last ? Number(value) : undefined;

export function readShellArguments(args: unknown): ShellArguments {
  if (!isMap(args)) return {};
  const tab = readInt(first(args, 'tabIndex', 'tab'));
  const channel = readInt(first(args, 'squareCurrentIndex', 'currentIndex'));
  return {
    // A channel without a tab opens the square. With an invalid tab, it doesn't.
    tab: tab === undefined && channel !== undefined ? squareTab : upTo(4, tab),
    squareChannel: upTo(squareChannels.posts, channel),
    petTopTab: parseTopTab(first(args, 'petTopTab', 'topTab')),
    petChatSubTab: parseChatSubTab(first(args, 'petChatSubTab', 'chatSubTab', 'subTab')),
  };
}
