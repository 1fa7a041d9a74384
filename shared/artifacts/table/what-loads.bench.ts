import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const FOR_PRESSES = /recharts|leaflet|\/shared\/(?:diff|print|workbook|data-table|diagrams)\//

benchmark('What a table of an answer loads at once', async (row) => {
  for (const [what, place] of [
    ['a table', '@quendal/artifacts/table'],
    ['a CSV text', '@quendal/artifacts/csv'],
  ] as const) {
    const { modules, bytes } = await bundleOf(`export { default } from '${place}'`)
    row(
      `${what}: charts, maps, diffs, print and workbooks, in modules`,
      modules.filter((path) => FOR_PRESSES.test(path)).length,
      0,
    )
    row(`${what}: kB`, Math.round(bytes / 1000))
  }
})
