/*
 * Pure functions are checked here against tables of input and result, with no screen mounted. One
 * group turns loose navigation arguments into tabs, one computes button positions from plain
 * numbers, and one shortens text with a caller-supplied `fits` test.
 */
import { expect, test } from 'vitest';
import { readShellArguments } from '@/app/modules/main_tab/shell_arguments';
import { truncateForMore } from '@/app/modules/main_tab/widgets/measure_bio';
import { firstPlace, keepInside, snapToSide } from '@/app/modules/main_tab/widgets/release_button_place';

// A value that is present but unusable blocks its fallback: 'x' in `tabIndex` hides `tab: 1`,
// whereas null lets `tab: 4` through. A square index alone implies tab 3, but not beside the
// rejected `tabIndex: 9`.
test.each([
  [undefined, {}],
  [{ tabIndex: '3' }, { tab: 3 }],
  [{ tabIndex: 7 }, {}],
  [{ tabIndex: null, tab: 4 }, { tab: 4 }],
  [{ tabIndex: 'x', tab: 1 }, {}],
  [{ squareCurrentIndex: 2 }, { tab: 3, squareChannel: 2 }],
  [
    { tabIndex: 0, currentIndex: 2 },
    { tab: 0, squareChannel: 2 },
  ],
  [{ tabIndex: 9, squareCurrentIndex: 1 }, { squareChannel: 1 }],
  [
    { petTopTab: ' CHAT ', subTab: ' News' },
    { petTopTab: 'chat', petChatSubTab: 'messages' },
  ],
  [{ petTopTab: '?', topTab: 'chat' }, {}],
])('reads the tab to open from %j', (args, expected) => {
  expect(readShellArguments(args)).toEqual(expected);
});

test('the publish button stays on the screen and above the tabs, and snaps to the nearer side', () => {
  const field = { width: 375, height: 812, top: 44, tabArea: 138, w: 1 };
  expect(firstPlace(field)).toEqual({ left: 324, top: 624 });
  expect(keepInside({ left: -9, top: 0 }, field)).toEqual({ left: 0, top: 44 });
  expect(keepInside({ left: 999, top: 999 }, field)).toEqual({ left: 325, top: 668 });
  // The limits for `left` are 0 and 325, so 162.5 is exactly halfway, and the tie goes right.
  expect(snapToSide({ left: 162.5, top: 300 }, field)).toEqual({ left: 324, top: 300 });
  expect(snapToSide({ left: 162, top: 300 }, field)).toEqual({ left: 1, top: 300 });
});

test('a long bio is cut where it stops fitting, never inside an emoji', () => {
  // Length counts UTF-16 units. Of the 11 that fit, 8 stay free after the cut, leaving 3; the
  // emoji occupies units 3 and 4, so it is dropped whole.
  const fits = (width: number) => (text: string) => text.length <= width;
  expect(truncateForMore('短', fits(20))).toBeUndefined();
  expect(truncateForMore('一二三四五六七八九十一二', fits(11))).toBe('一二三');
  expect(truncateForMore('一二🌸四五六七八九十一二', fits(11))).toBe('一二');
});
