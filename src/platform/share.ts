/** Opens the phone's own sheet for sharing. Answers false where there is none; closing the sheet is no failure. */
export async function shareText(text: string): Promise<boolean> {
  const { Share } = await import('@capacitor/share');
  if (!(await Share.canShare()).value) return false;
  try {
    await Share.share({ text });
  } catch (error) {
    if (!/abort|cancel/i.test(String(error))) throw error;
  }
  return true;
}
