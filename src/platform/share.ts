/** Opens the phone's share sheet. Resolves with false if there is none, and with true even if the resident cancels. */
export async function shareText(text: string): Promise<boolean> {
  const { Share } = await import('@capacitor/share');
  if (!(await Share.canShare()).value) return false;
  try {
    await Share.share({ text });
  } catch (error) {
    // "in progress": a double tap, whose first tap has opened the sheet.
    if (!/abort|cancel|in progress/i.test(String(error))) throw error;
  }
  return true;
}
