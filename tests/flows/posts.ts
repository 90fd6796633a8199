import type { Page } from 'playwright-core';
import { drawMap } from '../../server/map_picture.ts';

/** A picture to choose from the album. */
export const png = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: drawMap({ latitude: 37.5, longitude: 122.1, width: 60, height: 40, zoom: 16 }),
});

/** Chooses the category that every post needs. */
export async function chooseCategory(page: Page) {
  await page.getByRole('button', { name: '内容分类' }).tap();
  await page.getByRole('button', { name: '生活体验' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
}
