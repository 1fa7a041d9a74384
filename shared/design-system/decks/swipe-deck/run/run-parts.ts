// What a run holds outside of what React draws: its elements, what is in flight, and when things were first seen.
import type { WashHandle } from '@quendal/design-system/deck-card/wash'
import type { EdgeButtons } from '@quendal/design-system/deck-hand'

export const createRunParts = () => ({
  layer: { current: null as HTMLDivElement | null },
  root: { current: null as HTMLDivElement | null },
  wash: { current: null as WashHandle | null },
  live: { current: null as HTMLDivElement | null },
  edges: {} as EdgeButtons,
  seenBacks: new Set<string>(),
  attempts: new Map<string, string>(),
  /** Refused cards that wait until the one in hand is answered or left. */
  comeNext: [] as string[],
  seenRefusals: new WeakSet<object>(),
  busy: false,
  /** The element of the card that came last. */
  cameAs: null as HTMLDivElement | null,
  /** The next card to show was not called by the person. */
  comesUnasked: false,
  /** Until then nobody can have seen the card that came unasked. */
  unseenUntil: 0,
  firstShownAt: new Map<string, number>(),
  hadKeyboard: false,
  finishFlight: undefined as (() => void) | undefined,
  pressHint: undefined as ReturnType<typeof setTimeout> | undefined,
  /** A click on a word, which may become a double click. */
  wordTap: undefined as ReturnType<typeof setTimeout> | undefined,
  stopDemo: undefined as (() => void) | undefined,
})

export type RunParts = ReturnType<typeof createRunParts>
