import { pictureAddress } from '@/app/data/models/picture_address';

/** What shops write comes as HTML. Only its text and pictures are shown: nothing in it can run or change the page. */
export function readHtml(html: string): { text: string; pictures: string[] } {
  const broken = html.replace(/<br\s*\/?>|<\/(p|div|li|h\d)>/gi, '$&\n');
  const { body } = new DOMParser().parseFromString(broken, 'text/html');
  const pictures = [...body.querySelectorAll('img')].map((one) => pictureAddress(one.getAttribute('src')));
  for (const unread of body.querySelectorAll('script, style')) unread.remove();
  return { text: (body.textContent ?? '').trim(), pictures: pictures.filter(Boolean) };
}
