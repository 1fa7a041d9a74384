import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const PAGES = [
  ['a tile', 'KpiTile', 'design-system/kpi'],
  ['the reader of charts', 'parseChartSource', 'rich-content/figures/chart-spec'],
  ['the looks of fields', 'formatForField', 'records-ui/values'],
  ['the reader of links', 'entityRefFromHref', 'records/entity-refs'],
] as const

for (const [what, name, module] of PAGES) {
  benchmark(`A page that imports ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/${module}'`)
    const unwanted = modules.filter((path) => /recharts|diagrams|picker|import-panel|command/.test(path))
    row('modules of charts, pickers or imports it loads', unwanted.length, 0)
  })
}
