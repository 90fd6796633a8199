import { pictureAddress } from '@/app/data/models/picture_address';

/** HTML copied from other pages may have a picture's address in `data-src` or the like, alone or after a placeholder. */
const sourceOf = (picture: Element) =>
  [...picture.attributes].findLast(({ name, value }) => name.endsWith('src') && value.trim())?.value;

/** Reads text and pictures from a shop's HTML. The rest is left out, so it can't run scripts or change the page. */
export function readHtml(html: string): { text: string; pictures: string[] } {
  const broken = html.replace(/<br\s*\/?>|<\/(p|div|li|h\d)>/gi, '$&\n');
  const { body } = new DOMParser().parseFromString(broken, 'text/html');
  const pictures = [...body.querySelectorAll('img')].map((one) => pictureAddress(sourceOf(one)));
  for (const unread of body.querySelectorAll('script, style')) unread.remove();
  return { text: (body.textContent ?? '').trim(), pictures: pictures.filter(Boolean) };
}
