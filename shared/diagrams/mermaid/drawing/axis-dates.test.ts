import mermaid from 'mermaid'
import { expect, test } from 'vitest'
import { baseMermaidConfig } from '../runtime/configuration'
import { withFreeDates } from './axis-dates'

const datesOf = (drawing: string) =>
  [...drawing.matchAll(/<text x="([\d.]+)"[^>]*>(\d{4}-\d\d-\d\d)</g)].map(([, x, date = '']) => ({
    x: Number(x),
    date,
  }))

test('no date of a Gantt chart runs into the next', async () => {
  mermaid.initialize(baseMermaidConfig())
  const { svg } = await mermaid.render('drawing', 'gantt\nPack :2026-01-05, 30d\nSend :2026-01-20, 15d')
  const isCrowded = (drawing: string) =>
    datesOf(drawing).some(({ x }, index, all) => index > 0 && x - (all[index - 1]?.x ?? 0) < 60)
  expect([isCrowded(svg), isCrowded(withFreeDates(svg))]).toEqual([true, false])
  expect(datesOf(withFreeDates(svg)).length).toBeGreaterThan(4)
})

test('a second axis above a Gantt chart has the same dates', async () => {
  mermaid.initialize(baseMermaidConfig())
  const { svg } = await mermaid.render('drawing', 'gantt\ntopAxis\nPack :2026-01-05, 30d\nSend :2026-01-20, 15d')
  const dates = datesOf(withFreeDates(svg))
  expect(dates.length).toBeGreaterThan(8)
  expect(dates.slice(dates.length / 2)).toEqual(dates.slice(0, dates.length / 2))
})

test('below a Gantt chart of a few days, each date stands once, where its day begins', async () => {
  mermaid.initialize(baseMermaidConfig())
  const { svg } = await mermaid.render('drawing', 'gantt\nPack :2026-01-05, 1d\nSend :2026-01-06, 2d')
  const begins = datesOf(svg).filter(({ date }, index, all) => date !== all[index - 1]?.date)
  expect(begins.map(({ date }) => date.slice(-2))).toEqual(['05', '06', '07', '08'])
  expect(datesOf(withFreeDates(svg))).toEqual(begins)
})
