import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/** A person's style of diagrams is read by a hook, which can't load late. */
const IS_HEAVY = /shared\/(?:data-table|print|artifacts|records-ui|diagrams\/(?!mermaid\/(?:preferences|runtime\/style)))|xyflow|elkjs/

benchmark('A plain answer in an applet', async (row) => {
  const announced = await bundleOf(`export { announceContentHost } from '@quendal/applets/content-host/announce'`)
  row('kB before the first content', Math.round(announced.bytes / 1000))
  const { modules, bytes } = await bundleOf(`export { registerContentHost } from '@quendal/applets/content-host/register'`)
  row('modules of diagrams, tables and printers that it loads', modules.filter((path) => IS_HEAVY.test(path)).length, 0)
  row('kB with the first content', Math.round(bytes / 1000))
})
