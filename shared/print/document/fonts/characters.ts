// Which characters need which font.
const inRanges =
  (...ranges: readonly (readonly [first: number, last: number])[]) =>
  (codePoint: number): boolean =>
    ranges.some(([first, last]) => codePoint >= first && codePoint <= last)

const EMOJI_CHAR = /^(?:\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20e3)$/u
export const isEmoji = (codePoint: number): boolean => EMOJI_CHAR.test(String.fromCodePoint(codePoint))

export const isHangul = inRanges([0xac00, 0xd7af], [0x1100, 0x11ff], [0x3130, 0x318f])
export const isCjk = inRanges(
  [0x2e80, 0x9fff],
  [0xac00, 0xd7af],
  [0xf900, 0xfaff],
  [0xfe30, 0xfe4f],
  [0xff00, 0xffef],
  [0x20000, 0x3134f],
)
export const isArabic = inRanges(
  [0x0600, 0x06ff],
  [0x0750, 0x077f],
  [0x08a0, 0x08ff],
  [0xfb50, 0xfdff],
  [0xfe70, 0xfeff],
)
export const isHebrew = inRanges([0x0590, 0x05ff], [0xfb1d, 0xfb4f])
export const THAI = /[\u0e00-\u0e7f]/

export { RTL_SCRIPT } from '@quendal/kit/text-direction'

/** Flags, keycaps, and pictographs that are joined into one. */
export const EMOJI_SEQUENCE =
  /\p{Regional_Indicator}{2}|[#*\d]\ufe0f?\u20e3|\p{Extended_Pictographic}[\ufe0f\u{1f3fb}-\u{1f3ff}]?(?:\u200d\p{Extended_Pictographic}[\ufe0f\u{1f3fb}-\u{1f3ff}]?)*/uy

/** Characters that only say how the one before them is drawn, or that it is joined to the next. */
export const isJoiner = (codePoint: number): boolean => codePoint === 0x200d || codePoint === 0xfe0f

const NOT_WIN_ANSI = /[^\t\u0020-\u007e\u00a0-\u00ff€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/

/** Whether the PDF standard's own fonts, which hold the code's Courier, can draw all of it. */
export const isWinAnsi = (text: string): boolean => !NOT_WIN_ANSI.test(text)
