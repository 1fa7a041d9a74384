/*
 * Shows an answer deck in a chosen look and place, against a pretended host whose behaviour can be
 * chosen too. The three rows of buttons set the state, and look and host name go into
 * usePretendHost, which builds a host from the sample of that look. The deck answers through the
 * host's source. Each change at the host brings a new source and a new render, so the list at the
 * bottom follows what the host holds.
 */
import { AnswerDeck, type ProposalSource } from '@quendal/design-system/answer-deck'
import { Button } from '@quendal/design-system/control-button'
import { type Fate, PretendHost } from '@quendal/design-system/deck-answers/testing/pretend-host'
import { DECK_LOOKS } from '@quendal/design-system/deck-rules'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import { DECK_SAMPLES } from '../../samples/deck-cards'

export const title = 'Answer decks'

/**
 * Object.keys is typed as plain strings, so the cast brings the names back. A look added to
 * DECK_LOOKS gets its button without a change here.
 */
const LOOKS = Object.keys(DECK_LOOKS) as (keyof typeof DECK_LOOKS)[]
const PLACES = ['inline', 'box', 'page', 'screen'] as const

/** What becomes of the host's calls, one after the other. */
const HOSTS: Readonly<Record<string, readonly Fate[]>> = {
  Prompt: ['taken'],
  Slow: ['slow'],
  'Every third response lost': ['taken', 'taken', 'lost'],
  Silent: ['silent'],
  Forgetful: ['forgotten'],
  Refusing: ['refused'],
}

interface ChoiceRowProps<Value extends string> {
  label: string
  values: readonly Value[]
  value: Value
  onChange: (value: Value) => void
}

/**
 * The type parameter ties the values to the setter, so the row for looks can pass on nothing but a
 * look. The row keeps no state: the pressed button is the one that equals value.
 */
function ChoiceRow<Value extends string>({ label, values, value, onChange }: ChoiceRowProps<Value>) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <div role="group" aria-label={label} className="flex flex-wrap gap-1">
      {values.map((each) => (
        <Button key={each} size="sm" pressed={each === value} onClick={() => onChange(each)}>
          {each}
        </Button>
      ))}
    </div>
  )
}

/** A host with its own answers, as a page that reads them again after each change. */
function usePretendHost(look: string, hostName: string) {
  const [, setReads] = useState(0)
  // Stays undefined during the first render, because the host is made in an effect. Callers have
  // to cope with that.
  const [host, setHost] = useState<{ host: PretendHost; source: ProposalSource }>()
  useEffect(() => {
    const sample = DECK_SAMPLES[look]
    const fates = HOSTS[hostName] ?? ['taken']
    // Lives in this run of the effect, so a new look or host name starts again at the first fate.
    let calls = 0
    const marked = look === 'tag'
    const host: PretendHost = new PretendHost({
      proposals: sample?.proposals ?? [],
      answers: sample?.answers ?? [],
      // The remainder walks round the list: with taken, taken, lost, calls 0 and 1 are taken, call
      // 2 is lost and call 3 is taken again. An empty list would give no entry, and the fallback
      // then answers 'taken'.
      fate: () => fates[calls++ % fates.length] ?? 'taken',
      onChange: () => {
        // Asks for a fresh source and wraps it in a new object, so React sees a change although
        // the host is the same. It reads host and extras, which are constants still being set up
        // at this point, so it may run only after both have their values.
        setHost({ host, source: host.source(extras) })
        setReads((count) => count + 1)
      },
    })
    // Only the look 'tag' gets marks and categories; the other looks get no extra members at all.
    const extras: Partial<ProposalSource> = marked
      ? { mark: () => undefined, category: () => undefined, categories: { Food: { name: 'Food', answer: null } } }
      : {}
    setHost({ host, source: host.source(extras) })
  }, [look, hostName])
  return host
}

export default function AnswerDecks() {
  const [look, setLook] = useState<keyof typeof DECK_LOOKS>('confirm')
  const [place, setPlace] = useState<(typeof PLACES)[number]>('inline')
  const [hostName, setHostName] = useState('Prompt')
  const [isOpen, setOpen] = useState(false)
  const pretend = usePretendHost(look, hostName)
  // In the place 'screen' the deck also needs isOpen, which the button sets and onClose clears. In
  // the other places it is drawn as soon as there is a host.
  const isDrawn = pretend && (place !== 'screen' || isOpen)
  const sample = DECK_SAMPLES[look]
  // The key joins look and host name, so a change of either mounts a new deck instead of carrying
  // its state over to other proposals. The sample's own props come last and win over those above
  // them.
  const deck = isDrawn && (
    <AnswerDeck
      key={`${look} ${hostName}`}
      look={look}
      place={place}
      source={pretend.source}
      title={`Deck: ${look}`}
      onClose={place === 'screen' ? () => setOpen(false) : undefined}
      cards
      {...sample?.props}
    />
  )
  // Spread into an array because both a length and map are needed; it is empty until the host
  // exists.
  const held = [...(pretend?.host.held ?? [])]
  return (
    <Example title="Ten looks in four places" note={DECK_LOOKS[look].does} className="flex-col items-stretch gap-3">
      <ChoiceRow label="Look" values={LOOKS} value={look} onChange={setLook} />
      <ChoiceRow label="Place" values={PLACES} value={place} onChange={setPlace} />
      <ChoiceRow label="Host" values={Object.keys(HOSTS)} value={hostName} onChange={setHostName} />
      {place === 'screen' && (
        <div>
          <Button variant="primary" onClick={() => setOpen(true)}>
            Open the deck
          </Button>
        </div>
      )}
      {place === 'screen' || place === 'inline' ? deck : <div className="h-[36rem]">{deck}</div>}
      <div>
        <h4 className="text-callout text-label-secondary">The host holds {held.length}</h4>
        <ul aria-label="Held answers" className="text-callout">
          {held.map(([id, { answer, detail }]) => (
            <li key={id} className="break-words">
              {id}: {answer} {detail && JSON.stringify(detail)}
            </li>
          ))}
        </ul>
      </div>
    </Example>
  )
}
