const TAB_WIDTH = 4

/** How many columns the line is indented. A tab leads to the next multiple of 4. */
export function indentWidth(line: string): number {
  let width = 0
  for (const char of line) {
    if (char === ' ') width++
    else if (char === '\t') width += TAB_WIDTH - (width % TAB_WIDTH)
    else break
  }
  return width
}
