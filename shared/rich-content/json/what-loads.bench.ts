/*
 * Bundles one-line entries that each export a single name and reports how many module paths in the
 * bundle match a pattern, with 0 given beside each count.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/**
 * Counts paths and not bytes, so a pattern that fits no path at all gives 0 too.
 */
const modulesOf = async (code: string, late: RegExp) =>
  (await bundleOf(code)).modules.filter((path) => late.test(path)).length

benchmark('A page that shows JSON', async (row) => {
  const entry = "export { OrvekJson } from '@quendal/rich-content/json/viewer'"
  const shell = "export { OrvekJsonShell } from '@quendal/rich-content/json/viewer/shell'"
  const pane = "export { JsonEditPane } from '@quendal/rich-content/json/panes/edit-pane'"
  row(
    'modules of the viewer itself that it loads before the first',
    await modulesOf(entry, /viewer\/shell|json-text\/format\/(?:index|layout|json-text)/),
    0,
  )
  row(
    'modules of menus, panes and editor with any number of them',
    await modulesOf(shell, /codemirror|more-menu|json\/panes/),
    0,
  )
  row('modules of Python and SQL that editing loads', await modulesOf(pane, /lang-(?:python|sql)|@lezer\/python/), 0)
})
