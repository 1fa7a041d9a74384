/*
 * Bundles a page that imports only the deck, then sets the rows, batch stage and part screen
 * against 0 modules loaded at once and 3 in lazy chunks.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

benchmark('what a page with a quiz loads', async (row) => {
  const { modules, lazyChunks } = await bundleOf("export { AnswerDeck } from '@quendal/design-system/answer-deck'")
  const isSpare = (file: string) => /proposal-rows|proposal-deck|part-screen/.test(file)
  row('rows, batch stage and part screen at once', modules.filter(isSpare).length, 0)
  row('the same when they are needed', lazyChunks.flat().filter(isSpare).length, 3)
})
