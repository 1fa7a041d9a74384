import { onPersonChange } from '@quendal/auth/custody/person-change'
import { ComponentResolver } from '@quendal/content-ir/components'
import { createBatchedReader, readKindComponents } from '@quendal/content-ir/reads'
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { getOrMake } from '@quendal/data/remember'
import type { BackendClient } from '@quendal/data/rest/client'
import { createListeners } from '@quendal/kit/listeners'
import { artifactKinds } from '@quendal/rich-content/artifacts/types'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import type { HostCapabilities } from '@quendal/rich-content/host'
import { withChangedMembers } from '../with-changed-members'
import type { ContentHome, ContentPage } from './page'

type KindCapabilities = Pick<
  HostCapabilities,
  'kindDataClient' | 'kindViewer' | 'sessionReady' | 'kindRegistry' | 'componentRegistry'
>

let person: string | null = null
const watchers = createListeners<[]>('[applets] a reader of the page’s person threw')
onPersonChange((next) => {
  person = next
  watchers.tell()
})

/** What is read along with a kind. Other organizations than the kind's own can add to it. */
const READ_ALONG = ['edges', 'components']

/** Reads no rows of these organizations. */
const clientWithout = (client: BackendClient, organizationIds: readonly string[]): BackendClient =>
  withChangedMembers(client, {
    schema(name) {
      const schema = client.schema(name)
      return withChangedMembers(schema, {
        from(table) {
          const rows = schema.from(table)
          return withChangedMembers(rows, {
            select(columns, ...more) {
              const along = READ_ALONG.filter((embed) => columns.includes(`${embed}:`))
              const owners = ['organization_id', ...along.map((embed) => `${embed}.organization_id`)]
              let request = rows.select(columns, ...more)
              for (const id of organizationIds) for (const owner of owners) request = request.neq(owner, id)
              return request
            },
          })
        },
      })
    },
  })

/** The kinds as the page's person sees them, with the components that draw them. */
export function kindsOf({ client, userId, home }: Pick<ContentPage, 'client' | 'userId' | 'home'>): KindCapabilities {
  person = userId
  // Whoever reads kinds remembers a connection by its client.
  const clients = new Map<string, BackendClient>()
  const clientFor = ({ elsewhere = [] }: Partial<ContentHome> = {}) =>
    elsewhere.length === 0 ? client : getOrMake(clients, elsewhere.join(), () => clientWithout(client, elsewhere))
  const kindRegistry = getPackageKindRegistry()
  kindRegistry.registerDefinitions(artifactKinds)
  const loadForKind = createBatchedReader((kinds) => readKindComponents(kinds, 'web'), [])
  const components = new ComponentResolver({ loadForKind, reportError: captureRichContentError })
  return {
    kindDataClient: () => (home ? home().then(clientFor) : client),
    kindViewer: { actorId: () => person, subscribe: watchers.subscribe },
    sessionReady: {
      hasSession: () => person !== null,
      whenSessionReady(callback) {
        if (person !== null) {
          callback()
          return () => {}
        }
        const stop = watchers.subscribe(() => {
          if (person === null) return
          stop()
          callback()
        })
        return stop
      },
    },
    kindRegistry,
    componentRegistry: Object.assign(components, {
      wasRefused: () => false,
      debugSnapshot: () => ({ host: 'applets' }),
    }),
  }
}
