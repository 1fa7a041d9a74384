/*
 * Measures what a page's start costs in organization reads and how much code reading credentials
 * brings into a bundle, setting each result beside its aim. Every case gets its own database, so
 * the counts do not mix.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'
import { pageOrganizationContext } from './organization'
import { ACME, fakeOrganizationDatabase } from './organization/testing/database'
import { tokenClient } from './testing/clients'
import { tokenFor } from './testing/tokens'

benchmark('Sign-in: a page’s start', async (row) => {
  // A known choice needs the memberships and the organizations, two reads; without one, the
  // account's choices are a third.
  for (const [when, org, aim] of [
    ['a choice is known', ACME, 2],
    ['none is', null, 3],
  ] as const) {
    const { database, reads } = fakeOrganizationDatabase()
    const context = await pageOrganizationContext({
      bridge: {},
      client: tokenClient(tokenFor('ada')).client,
      database,
      org,
    })
    await context.load()
    await context.settled()
    const counts = Object.values(reads())
    row(
      `organization reads when ${when}`,
      counts.reduce((sum, count) => sum + count),
      aim,
    )
    // Counts kinds of read and not calls: 2, 1 and 0 give 1.
    row('… of which made twice', counts.filter((count) => count > 1).length, 0)
  }
})

benchmark('Sign-in: what reading credentials loads', async (row) => {
  const credentials = await bundleOf("export { sessionCredentials } from '@quendal/auth/custody'")
  const entries = ['custody', 'session', 'jwt', 'organization']
  // Each entry gets a namespace of its own, so equal export names cannot clash.
  const whole = await bundleOf(entries.map((entry) => `export * as ${entry} from '@quendal/auth/${entry}'`).join('\n'))
  row(
    'modules of the session API or a store',
    credentials.modules.filter((path) => /session\/|store/.test(path)).length,
    0,
  )
  row('share of the package’s page code', `${Math.round((100 * credentials.bytes) / whole.bytes)}%`, '< 25%')
})
