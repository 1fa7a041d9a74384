import { join } from 'node:path'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/**
 * Modules that a plain answer must not load. Excepted are a hook that can't load late, and the beginnings of imports,
 * whose dialogs do.
 */
const IS_HEAVY =
  /shared\/(?:data-table|print|artifacts\/(?!imports\/(?:import-doors|server-actions))|records-ui|diagrams\/(?!mermaid\/(?:preferences|runtime\/style)))|xyflow|elkjs/

benchmark('A plain answer in an applet', async (row) => {
  const announced = await bundleOf(`export { announceContentHost } from '${join(import.meta.dirname, 'announce')}'`)
  row('kB before the first content', Math.round(announced.bytes / 1000))
  const { modules, bytes } = await bundleOf(
    `export { registerContentHost } from '${join(import.meta.dirname, 'register')}'`,
  )
  row('modules of diagrams, tables and printers that it loads', modules.filter((path) => IS_HEAVY.test(path)).length, 0)
  row('kB with the first content', Math.round(bytes / 1000))
})
