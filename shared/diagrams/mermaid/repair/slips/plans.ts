// Timelines and the branches of versions.

/** Times of day keep their colon, and every other one has a blank behind it: `2024: Founded`. */
export const timelineLine = (line: string): string =>
  /^\s*(?:title|section|acc\w+)/.test(line)
    ? line
    : line
        .replace(/(?<=\d):(?=\d\d(?!\d))/g, '#58;')
        .replace(/(?<=\S):(?=\s|\p{L})/gu, ' :')
        .replace(/:(?=\p{L})/gu, ': ')

/** The first branch is called main, unless the text names it. */
export const withMainBranch = (source: string): string =>
  /^\s*branch\s+master\b/m.test(source)
    ? source
    : source.replace(/^(\s*(?:checkout|switch|merge)\s+)master\b/gm, '$1main')
