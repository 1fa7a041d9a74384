import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { componentRegistry, kindRegistry } from '@quendal/rich-content/kinds/registries'
import { createIrRouteBinding } from './binding'
import type { IrRouteEnv } from './environment'

/** Artifacts and the platform's own blocks have views that no kind replaces. */
export const PAGE_OWNED_BLOCK_TYPES = ['artifact', 'orvek']

/** Routing with whatever registries the page's host has offered by then. */
const pageRouteEnv: IrRouteEnv = {
  kinds: kindRegistry,
  components: componentRegistry,
  reportError: captureRichContentError,
  platform: 'web',
}

export const { applyIrKindRoute, kindServerDataFromStoredValue, resolveProvisionalKindRender } = createIrRouteBinding(
  pageRouteEnv,
  {
    ownedTypes: PAGE_OWNED_BLOCK_TYPES,
  },
)
