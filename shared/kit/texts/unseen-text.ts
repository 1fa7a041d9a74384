import { mapTexts } from '../values/map-texts'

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
 * The text without words that no font draws. All letters have unseen twins: whoever is sent the text could read them, and the
 * person who sends it can't see them.
 */
export const withoutUnseenText = (text: string): string =>
  // The others take twenty times as long, and tables have hundreds of thousands of cells.
  MAY_HOLD_SOME.test(text) ? text.replace(UNSEEN_LETTERS, '$1').replace(UNSEEN_ROW, '$1') : text

/** The same for all texts in a value, and for the names of its members. Of two that look alike, the last one stays. */
export const withoutUnseenTexts = <Value>(value: Value): Value =>
  mapTexts(value, withoutUnseenText, withoutUnseenText) as Value
