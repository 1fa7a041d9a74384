const LETTER = String.raw`[\p{Script=Hebrew}\p{Script=Arabic}]`
const BEGINS_WITH_SIGN = new RegExp(String.raw`(<t(?:span|ext)\b[^<>]*>\s*)(?=\p{P}+${LETTER})`, 'gu')
const ENDS_WITH_SIGN = new RegExp(String.raw`(?<=${LETTER}\p{P}{1,9})(?=\s*</t(?:span|ext)>)`, 'gu')
const RIGHT_TO_LEFT_MARK = '\u200F'

/**
 * Lines of a drawing run from the left, whatever their language. Without a mark, the question mark of a Hebrew or Arabic
 * one would stand before its first word.
 */
export const withSignsInOrder = (svg: string): string =>
  svg.replace(BEGINS_WITH_SIGN, `$1${RIGHT_TO_LEFT_MARK}`).replace(ENDS_WITH_SIGN, RIGHT_TO_LEFT_MARK)
