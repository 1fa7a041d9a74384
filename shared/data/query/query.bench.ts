/*
 * Measures two costs of live data: how often a list of 1,000 rows is written during a burst of
 * notices, and how many heavy modules a bundle takes in. The first part runs on fake timers and
 * counts the cache's events for that list; the second bundles small entry sources and counts the
 * module paths that match a pattern.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { onTestFinished, vi } from 'vitest'
import { note, notesWith, pass } from './testing/notes'

benchmark('Live rows: 1,000 notices within 40 ms', async (row) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const ids = Array.from({ length: 1000 }, (_, index) => `n${index}`)

  for (const carried of [true, false]) {
    const { client, stored, show, tell, asked } = notesWith(ids)
    const list = await show({ size: 1000 })
    stored.rows = ids.map((id) => note(id, 2))
    let passes = 0
    // Subscribed after the list was shown, so its first read is not counted. Reading it again
    // would raise the count, since the cache reports fetches as updates too.
    client.getQueryCache().subscribe(({ type, query }) => {
      if (type === 'updated' && query === list.reader.getCurrentQuery()) passes++
    })
    // The delays run from 0 to 39 ms, 25 notices on each, so all fall into one window of 40 ms.
    for (const [index, id] of ids.entries())
      setTimeout(tell, index % 40, { ids: [id], rows: carried ? [note(id, 2)] : [] })
    await pass(1000)

    const what = carried ? 'that carry their rows' : 'that name their rows'
    row(`passes over the list for notices ${what}`, passes, 1)
    // A low number of passes means little if rows were lost on the way, so the new versions are
    // counted as well.
    row(
      '  rows that are up to date',
      list.data()?.pages[0]?.rows.filter(({ version }) => version === 2).length ?? 0,
      1000,
    )
    row('  lists read again', asked.filter((read) => read.startsWith('list')).length, 0)
  }
})

benchmark('News: what is loaded', async (row) => {
  const countIn = async (source: string, heavy: RegExp) =>
    (await bundleOf(source)).modules.filter((path) => heavy.test(path)).length
  row(
    'modules of listener, change effect or realtime client in a connected page that only calls',
    await countIn("export { call, connectPage } from '@quendal/data'", /changes\/listener|change-effect|realtime-js/),
    0,
  )
  row(
    'modules of the change effect that the listener loads at once',
    await countIn("export * from '@quendal/data/changes/listener'", /change-effect/),
    0,
  )
  row(
    'modules of listener, realtime client or held-row fill that a live list loads at once',
    await countIn(
      "export * from '@quendal/data/entity'; export * from '@quendal/data/query'",
      /changes\/listener|realtime-js|held-row-fill/,
    ),
    0,
  )
})
