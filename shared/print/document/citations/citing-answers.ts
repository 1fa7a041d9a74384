import { messageOf } from '@quendal/kit/message-of'
import type { CitingAnswer, CitingRequest } from './cite-in-worker'
import { citationKit } from './engine'

export function answer({ engine: given, citations }: CitingRequest, tell: (answer: CitingAnswer) => void): void {
  tell({ at: 'begun' })
  try {
    const engine = new citationKit.CitationEngine(...given)
    const labels: string[] = []
    for (const [place, cited] of citations.entries()) {
      const { label, onUpdate } = engine.cite(...cited)
      labels[place] = label
      onUpdate((revised) => {
        labels[place] = revised
      })
    }
    // It may revise labels too.
    const bibliography = engine.bibliography()
    tell({ at: 'cited', labels, bibliography })
  } catch (failure) {
    tell({ at: 'failed', message: messageOf(failure) })
  }
}
