import { yuanText } from './money';

/** For a payment that was refused because it comes to another sum by now, which the page shows. */
export const newSumText = (fen: number) => `金额有变化，现在是¥${yuanText(fen)}，请核对后再点一次`;

/** What to say of a refusal once the page has fetched price and points anew: nobody has to refresh it for another try. */
export async function refusalText(
  page: { isOpen: boolean },
  reason: string,
  fen: () => number,
  renew: () => Promise<unknown>,
): Promise<string> {
  // Whoever has left has nothing to tap.
  if (!page.isOpen) return reason;
  const before = fen();
  await renew();
  return fen() === before ? reason : newSumText(fen());
}
