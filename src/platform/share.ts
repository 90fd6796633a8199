/** Opens the phone's share sheet. Resolves with false if there is none, and with true even if the resident cancels. */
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
