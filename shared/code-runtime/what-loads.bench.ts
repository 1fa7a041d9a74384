/*
 * Bundles tiny entry sources that export parts of the code runtime, then counts the bundled
 * modules whose paths match a pattern.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const LARGE = /node_modules\/@babel|whole-charts|whole-set/

benchmark('A page that draws stored components', async (row) => {
  const { modules } = await bundleOf(`
    export { linkPreparedCode } from '@quendal/code-runtime/link'
    export { prepareScope } from '@quendal/code-runtime/scope'
    export { transformOffThread } from '@quendal/code-runtime/transform'`)
  row(
    'of the compiler, all icons and all charts it loads at once',
    modules.filter((path) => LARGE.test(path)).length,
    0,
  )
})

benchmark('A page that draws stored pages', async (row) => {
  const { modules } = await bundleOf("export { interpretStoredPage } from '@quendal/code-runtime/stored-page'")
  // The closing slash limits the match to files inside these four folders. A file directly in
  // `code-runtime` is not counted.
  const ofComponents = /code-runtime\/(scope|link|transform|source-gate)\//
  row('modules for stored components it loads', modules.filter((path) => ofComponents.test(path)).length, 0)
})
