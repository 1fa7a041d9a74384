/*
 * Exercises the scope through its public functions: loading what a source demands, reading the
 * state of an entry, and supplying modules by hand. Entry states outlive a single test, since what
 * one call loads or provides is read back by a later one. The charts module is mocked so that its
 * loading can be made to fail and then work.
 */
import { expect, test, vi } from 'vitest'
import {
  demandedScopeEntries,
  packageScopeLoader,
  prepareScope,
  provideScopeEntries,
  SCOPE_ENTRIES,
  scopeEntryState,
} from '.'

/**
 * `vi.mock` is lifted above the imports, so the flag that its factory reads has to be lifted with
 * it.
 */
const network = vi.hoisted(() => ({ isThere: true }))
vi.mock('./whole-charts', (original) => {
  if (!network.isThere) throw new Error('offline')
  return original()
})

test('a module that failed to load is asked for again', async () => {
  const sources = ['export default () => <LineChart />']
  network.isThere = false
  await prepareScope({}, sources)
  expect(scopeEntryState('recharts').state).toBe('failed')
  network.isThere = true
  await prepareScope({}, sources)
  expect(scopeEntryState('recharts').state).toBe('ready')
})

const PACKAGE_ENTRIES = SCOPE_ENTRIES.filter(({ owner }) => owner === 'package')

test('the package supplies all that it documents', async () => {
  const lacking = await Promise.all(
    PACKAGE_ENTRIES.map(async ({ path, exports = [], provides = [] }) => {
      // A path without a loader gives undefined here, so all of its names are then listed as
      // lacking.
      const module = await packageScopeLoader(path)?.()
      return [...exports, ...provides].filter((name) => !module?.[name]).map((name) => `${path}: ${name}`)
    }),
  )
  expect(lacking.flat()).toEqual([])
})

test('only what a page supplies of its own modules is there, and it can replace others', () => {
  expect(scopeEntryState('@quendal/records')).toEqual({ state: 'missing' })
  const module = { useRecord: () => null }
  provideScopeEntries({ '@quendal/records': module, clsx: module })
  expect(scopeEntryState('@quendal/records')).toEqual({ state: 'ready', module })
  expect(scopeEntryState('clsx')).toEqual({ state: 'ready', module })
  expect(() => provideScopeEntries({ 'left-pad': {} })).toThrow(
    '[code-runtime] "left-pad" is not a documented scope entry.',
  )
  expect(scopeEntryState('left-pad')).toEqual({ state: 'missing' })
})

const ICONS = 'lucide-react'

// Icons are demanded even by an empty source. An undocumented import is passed over, a chart
// counts in JSX and in a `createElement` call, and a local `LineChart` hides the library's.
// `order.XLSX` is a property of something else, so it demands nothing.
test.for<[source: string, demanded: string[]]>([
  ['', [ICONS]],
  ["import { cn } from '@/lib/utils'\nimport 'left-pad'", [ICONS, '@/lib/utils']],
  ['<LineChart data={rows} />', [ICONS, 'recharts']],
  ['(0, _react.createElement)(BarChart, null)', [ICONS, 'recharts']],
  ['const LineChart = () => null; <LineChart />', [ICONS]],
  ['_.sortBy(rows); order.XLSX.read()', [ICONS, 'lodash']],
  ['clsx("a"); <Card />; __LineChart()', [ICONS]],
])('%s', ([source, demanded]) => {
  expect(demandedScopeEntries(source)).toEqual(demanded)
})
