import type { KeyboardEvent } from 'react';
import { systemName } from '@/platform/native';

/**
 * Whether the keyboard's action key was pressed, such as 发送 or 搜索. An Enter with which the input method accepts the
 * letters as typed doesn't count: it has the code 229, or `isComposing`. On Android, the action key may have
 * `isComposing` as well, because keyboards keep the last word open until a space follows.
 */
export function isActionKey({ key, keyCode, nativeEvent }: KeyboardEvent): boolean {
  const isComposing = nativeEvent.isComposing && systemName() !== 'Android';
  return key === 'Enter' && keyCode !== 229 && !isComposing;
}
