const pad = (value: number, length = 2) => String(value).padStart(length, '0');

/** The birth date with its hour, "1990-05-03 08", and the eight characters (八字) that it gives. */
export const BaZiUtil = {
  /** Undefined for a text that doesn't begin with a date. */
  parseBirthday(text: string): Date | undefined {
    const cleaned = text.trim().replaceAll('时', '').replaceAll('/', '-');
    const match = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:\s+(\d{1,2}))?/.exec(cleaned);
    if (!match) return undefined;
    const [year = 0, month = 0, day = 0, hour = 0] = match.slice(1).map((part) => Number(part ?? 0));
    return new Date(year, month - 1, day, Math.min(hour, 23));
  },

  formatBirthday(date: Date): string {
    const day = [pad(date.getFullYear(), 4), pad(date.getMonth() + 1), pad(date.getDate())].join('-');
    return `${day} ${pad(date.getHours())}`;
  },

  formatBirthdayDisplay(text: string): string {
    const date = BaZiUtil.parseBirthday(text);
    return date ? `${BaZiUtil.formatBirthday(date)}时` : text;
  },

  /** Four pillars, as "庚午 庚辰 戊辰 丙辰"; empty for a text that is no date. */
  async getBaZi(text: string): Promise<string> {
    const date = BaZiUtil.parseBirthday(text);
    if (!date) return '';
    const { Solar } = await import('lunar-typescript');
    const [year, month, day, hour] = [
      date.getFullYear(),
      date.getMonth() + 1,
      date.getDate(),
      date.getHours(),
    ];
    return Solar.fromYmdHms(year, month, day, hour, 0, 0).getLunar().getEightChar().toString();
  },
};
