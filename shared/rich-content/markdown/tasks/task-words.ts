const LINK = /\[([^[\]]*)\]\([^()]*\)/g

/**
 * What a task says without its markup, which the page doesn't show. The signs of formulas are other ones in the page than in
 * the source.
 */
export const plainWords = (text: string) =>
  text
    .replace(/[*_~`=$]|\[\[|\]\]|\\[()]/g, '')
    .replace(LINK, (_, label: string) => label)
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()
