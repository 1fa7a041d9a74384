import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

benchmark('A page with one reference chip', async (row) => {
  const { modules } = await bundleOf("export { ReferenceRenderer } from '@quendal/agents-ui/reference'")
  const cards = /shared\/agents-ui\/(create-project-with-tasks|comment-reply|reference\/card)/
  row('modules of cards it loads', modules.filter((path) => cards.test(path)).length, 0)
})
