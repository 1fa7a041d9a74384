/*
 * Bundles one export of the data table at a time and counts, among the modules that come along,
 * those whose paths match a pattern. Each count goes to `row` beside a fixed figure: 0 for React
 * under the rules and for menus under the headers, 4 for drills in the whole table.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const RULES = [
  ['address', 'writeAddressParams', 'address/page-address'],
  ['state in the address', 'readTableState', 'address/table-state'],
  ['local query', 'queryRowsLocally', 'filters/local-query'],
  ['view document', 'readSavedView', 'views/view-document'],
] as const

for (const [what, name, module] of RULES) {
  benchmark(`The rules of a table: ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/data-table/rules/${module}'`)
    // The pattern has no closing slash, so packages whose names merely start with react, such as
    // react-dom, count too.
    row('modules of React it loads', modules.filter((path) => /node_modules\/react/.test(path)).length, 0)
  })
}

benchmark('The headers of a table', async (row) => {
  const { modules } = await bundleOf("export { ColumnHeader } from '@quendal/data-table/table/header/column-header'")
  const ofMenu = modules.filter((path) => /table\/header\/filters|cmdk|date-field/.test(path))
  row('modules of menus and editors it loads before one is approached', ofMenu.length, 0)
})

benchmark('A table without a drill', async (row) => {
  const { modules } = await bundleOf("export { OrvekDataTable } from '@quendal/data-table'")
  const ofDrill = modules.filter((path) => /data-table\/(?:rules|around)\/drill\//.test(path))
  row('modules of drills it loads, beside those that load the others', ofDrill.length, 4)
})
