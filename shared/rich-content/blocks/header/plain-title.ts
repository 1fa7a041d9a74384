const LONGEST = 2000

/** Letters, digits, emoji and the signs of ordinary sentences. None of them is markup by itself. */
const PLAIN =
  /^(?:[\p{L}\p{M}\p{N}\p{Extended_Pictographic}\p{Emoji_Modifier} ,.;:'"?!()/%+\-‐-‒\u00A0\u202F–—‘’“”…·&@]|\uFE0F|\u200D)+$/u

/** Signs that together are markup: addresses, characters by name, and markers of lists. */
const MARKUP = [
  /:(?![\s/]|$)/,
  /(?:https?|ftp|mailto|xmpp|tel|data|javascript):/i,
  /&(?:#\d+|#x[\da-f]+|[a-z][a-z\d]+);/i,
  /[\p{L}\p{N}._%+-]@/u,
  /^(?:[-+]|\d{1,9}[.)])(?:\s|$)/,
  /^(?:-{2,}|\+{2,})/,
  /(?:^|[^\p{L}\p{N}])www\./iu,
]

/** Whether markdown would draw the text as it is written. */
export const isPlainTitleText = (text: string): boolean =>
  text.length <= LONGEST && text.trim() === text && PLAIN.test(text) && !MARKUP.some((markup) => markup.test(text))

/** The same with one price in it. Two dollar signs may be a formula. */
export const isPlainTitle = (text: string): boolean =>
  isPlainTitleText(text) || (text.split('$').length === 2 && isPlainTitleText(text.replace('$', '')))
