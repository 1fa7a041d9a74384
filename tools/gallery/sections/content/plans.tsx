/*
 * Draws a plan of steps in normal, compact and unpressable form, all from one list. The wrapper
 * remembers which step was pressed and hands its key back as the selection, separately for each
 * plan. Content at the end of a step comes from a render function that picks its step by key or by
 * state.
 */
import { Button } from '@quendal/design-system/control-button'
import { NestedStepList, type Step, StepPlan } from '@quendal/design-system/step-plan'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Plans'

/**
 * Covers done, running, failed and skipped, and one step with no state at all. Keys must be
 * unique, as the selection is stored by key.
 */
const STEPS: readonly Step[] = [
  {
    key: 'read',
    title: 'Read the orders',
    detail: '12 s',
    state: 'done',
    body: '214 orders of the north, from the last three months.',
    pills: [{ label: 'Orders' }, { label: 'Read only', tone: 'success' }],
  },
  { key: 'match', title: 'Match them with the invoices', detail: 'now', state: 'running', body: '96 of 214' },
  { key: 'mail', title: 'Write to the customers', state: 'failed', footnote: 'The mail server did not answer.' },
  { key: 'report', title: 'Write the report', pills: [{ label: 'Costs credits', tone: 'warning' }] },
  { key: 'archive', title: LONG_NAME, state: 'skipped', body: LONG_NAME },
]

/**
 * Depth cycles through 0, 1 and 2. The ninth row, index 8, has depth 2 and is the one with the
 * info tone.
 */
const ROWS = Array.from({ length: 9 }, (_, index) => ({
  key: String(index),
  label: `Read page ${index + 1}`,
  tone: index === 8 ? 'info' : 'success',
  detail: `${index + 1} s`,
  depth: index % 3,
}))

function Plan({ compact }: { compact?: boolean }) {
  // The key 'match' is both the first selection and the step that gets the nested list, so
  // renaming it in STEPS means renaming it here twice.
  const [selected, setSelected] = useState('match')
  return (
    <StepPlan
      className="w-full max-w-md"
      steps={STEPS}
      compact={compact}
      selectedKey={selected}
      onStepPress={({ key }) => setSelected(key)}
      renderStepEnd={({ key }) => key === 'match' && <NestedStepList rows={ROWS} />}
    />
  )
}

export default function Plans() {
  // The slice keeps the first two steps, and the second is the running one, so the Stop button
  // appears once. For the other step the function returns false, which React draws as nothing.
  return (
    <>
      <Example title="A plan" note="Press a step to choose it.">
        <Plan />
      </Example>
      <Example title="A compact plan">
        <Plan compact />
      </Example>
      <Example title="Without presses">
        <StepPlan
          className="w-full max-w-md"
          steps={STEPS.slice(0, 2)}
          renderStepEnd={({ state }) => state === 'running' && <Button onClick={work}>Stop</Button>}
        />
      </Example>
    </>
  )
}
