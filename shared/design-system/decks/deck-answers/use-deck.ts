import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { DeckController, type DeckView } from './deck-controller'
import { ProposalBinding } from './proposal-binding'
import type { ProposalSource } from './source'

export interface Deck {
  readonly controller: DeckController
  readonly view: DeckView
}

/** One deck over its host's source, for as long as it is drawn; what is being written then is written to its end. */
export function useDeck(source: ProposalSource): Deck {
  const [{ binding, controller }] = useState(() => {
    const binding = new ProposalBinding(source)
    return { binding, controller: new DeckController(binding) }
  })
  // Before the paint, so that no frame shows the earlier source's cards.
  useLayoutEffect(() => binding.setSource(source), [binding, source])
  useEffect(() => {
    const closes = [binding.open(), controller.open()]
    return () => {
      for (const close of closes) close()
    }
  }, [binding, controller])
  const view = useSyncExternalStore(controller.subscribe, controller.read, controller.read)
  return { controller, view }
}
