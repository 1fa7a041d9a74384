import { registerKindHost } from '@quendal/rich-content/host'
import { loadBlockRendererPart, loadChatMarkdown, loadCodeBlock } from '@quendal/rich-content/late-parts'
import { checkSections } from '../../testing/check-sections'

// What isn't drawn yet has no problems to find.
await Promise.all([loadBlockRendererPart(), loadChatMarkdown(), loadCodeBlock()])
registerKindHost({ unifiedBlocks: true })
await checkSections(({ id }) => id === 'blocks')
