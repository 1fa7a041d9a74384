import { announceHostLoader } from '@quendal/rich-content/loader'
import type { ContentPage } from './page'

/**
 * Gives rich content all that this application has for it: artifacts, diagrams, kinds, copy menus. It loads with the first
 * content that is drawn, so call this before.
 */
export function announceContentHost(page: ContentPage): void {
  announceHostLoader({
    async load() {
      const { registerContentHost } = await import('./register')
      registerContentHost(page)
    },
  })
}
