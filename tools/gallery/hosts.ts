// Rich content takes from the page around it what only that page can give. The switch "Host" plays such pages.
import { ComponentResolver } from '@quendal/content-ir/components'
import { createBatchedReader, readKindComponents } from '@quendal/content-ir/reads'
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { nap } from '@quendal/kit/nap'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { announceHostLoader, registerKindHost } from '@quendal/rich-content/host'
import { adasClient } from './demo-client'
import { RecipeView } from './samples/recipe-view'

const LATE_MS = 3000
/** The first page to ask starts the database. */
const DATABASE_START_MS = 60_000

/** The kinds of the demonstration, as Ada sees them, and a view for one of them. */
async function registerDemoKinds(): Promise<void> {
  const client = await adasClient('/database')
  const readComponents = createBatchedReader((kinds) => readKindComponents(kinds, 'web'), [])
  const components = new ComponentResolver({ loadForKind: readComponents, reportError: captureRichContentError })
  const kinds = getPackageKindRegistry()
  kinds.registerViews({ cooking_recipe: RecipeView })
  registerKindHost({
    appName: 'the gallery',
    unifiedBlocks: true,
    kindDataClient: () => client,
    kindViewer: { actorId: () => DEMO_PEOPLE.ada.id },
    sessionReady: {
      hasSession: () => true,
      whenSessionReady(callback) {
        callback()
        return () => {}
      },
    },
    kindRegistry: kinds,
    componentRegistry: Object.assign(components, {
      wasRefused: () => false,
      debugSnapshot: () => ({ host: 'gallery' }),
    }),
  })
}

const HOSTS: Readonly<Record<string, () => void>> = {
  late: () =>
    announceHostLoader({
      async load() {
        await nap(LATE_MS)
        await registerDemoKinds()
      },
      timeoutMs: DATABASE_START_MS,
    }),
  failing: () =>
    announceHostLoader({
      async load() {
        await nap(LATE_MS)
        throw new Error('This host fails on purpose.')
      },
    }),
  kinds: () => announceHostLoader({ load: registerDemoKinds, timeoutMs: DATABASE_START_MS }),
}

export const playHost = (host: string): void => HOSTS[host]?.()
