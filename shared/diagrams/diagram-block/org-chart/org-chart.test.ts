import { type DiagramSpec, normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { expect, test } from 'vitest'
import { chain, tree } from '../../layouts/testing/graphs'
import { drawSheets } from '../paper/whole'
import { foldedAtFirst } from './first-folds'
import { sheetsOf } from './sheets'

const chartOf = (lines: readonly string[]): DiagramSpec => {
  const edges = lines.map((line) => {
    const [source = '', target = ''] = line.split('>')
    return { source, target }
  })
  const ids = new Set(edges.flatMap(({ source, target }) => [source, target]))
  return normalizeDiagramSpec({ type: 'orgchart', nodes: [...ids].map((id) => ({ id, label: id })), edges })
}

const SMALL = chartOf(tree(4, 3))
/** Levels of 1, 4, 12 and 43 people. */
const LARGE = chartOf([
  ...tree(5, 4),
  ...Array.from({ length: 12 }, (_, at) => `b${1 + Math.floor(at / 3)}>h${at}`),
  ...Array.from({ length: 43 }, (_, at) => `h${at % 12}>p${at}`),
])
const PAGE = { width: 1000, height: 600 }

test.for([
  ['a small chart whole', SMALL, { width: 734, height: 598 }, 4],
  ['a large one with its upper levels', LARGE, { width: 734, height: 598 }, 5],
  ['more of them where there is more room', LARGE, { width: 1900, height: 1000 }, 17],
  ['the start of a chain of thousands', chartOf(chain(3000)), { width: 734, height: 598 }, 5],
] as const)('a canvas opens %s', ([, chart, frame, seen]) => {
  const folded = new Set(foldedAtFirst(chart, frame))
  const away = new Set(folded)
  const shown = chart.nodes.filter(({ id }) => {
    const boss = chart.edges.find(({ target }) => target === id)?.source
    if (boss && away.has(boss)) away.add(id)
    return !boss || !away.has(boss)
  })
  expect(shown).toHaveLength(seen)
})

test('paper holds everybody, and says how many people another sheet has', async () => {
  const sheets = sheetsOf(LARGE, PAGE)
  const people = new Set(sheets.flatMap(({ nodes }) => nodes.map(({ id }) => id)))
  expect(people.size).toBe(LARGE.nodes.length)
  const counts = sheets[0]?.nodes.flatMap(({ details }) => /^(\d+) below$/.exec(String(details))?.[1] ?? [])
  expect(counts?.reduce((sum, count) => sum + Number(count), 0)).toBe(
    LARGE.nodes.length - (sheets[0]?.nodes.length ?? 0),
  )

  const drawn = await drawSheets(LARGE, new Map(), (text) => `<text>${text}</text>`, PAGE)
  expect(drawn).toHaveLength(sheets.length)
  for (const { width, height } of drawn) expect(Math.min(PAGE.width / width, PAGE.height / height)).toBeGreaterThan(0.6)
  expect(await drawSheets(SMALL, new Map(), (text) => text, PAGE)).toHaveLength(1)
})

test('a team whose bosses stand on several sheets gets one sheet of its own', () => {
  const levels = Array.from({ length: 13 }, (_, level) => [0, 1, 2].map((at) => `l${level}p${at}`))
  const lines = levels
    .slice(1)
    .flatMap((people, above) => people.flatMap((person) => levels[above]?.map((boss) => `${boss}>${person}`) ?? []))
  const chart = chartOf(lines)
  const sheets = sheetsOf(chart, PAGE).map(({ nodes }) => nodes.map(({ id }) => id))
  expect(new Set(sheets.flat()).size).toBe(chart.nodes.length)
  expect(new Set(sheets.map(String)).size).toBe(sheets.length)
})
