import { mapTexts } from '../values/map-texts'

/** No font draws these, no line breaks there, and nobody writes two of them. Behind a name they make another one of it. */
export const JOINERS = '\u2060\u2060'

/** Scripts and emoji need some signs without a look, but never many in a row. With "{4}", WebKit misses single ones. */
const MAY_HOLD_SOME =
  /[\u{E0000}-\u{E0FFF}]|\p{Default_Ignorable_Code_Point}\p{Default_Ignorable_Code_Point}\p{Default_Ignorable_Code_Point}\p{Default_Ignorable_Code_Point}/u
/** After what is kept: flags such as Scotland's, with letters behind a black one, and signs that pick a form of a Chinese character. */
const UNSEEN_LETTERS =
  /(\u{1F3F4}[\u{E0061}-\u{E007A}]{5}\u{E007F}|\p{Script=Han}[\u{E0100}-\u{E01EF}])|[\u{E0000}-\u{E0FFF}]/gu
/** Behind such a flag, or behind three others. WebKit doesn't look back over signs of two units, such as those for notes. */
const UNSEEN_ROW =
  /(\u{1F3F4}[\u{E0061}-\u{E007A}]{5}\u{E007F}|\p{Default_Ignorable_Code_Point}\p{Default_Ignorable_Code_Point}\p{Default_Ignorable_Code_Point})\p{Default_Ignorable_Code_Point}*/gu

/**
 * The text without words that no font draws. All letters have unseen twins, in which an answer can say what nobody would tell
 * who copies it, saves it or sends it on: whoever gets it can read them.
 */
export const withoutUnseenText = (text: string): string =>
  // The others take twenty times as long, and tables have hundreds of thousands of cells.
  MAY_HOLD_SOME.test(text) ? text.replace(UNSEEN_LETTERS, '$1').replace(UNSEEN_ROW, '$1') : text

/** The same for all texts in a value, and for the names of its members. Of two that look alike, the last one stays. */
export const withoutUnseenTexts = <Value>(value: Value): Value =>
  mapTexts(value, withoutUnseenText, withoutUnseenText) as Value

const BLANK = String.raw`[\s\u2800\p{Default_Ignorable_Code_Point}]`
const GAP = new RegExp(String.raw`\n${BLANK}*\n${BLANK}*|${BLANK}{9,}`, 'gu')

/** Whoever sees nothing but a gap below a text takes that for its end. */
export const withoutGaps = (text: string): string => text.replace(GAP, '\n\n')
