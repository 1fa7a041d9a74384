/*
 * Checks how loose input is read as a map, and how a map is drawn, labelled and turned into a
 * diagram. No real engine takes part: a small fake one answers by the quality profile it is given.
 */
import { expect, test } from 'vitest'
import { drawMap, type MapEngine, renderWidths, withSvgTheme } from './draw'
import { demoteVerified, layoutCheckState, layoutChipText, summarizeValidation } from './layout-state'
import { readVisualMap } from './read-visual-map'
import { visualMapToDiagram } from './to-diagram'

/**
 * `more` is spread last, so a case can replace the type or the spec as well as add fields.
 */
const mapOf = (more: object = {}) => {
  const map = readVisualMap({ type: 'tree', spec: { nodes: [] }, ...more })
  if (!map) throw new Error('This is no map.')
  return map
}

// A blank type gives way to the spec's `diagram_type`, and blanks around a type are cut. Without a
// type, or with a spec that is absent or a list, there is no map.
test.for([
  [{ type: ' ', spec: { diagram_type: 'tree' } }, 'tree'],
  [{ type: ' tree ', spec: {} }, 'tree'],
  [{ type: 'tree' }, undefined],
  [{ type: 'tree', spec: [] }, undefined],
  [{ spec: {} }, undefined],
  [['tree'], undefined],
] as const)('%o is a map of the type %s', ([value, type]) => {
  expect(readVisualMap(value)?.type).toBe(type)
})

test('a map with a receipt is tried at further widths', () => {
  // A try at 959, one below the reader's 960, comes in for 1000 and for 0, but not for 900, which
  // is narrower already.
  expect(renderWidths(900, { targetWidth: 640 }, 960)).toEqual([900, 640])
  expect(renderWidths(1000, { targetWidth: 640 }, 960)).toEqual([1000, 959, 640])
  expect(renderWidths(0, { targetWidth: 640 }, 960)).toEqual([0, 959, 640])
  expect(renderWidths(900, null, 960)).toEqual([900])
})

const broken = { ok: false, diagnostics: [{ message: 'one' }, { message: 'two' }] } as never

// A failed drawing overrules `verified` with the count of its diagnostics. A count of 1.9 reads as
// 1, and a failed check without diagnostics still counts as one issue.
test.for([
  [{ verified: true }, undefined, undefined, undefined],
  [
    { verified: true, receipt: { fallbackWidth: 1200 } },
    undefined,
    undefined,
    'Layout check: verified · zoom for detail',
  ],
  [{ verified: true }, undefined, broken, 'Layout check: 2 issues'],
  [{ issues: 1.9 }, undefined, undefined, 'Layout check: 1 issue'],
  [{ receipt: {} }, undefined, undefined, 'Layout check: not verified'],
  [{}, { state: 'pending' }, undefined, 'Checking layout'],
  [{}, { state: 'failed' }, undefined, 'Layout check: not run'],
  [{}, summarizeValidation({ ok: false, diagnostics: [] }), undefined, 'Layout check: 1 issue'],
] as const)('%o, checked %o', ([more, check, drawing, text]) => {
  const map = mapOf(more)
  expect(layoutChipText(demoteVerified(layoutCheckState(map, false, check, undefined), map.issues, drawing))).toBe(text)
})

test('what is no showcase may still be a map', async () => {
  const engine = {
    DESKTOP_READER_DIAGRAM_WIDTH: 960,
    // Passes the standard profile alone, so a success for a showcase map shows that `drawMap`
    // tried again with the profile changed.
    render: async (_type: string, { meta }: { meta?: { quality_profile?: string } }) =>
      meta?.quality_profile === 'standard'
        ? { ok: true, svg: '<svg/>', diagnostics: [], receipt: {} }
        : { ok: false, svg: '', diagnostics: [{ message: 'crowded', severity: 'error' }], receipt: {} },
  } as unknown as MapEngine
  const map = mapOf({ spec: { meta: { quality_profile: 'showcase' } } })
  const draw = (isUnified: boolean) => drawMap(engine, map, { width: 900, theme: 'light', isUnified })
  expect(await draw(true)).toMatchObject({ ok: true, relaxedFrom: 1 })
  expect(await draw(false)).toMatchObject({ ok: false })
})

test('the theme of a drawing is that of its own element alone', () => {
  const svg = '<svg class="ovd" data-theme="light"><g data-theme="light"/></svg>'
  expect(withSvgTheme(svg, 'dark')).toBe('<svg class="ovd" data-theme="dark"><g data-theme="light"/></svg>')
})

test('only maps with plain lists become diagrams', () => {
  const spec = { meta: { title: ' Team ', subtitle: 'Of the harbour' }, nodes: [{ id: 'ada' }] }
  expect(visualMapToDiagram(JSON.stringify({ type: 'tree', spec }))).toMatchObject({
    title: 'Team',
    description: 'Of the harbour',
    type: 'orgchart',
    layout: { direction: 'TB', algorithm: 'flow' },
  })
  expect(visualMapToDiagram({ type: 'tree', spec: {} })).toBeUndefined()
  // The same spec passes as a tree above, so here the type alone is refused.
  expect(visualMapToDiagram({ type: 'journey', spec })).toBeUndefined()
  expect(visualMapToDiagram('no json')).toBeUndefined()
})
