/*
 * Ties the shared deck drag to the marked words: the whole frame listens, but only the phrase
 * moves. A move drags the phrase and shows the answer aimed at; after that, release puts
 * everything back or commit hands the answer on. The listeners stay attached across renders and
 * read the current key map and callbacks through an effect event.
 */
import type { WashHandle } from '@quendal/design-system/deck-card/wash'
import { attachDeckDrag, dragCard, type EdgeButtons, lightEdge, returnCard } from '@quendal/design-system/deck-hand'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { EdgeMap } from '@quendal/design-system/deck-rules/records'
import { type RefObject, useEffect, useEffectEvent } from 'react'

interface PartDrag {
  readonly frame: RefObject<HTMLElement | null>
  readonly phrase: RefObject<HTMLElement | null>
  readonly wash: RefObject<WashHandle | null>
  readonly edges: EdgeButtons
  readonly keyMap: EdgeMap
  isFree(): boolean
  answer(direction: Direction, speed: number): void
}

/** Swipes the marked words to an edge, as a card. */
export function usePartDrag({ frame, phrase, wash, edges, ...now }: PartDrag): void {
  const read = useEffectEvent(() => now)
  useEffect(() => {
    if (!frame.current) return
    return attachDeckDrag(frame.current, {
      enabled: () => read().isFree(),
      directions: () => read().keyMap,
      move(dx, dy, direction, progress) {
        // Towards an edge without an answer the phrase still follows, but no wash shows.
        const aimed = direction && read().keyMap[direction]
        dragCard(phrase.current, dx, dy)
        if (aimed) wash.current?.show(aimed, direction, progress)
        else wash.current?.hide()
        // The edge lights up from a progress of 1 on; at 0.9 it stays dark.
        lightEdge(edges, aimed && progress >= 1 ? direction : null)
      },
      release() {
        returnCard(phrase.current)
        wash.current?.hide()
        lightEdge(edges)
      },
      commit: (direction, speed) => read().answer(direction, speed),
    })
  }, [frame, phrase, wash, edges])
}
