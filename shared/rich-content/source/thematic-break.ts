/** Whether the text is a line across the page: three or more of one sign with only blanks between them. */
export const isThematicBreak = (text: string): boolean =>
  /^[ \t]*[-*_]/.test(text) && /^([-*_])\1{2,}$/.test(text.replace(/[ \t]+/g, ''))
