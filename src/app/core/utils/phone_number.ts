export const isPhoneNumber = (text: string) => /^1[3-9]\d{9}$/.test(text);

/** What was typed, filled in or pasted ("+86 138 0013 8000") as a number of at most 11 digits. */
export const typedPhoneNumber = (text: string) =>
  text
    .replace(/^\s*(\+|00)86/, '')
    .replace(/\D/g, '')
    .slice(0, 11);

/** "138****8000", for whoever looks over the resident's shoulder. */
export const maskPhoneNumber = (phone: string) =>
  /^\d{11}$/.test(phone) ? `${phone.slice(0, 3)}****${phone.slice(7)}` : phone;
