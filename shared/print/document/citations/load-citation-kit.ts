import { loadPart } from '../load-part'
import type { CitationKit } from './citation-kit'

/** One load for all who ask. After a failure the next call loads again. */
export const loadCitationKit = async (): Promise<CitationKit> => (await loadPart(() => import('./engine'))).citationKit
