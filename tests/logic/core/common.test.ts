import { expect, test } from 'vitest';
import {
  amountText,
  calculateDistanceByLatLng,
  formatNumber,
  formatPrice,
  safeSubstring,
} from '@/app/core/utils/common';
import { ScanUrlUtils } from '@/app/core/utils/scan_url_utils';

test('formats prices and counts', () => {
  const prices = {
    0.5: '0.50',
    1234567: '1,234,567',
    [-1234]: '-1,234',
    1234.5: '1,234.50',
    999.999: '1,000.00',
  };
  for (const [value, text] of Object.entries(prices)) expect(formatPrice(Number(value))).toBe(text);
  const counts = {
    9999: '9,999',
    [-50000]: '-50,000',
    10000: '1万',
    12000: '1.20万',
    19999.9: '2万',
    123456789: '12,345.68万',
  };
  for (const [value, text] of Object.entries(counts)) expect(formatNumber(Number(value))).toBe(text);
  expect([12_345, 12_300].map(amountText)).toEqual(['12,345', '1.23万']);
});

test('a title is never cut inside an emoji', () => {
  expect(safeSubstring('好'.repeat(20))).toBe('好'.repeat(20));
  for (const emoji of ['🍎', '🇨🇳', '👨‍👩‍👧'])
    expect(safeSubstring(`${'好'.repeat(19)}${emoji}甜`)).toBe(`${'好'.repeat(19)}${emoji}`);
});

test('returns the distance between two points, or 0 when one is invalid', () => {
  expect(calculateDistanceByLatLng(0, 0, 0, 1)).toBeCloseTo(111_194.9, 1);
  expect(calculateDistanceByLatLng(0, 0, 0, 1, { unit: 'kilometer' })).toBeCloseTo(111.19, 2);
  expect(calculateDistanceByLatLng(90.5, 0, 0, 1)).toBe(0);
  expect(calculateDistanceByLatLng(0, 0, undefined, 1)).toBe(0);
});

test('only http and https addresses with a host count as scanned web pages', () => {
  expect(ScanUrlUtils.tryParseHttpUrl(' HTTPS://shop.test/a?b=1 ')?.href).toBe('https://shop.test/a?b=1');
  for (const text of ['ftp://shop.test', 'shop.test', 'http:42', 'https://', 'CABIN-7'])
    expect(ScanUrlUtils.tryParseHttpUrl(text)).toBeUndefined();
});
