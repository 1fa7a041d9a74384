/*
 * Measures what the doors cost: how many requests reach the platform for typical reads, and which
 * modules and how many bytes a page has to load. The first benchmark uses one running platform
 * throughout, and the ids found by its first read feed the later ones, so that read has to come
 * first. The second one only bundles small entry texts and searches the module paths.
 */
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { type Platform, startPlatform } from '@quendal/local-platform/start'
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { projects } from '../tables/projects.generated'
import { consoleLines } from '../testing/console'
import { expiredDb, personDb, restRequests } from '../testing/on-platform'
import { listAll, read } from './facade'

/**
 * The log is cleared first, so the number covers this work alone. Measurements must follow one
 * another, as they share the platform's log.
 */
async function requestsOf(platform: Platform, work: () => Promise<unknown>): Promise<number> {
  await platform.control.clearRequests()
  await work()
  return (await restRequests(platform)).length
}

benchmark('Doors: requests', async (row) => {
  consoleLines('warn')
  const platform = await startPlatform()
  try {
    let out = 0
    let mostOut = 0
    // Goes up before a request leaves and down once it settles, failed or not. `mostOut` so keeps
    // the highest number in flight over all the work done through `db`.
    const counting: typeof fetch = (input, init) => {
      mostOut = Math.max(mostOut, ++out)
      return platform.fetch(input, init).finally(() => out--)
    }
    const db = await personDb({ ...platform, fetch: counting }, DEMO_PEOPLE.ada)
    let ids: string[] = []
    const whole = await requestsOf(platform, async () => {
      const rows = await listAll(db, projects, (rows) => rows.eq('organization_id', DEMO_ORGANIZATIONS.northwind.id))
      ids = rows.map(({ id }) => id)
    })
    row(`requests for ${ids.length} rows`, whole, 3)

    const hundred = ids.slice(0, 100)
    const equalReads = () => Promise.all(hundred.map(() => read(db, projects, ids[0] ?? '')))
    row('requests for 100 equal reads at once', await requestsOf(platform, equalReads), 1)

    // With 1,000 different ids, pieces of 100 make 10 requests.
    const byIds = () => listAll(db, projects, (rows) => rows.in('id', ids.slice(0, 1000)))
    row('requests for 1,000 ids', await requestsOf(platform, byIds), 10)
    row('the most requests out at once', mostOut, 4)

    const expired = await expiredDb(platform, DEMO_PEOPLE.ada)
    await Promise.all(hundred.map((id) => read(expired.db, projects, id)))
    row('renewals for 100 reads refused as expired', expired.renewals, 1)
  } finally {
    await platform.stop()
  }
})

benchmark('Doors: what is loaded', async (row) => {
  const isHeavy = (path: string) => /doors\/(table|rules)\/|embed-maps|change-effect/.test(path)
  const page = await bundleOf("export { call, createDb, createPageTokenClient } from '@quendal/data'")
  // A page that calls also needs the lazy chunk holding `call`, so its modules count too.
  const withCall = page.lazyChunks.find((files) => files.some((path) => path.endsWith('functions/call.ts'))) ?? []
  const loaded = [...page.modules, ...withCall]
  row('modules of table doors, embed maps or change effect in a page that only calls', loaded.filter(isHeavy).length, 0)
  row('kB that such a page loads at once', Math.round(page.bytes / 1000))

  const desktop = await bundleOf("export * from '@quendal/data/calls'")
  // Lazy chunks are included, so a heavy module is found even where it would load later.
  const bundled = [desktop.modules, ...desktop.lazyChunks].flat()
  row("such modules in the desktop's error delivery", bundled.filter(isHeavy).length, 0)
})
