/*
 * Bundles a module that exports one tap button and counts the modules whose paths belong to menus,
 * the guard or tooltip drawing, each beside the figure 0.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

benchmark('A page with one tap button', async (row) => {
  const { modules } = await bundleOf(`export { TapTargetButton } from '.'`)
  const loaded = (pattern: RegExp) => modules.filter((module) => pattern.test(module)).length
  row('modules of menus, dialogs and peeks it loads', loaded(/menu|dialog|peek/), 0)
  // The lookahead leaves `slots` out of the count.
  row('modules of the guard, beside its switch', loaded(/guard\/(?!slots)/), 0)
  row('modules that draw or place a tooltip', loaded(/react-(tooltip|popper)|floating-ui|tooltip\/(root|content)/), 0)
})
