import { registerKindHost } from '@quendal/rich-content/host'
import { loadBlockRendererPart, loadChatMarkdown } from '@quendal/rich-content/late-parts'
import { checkSections } from '../../testing/check-sections'

// What isn't drawn yet has no problems to find.
await Promise.all([loadBlockRendererPart(), loadChatMarkdown(), import('@quendal/rich-content/code/code-block')])
registerKindHost({ unifiedBlocks: true })
await checkSections(({ id }) => id === 'blocks')
