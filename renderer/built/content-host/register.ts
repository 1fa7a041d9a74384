import { importDoors } from '@quendal/artifacts/imports/import-doors'
import { loadChunk } from '@quendal/kit/chunk-loading'
import { blockFamilyRegistry } from '@quendal/rich-content/blocks/families'
import { declineCapabilities, registerKindHost } from '@quendal/rich-content/host'
import { registerPlainBlockViews } from '@quendal/rich-content/renderer/views/plain'
import { APP, CAPABILITIES, FAMILIES } from './capabilities'
import { DECLINED_NAMES } from './declined'
import { holeRenderers } from './hole-renderers'
import { incidentsOf } from './incidents'
import { kindsOf } from './kinds'
import type { ContentPage } from './page'
import { offerRecordLinks } from './record-links'
import { collectSubmittedAnswers } from './submitted-answers'

type Views = Readonly<Record<string, unknown>>

function registerFamilies(): void {
  const families = blockFamilyRegistry()
  for (const [name, { minHeight, load }] of Object.entries(FAMILIES)) {
    families[name] = { minHeight, load: () => loadChunk<Views>(load) }
  }
  registerPlainBlockViews()
}

/** Returns the function that takes all of it back, except the views of blocks. */
export function registerContentHost(page: ContentPage): () => void {
  registerFamilies()
  declineCapabilities(DECLINED_NAMES)
  const stopCollecting = collectSubmittedAnswers()
  const stopLinks = offerRecordLinks()
  const takeBack = registerKindHost({
    ...CAPABILITIES,
    ...kindsOf(page),
    ...incidentsOf(page),
    loadTableKindSource: async () => (await import('./table-kinds')).tableKindSource(page),
    appName: page.appName,
    renderBlockRenderers: holeRenderers(page),
    app: { ...APP, ...importDoors(() => page), useAppNavigate: () => page.navigate },
  })
  return () => {
    stopCollecting()
    stopLinks()
    takeBack()
  }
}
