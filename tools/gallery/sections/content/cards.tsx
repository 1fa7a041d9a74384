/*
 * Draws cards that put a question about a person, options with media, and notices at four levels.
 * The question cards share one sample person but each holds its own answer, so answering one
 * leaves the others as they were. The options and notices keep no state here, and their handlers
 * go to a shared sample function.
 */
import { AddTile } from '@quendal/design-system/add-tile'
import { CandidateCard } from '@quendal/design-system/candidate-card'
import type { DecisionAnswer } from '@quendal/design-system/decision-control'
import { MediaOption } from '@quendal/design-system/media-option'
import { PeekNotice } from '@quendal/design-system/peek-notice'
import { BoxesGlyph, MailGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Cards that ask and tell'

const ADA = { id: 'ada', name: 'Ada Byron', handle: '@ada', followers: 12_345, verified: true, href: 'ada.example' }

/**
 * The default of null applies when answer is left out, so a card without the prop starts
 * unanswered.
 */
function Asked({ answer = null, skipped }: { answer?: DecisionAnswer; skipped?: boolean }) {
  // Reads answer on the first render only. Later answers come from the card's handlers, and a
  // changed prop would not reset a mounted card.
  const [value, setValue] = useState(answer)
  // Whichever way out is picked, the stored value becomes 'other'; the picked entry, such as
  // 'sister', is not kept. Clearing goes back to null, the same state as never answered.
  return (
    <CandidateCard
      className="w-80 max-w-full"
      candidate={ADA}
      value={value}
      skipped={skipped}
      onChange={setValue}
      onClear={() => setValue(null)}
      wayOut={[{ value: 'sister', label: 'Her sister' }]}
      onWayOut={() => setValue('other')}
    />
  )
}

export default function Cards() {
  // The notice title says 7 in fixed text, so the array length has to stay 7 to agree with it; the
  // items run from Order 4711 to Order 4717. The info notice gets a limit of 0 and the other three
  // a limit of 2, which puts the zero case beside the ordinary one.
  return (
    <>
      <Example title="Is this the one?" className="items-start gap-4">
        <Asked />
        <Asked answer="yes" />
        <Asked answer="no" />
        <Asked answer="other" skipped />
      </Example>
      <Example
        title="Options with media"
        className="grid max-w-2xl grid-cols-[repeat(auto-fit,minmax(min(14rem,100%),1fr))]"
      >
        <MediaOption media={<BoxesGlyph />} title="Orders" lines={['A list with a form']} facts="12 fields" selected />
        <MediaOption media={<MailGlyph />} title={LONG_NAME} lines={[LONG_NAME]} size={64} />
        <AddTile onClick={work}>Add a template</AddTile>
      </Example>
      <Example title="Notices" className="items-start gap-4">
        {['success', 'info', 'warning', 'error'].map((level) => (
          <PeekNotice
            key={level}
            level={level}
            title="7 orders were sent"
            items={Array.from({ length: 7 }, (_, index) => ({ text: `Order ${4711 + index}`, detail: 'Northwind' }))}
            limit={level === 'info' ? 0 : 2}
            onDismiss={work}
          />
        ))}
      </Example>
    </>
  )
}
