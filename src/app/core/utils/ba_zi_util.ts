const pad = (value: number, length = 2) => String(value).padStart(length, '0');

/** Whether the text has an hour after the date. */
const hasHour = (text: string) => /\d\s+\d/.test(text.trim());

/** Reads and formats birth dates with an hour, "1990-05-03 08", and works out their eight characters (八字). */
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

  /** Formats a birth date as archives store it: with the hour if the text has one. Returns any other text unchanged. */
  normalizeBirthday(text: string): string {
    const date = BaZiUtil.parseBirthday(text);
    return date ? BaZiUtil.formatBirthday(date).slice(0, hasHour(text) ? 13 : 10) : text;
  },

  formatBirthdayDisplay(text: string): string {
    const isHour = BaZiUtil.parseBirthday(text) && hasHour(text);
    return `${BaZiUtil.normalizeBirthday(text)}${isHour ? '时' : ''}`;
  },

  /** Four pillars, as "庚午 庚辰 戊辰 丙辰"; empty without a date or its hour. */
  async getBaZi(text: string): Promise<string> {
    const date = BaZiUtil.parseBirthday(text);
    if (!date || !hasHour(text)) return '';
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
