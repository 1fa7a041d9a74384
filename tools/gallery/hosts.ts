// Rich content takes from the page around it what only that page can give. The switch "Host" plays such pages.
import { getPackageKindRegistry } from '@quendal/content-ir/registry'
import { nap } from '@quendal/kit/nap'
import { announceHostLoader } from '@quendal/rich-content/host'
import { registerContentHost } from '../../renderer/built/content-host/register'
import { RecipeView } from './samples/recipe-view'
import { adasPage } from './sections/artifacts/imports-host'

const LATE_MS = 3000
/** The first page to ask starts the database. */
const DATABASE_START_MS = 60_000

/** All that the application gives to its answers, with the demonstration's kinds as Ada sees them. */
async function registerDemoHost(): Promise<void> {
  registerContentHost({ appName: 'the gallery', ...(await adasPage()) })
  getPackageKindRegistry().registerViews({ cooking_recipe: RecipeView })
}

const HOSTS: Readonly<Record<string, () => void>> = {
  late: () =>
    announceHostLoader({
      async load() {
        await nap(LATE_MS)
        await registerDemoHost()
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
  application: () => announceHostLoader({ load: registerDemoHost, timeoutMs: DATABASE_START_MS }),
}

export const playHost = (host: string): void => HOSTS[host]?.()
