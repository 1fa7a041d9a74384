/** The same words in letters that no font draws. */
export const unseenTwins = (words: string): string =>
  words.replace(/[ -~]/g, (sign) => String.fromCodePoint(0xe0000 + sign.charCodeAt(0)))
