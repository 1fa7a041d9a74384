/*
 * Bundles four pieces one at a time, and reports for each how many heavy modules come along and
 * how large the bundle is.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/**
 * React counts as heavy for the first two alone.
 */
const PIECES = [
  [
    'a diagram’s text',
    'parseDiagramSpec',
    '@quendal/rich-content/figures/diagram-spec',
    /react|xyflow|elkjs|\/diagrams\//,
  ],
  ['an arrangement', 'arrangeGraph', '@quendal/diagrams/layouts/arrange/arrange-graph', /react|xyflow|elkjs/],
  ['a diagram in an answer', 'default', '@quendal/diagrams/diagram-artifact', /xyflow|elkjs/],
  [
    'a mermaid text in an answer',
    'default',
    '@quendal/diagrams/mermaid/block',
    /xyflow|elkjs|mermaid-js|node_modules\/(?:mermaid|roughjs)/,
  ],
] as const

benchmark('What diagrams load at once', async (row) => {
  for (const [what, name, place, heavy] of PIECES) {
    // `default` fits as a name here too, since a re-export may name the default export.
    const { modules, bytes } = await bundleOf(`export { ${name} } from '${place}'`)
    row(`${what}: canvas, layout engine and React, in modules`, modules.filter((path) => heavy.test(path)).length, 0)
    row(`${what}: kB`, Math.round(bytes / 1000))
  }
})
