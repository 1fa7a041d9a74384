/*
 * Puts a changed `drive` icon into the real catalogue, compiles it and looks for the expected
 * promise among the broken ones. The last test reads the roles texts of an unchanged icon.
 */
import { expect, test } from 'vitest'
import { compileIcons } from './compile'
import { DRAWINGS } from './drawings'
import { brokenRules } from './rules'
import { circ, rr } from './shapes'
import { cut, dot, fill, line, type SourceIcon } from './source'

function brokenBy(change: Partial<SourceIcon>): string[] {
  // The changed icon keeps its place, so the order of the family's rows stays the same.
  const create = DRAWINGS.create.map((icon) => (icon.id === 'drive' ? { ...icon, ...change } : icon))
  return brokenRules(compileIcons({ ...DRAWINGS, create }))
}

/**
 * Runs from 3 to 21 both ways, so the middle of the box itself is 12.
 */
const BOX = rr(3, 3, 18, 18, 2)

test.each<[Partial<SourceIcon>, string]>([
  [{ id: 'docs' }, 'only one icon is called docs'],
  [{ id: 'disk' }, 'an icon is called drive'],
  [{ label: 'Files & Folders & More' }, 'drive: the label is one to three words'],
  [{ color: '#E60A0A' }, 'drive: the hue is from 194 to 206, not 0'],
  [{ color: '#8AD0F8' }, 'drive: the lightness is from 0.29 to 0.49, not 0.76'],
  [{ color: '#1F5F80' }, '8 icons have a paler colour for dark pages, not 9'],
  [{ parts: [fill(rr(8, 3, 18, 18, 2))] }, 'drive: the middle across is from 11.2 to 13.1, not 17'],
  [{ parts: [fill(circ(12, 12, 4))] }, 'drive: the scale is from'],
  [{ parts: [fill(circ(12, 12, 17))] }, "drive: the glyph's share of the tile"],
  [{ parts: [fill(BOX), cut('M5 5h1m2 2h1')] }, 'drive: every subpath begins with a capital M'],
  [{ parts: [fill(BOX), cut('M5 5h1'.repeat(7))] }, 'drive: a solid drawing has 2 to 8 roles'],
  [{ parts: [line(BOX)], node: dot(12, 12, 2) }, '89 icons have a solid tile, not 88'],
  [{ node: dot(12, 12, 5) }, "drive: the node's radius is from 1.2 to 4.3, not 5"],
])('%j breaks "%s"', (change, rule) => {
  // One change may break several promises, so the list needs to contain the expected text, not
  // equal it.
  expect(brokenBy(change)).toContainEqual(expect.stringContaining(rule))
})

test('a roles text names the parts, then the dots, then the node', () => {
  const agents = compileIcons(DRAWINGS).find(({ id }) => id === 'agents')
  // The second text belongs to the fit of the small drawing.
  expect(agents?.fits.map((fit) => fit?.[4])).toEqual(['fiiikki', 'fikki'])
})
