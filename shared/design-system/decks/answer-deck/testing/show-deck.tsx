// A deck over a pretend host, as a page would draw it.

import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import {
  type Fate,
  PretendHost,
  type PretendHostOptions,
} from '@quendal/design-system/deck-answers/testing/pretend-host'
import type { Choice, Proposal } from '@quendal/design-system/deck-rules/records'
import { StrictMode, useState } from 'react'
import { render } from 'vitest-browser-react'
import { AnswerDeck, type AnswerDeckProps } from '..'

// The driver takes the window's focus away now and then, in which the time of a card would rest.
document.hasFocus = () => true

export const cards = (count: number, more: Partial<Proposal> = {}): Proposal[] =>
  Array.from({ length: count }, (_, at) => ({ id: `c${at + 1}`, title: 'Card', value: `Question ${at + 1}`, ...more }))

interface ShownDeck extends Partial<Omit<AnswerDeckProps, 'source'>> {
  proposals?: readonly Proposal[]
  answers?: readonly Choice[]
  fate?: PretendHostOptions['fate']
  source?: Partial<ProposalSource>
  /** As pages under development are drawn. */
  strict?: boolean
}

/** By default the confirm look, inline, with a host that takes everything. */
export async function showDeck({ proposals = cards(3), answers = [], fate, source, strict, ...props }: ShownDeck = {}) {
  let reread: () => void = () => undefined
  const host = new PretendHost({ proposals, answers, fate, slowMs: 50, onChange: () => reread() })
  function Page(changed: Partial<AnswerDeckProps>) {
    const [, setReads] = useState(0)
    const [given, setGiven] = useState(() => host.source(source))
    reread = () => {
      setGiven(host.source(source))
      setReads((count) => count + 1)
    }
    return <AnswerDeck look="confirm" place="inline" source={given} {...props} {...changed} />
  }
  const screen = await render(<Page />, strict ? { wrapper: StrictMode } : {})
  return { host, screen, change: (changed: Partial<AnswerDeckProps>) => screen.rerender(<Page {...changed} />) }
}

export type { Fate }
