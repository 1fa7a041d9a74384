/** The air of most glyphs on either side. They have no rule: control rules read `var(--orvek-glyph-air-l, 1)`. */
export const COMMON_AIR = 1

export type AirRow = readonly [left: number, right: number, glyphs: readonly string[]]

/** The rules that give glyphs their air. They stand in the layer of the control rules, which read them. */
export function airSheet(rows: readonly AirRow[]): string {
  const rules = rows.map(([left, right, glyphs]) => {
    const selector = glyphs.map((name) => `.glyph-${name}`).join(',')
    return `${selector}{--orvek-glyph-air-l:${left};--orvek-glyph-air-r:${right}}`
  })
  return `@layer orvek-tap-lock{\n${rules.join('\n')}\n}`
}
