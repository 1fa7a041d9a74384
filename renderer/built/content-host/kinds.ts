import { onPersonChange } from '@quendal/auth/custody/person-change'
import { ComponentResolver } from '@quendal/content-ir/components'
import { createBatchedReader, readKindComponents } from '@quendal/content-ir/reads'
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { createListeners } from '@quendal/kit/listeners'
import { artifactKinds } from '@quendal/rich-content/artifacts/types'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import type { HostCapabilities } from '@quendal/rich-content/host'
import type { ContentPage } from './page'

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

/** The kinds as the page's person sees them, with the components that draw them. */
export function kindsOf({ client, userId }: Pick<ContentPage, 'client' | 'userId'>): KindCapabilities {
  person = userId
  const kindRegistry = getPackageKindRegistry()
  kindRegistry.registerDefinitions(artifactKinds)
  const loadForKind = createBatchedReader((kinds) => readKindComponents(kinds, 'web'), [])
  const components = new ComponentResolver({ loadForKind, reportError: captureRichContentError })
  return {
    kindDataClient: () => client,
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
