/*
 * Draws a yes-or-no control that also has other ways to answer, in two sizes and several starting
 * states. Each example keeps its own answer, way out, kind of yes and skipped mark, and hands them
 * to the control together with the handlers that change them. Choosing a way out and skipping take
 * the same path, told apart by null.
 */
import {
  type DecisionAnswer,
  DecisionControl,
  type DecisionControlProps,
} from '@quendal/design-system/decision-control'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Yes, no, or something else'

/**
 * Mixes plain, grouped and annotated entries. "Not at this time" holds a nested list in which each
 * label is its own value, so those labels must differ. The last label is cut to 80 characters.
 */
const WAYS = [
  { value: 'unsure', label: 'I am not sure' },
  { value: 'duplicate', label: 'A duplicate', group: 'The record' },
  { value: 'moved', label: 'Moved away', meta: '2 of them' },
  {
    value: 'time',
    label: 'Not at this time',
    items: ['On leave', 'Ill', 'On parental leave', 'Retired', 'Left the company'].map((label) => ({
      value: label,
      label,
    })),
  },
  { value: 'long', label: LONG_NAME.slice(0, 80), group: 'Other' },
]
const KINDS = [
  { value: 'same', label: 'The same person' },
  { value: 'family', label: 'The same family' },
]

/**
 * The props give the starting values only: the state is spread over them afterwards. `wayOut` and
 * `clearable` stand before the spread, so an example could replace those two.
 */
function Question(props: Partial<DecisionControlProps>) {
  const [value, setValue] = useState<DecisionAnswer>(props.value ?? null)
  const [way, setWay] = useState<string | null>(props.wayOutValue ?? null)
  const [kind, setKind] = useState(props.yesKind)
  const [skipped, setSkipped] = useState(false)
  // Serves both a chosen way and a skip. 'moved' gives the answer 'other' with that way and
  // skipped false; null gives 'other' with no way and skipped true.
  function otherwise(next: string | null) {
    setValue('other')
    setWay(next)
    setSkipped(next === null)
  }
  return (
    <DecisionControl
      wayOut={WAYS}
      clearable
      {...props}
      value={value}
      wayOutValue={way}
      yesKind={kind}
      skipped={skipped}
      onChange={setValue}
      onYesKind={setKind}
      onWayOut={otherwise}
      onSkip={() => otherwise(null)}
      onClear={() => setValue(null)}
    />
  )
}

export default function Decisions() {
  return (
    <>
      <Example title="In a row" note="Eight ways out can be searched." className="grid justify-items-start gap-3">
        <Question aria-label="Open" suggested="yes" shortcuts={{ yes: 'Y', no: 'N' }} />
        <Question aria-label="With kinds" value="yes" yesKinds={KINDS} yesKind="same" suggestedKind="family" />
        <Question aria-label="Answered otherwise" value="other" wayOutValue="long" />
        <Question aria-label="No" value="no" />
        <Question aria-label="Off" value="yes" disabled />
      </Example>
      <Example title="On a stage">
        <Question aria-label="Large" size="stage" suggested="no" />
      </Example>
    </>
  )
}
