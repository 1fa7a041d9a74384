// Measures the empty grid beside the ink of every icon of the set.
import { type AirRow, airSheet, COMMON_AIR } from '@quendal/icons/air/air-sheet'
import { airOf } from './icons/ink'
import { COPIED_GLYPHS, GENERATED_NOTE, type SetIcon, setIcons } from './icons/sources'

/** One row for each pair of values but the common one; those with the most glyphs first. */
function airTable(icons: readonly SetIcon[]): AirRow[] {
  const measured = icons.map(({ name, shapes }) => ({ name, air: airOf(shapes) }))
  return [...Map.groupBy(measured, ({ air }) => air.join(' '))]
    .map(([pair, glyphs]): AirRow => {
      const [left = 0, right = 0] = pair.split(' ').map(Number)
      return [left, right, glyphs.map(({ name }) => name).sort()]
    })
    .filter(([left, right]) => left !== COMMON_AIR || right !== COMMON_AIR)
    .sort((a, b) => b[2].length - a[2].length || a[0] - b[0] || a[1] - b[1])
}

export default async () => {
  const icons = setIcons()
  // Own glyphs share their class with the set's icon. Their rules come with the page's own sheet, or
  // every button with one would shift at the moment the set arrives.
  const own = icons.filter(({ name }) => Object.hasOwn(COPIED_GLYPHS, name) || name === 'file-plus')
  return {
    'shared/icons/air/own-glyphs.generated.css': `/* ${GENERATED_NOTE} */\n${airSheet(airTable(own))}\n`,
    'shared/icons/air/air-table.generated.ts': [
      `// ${GENERATED_NOTE}`,
      "import type { AirRow } from './air-sheet'",
      '',
      'export const AIR_TABLE: readonly AirRow[] = [',
      ...airTable(icons).map((row) => `  ${JSON.stringify(row)},`),
      ']',
      '',
    ].join('\n'),
  }
}
