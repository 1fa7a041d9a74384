import { loadChunk } from '@quendal/kit/chunk-loading'
import type { CitationKit } from './citation-kit'

/** One load for all who ask. After a failure the next call loads again. */
export const loadCitationKit = async (): Promise<CitationKit> => (await loadChunk(() => import('./engine'))).citationKit
