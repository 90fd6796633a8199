import { yuanText } from './money';

/** The message when a payment was refused because the amount has changed. The page shows the new amount. */
export const newSumText = (fen: number) => `金额有变化，现在是¥${yuanText(fen)}，请核对后再点一次`;

/**
 * Fetches price and points again after a refusal, so that the resident can pay without a refresh. Resolves to the
 * message to show: `reason`, or the new amount if it has changed.
 */
export async function refusalText(
  page: { isOpen: boolean },
  reason: string,
  fen: () => number,
  renew: () => Promise<unknown>,
): Promise<string> {
  // On a closed page there is no button to tap again.
  if (!page.isOpen) return reason;
  const before = fen();
  await renew();
  return fen() === before ? reason : newSumText(fen());
}
