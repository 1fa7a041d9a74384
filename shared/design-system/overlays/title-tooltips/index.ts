// Styled tips for the page's plain `title` attributes. `TooltipProvider` loads this on demand.
import { TITLE_TOOLTIPS_LAYER_KEY } from '@quendal/design-system/tip-placement'
import { installTitleTooltips } from './listeners'

export const TITLE_TOOLTIPS_REGISTRY_KEY = Symbol.for('@quendal/design-system/title-tooltips')

interface Registry {
  count: number
  uninstall(): void
}

/** The layer is on the document while at least one caller has not called the answered release. */
export function acquireTitleTooltips(page: Document | undefined = globalThis.document): () => void {
  if (!page) return () => {}
  const registry: Registry = Reflect.get(page, TITLE_TOOLTIPS_REGISTRY_KEY) ?? {
    count: 0,
    uninstall: installTitleTooltips(page),
  }
  Reflect.set(page, TITLE_TOOLTIPS_REGISTRY_KEY, registry)
  registry.count += 1

  let held = true
  return () => {
    if (!held) return
    held = false
    registry.count -= 1
    if (registry.count > 0) return
    registry.uninstall()
    Reflect.deleteProperty(page, TITLE_TOOLTIPS_REGISTRY_KEY)
  }
}

Reflect.set(globalThis, TITLE_TOOLTIPS_LAYER_KEY, acquireTitleTooltips)
