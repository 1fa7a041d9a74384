/*
 * Shows the textareas of two families, and a floating label over one of them. Both families export
 * the name `Textarea`, so one is renamed on import to let them stand side by side. Nothing is held
 * in state here: texts start from `defaultValue`, and the looks of the label are set by props.
 */
import { Textarea as ControlTextarea } from '@quendal/design-system/control-textarea'
import { FloatingLabel } from '@quendal/design-system/floating-label'
import { BasicTextarea, Textarea, TextareaWithPrefix } from '@quendal/design-system/textarea'
import { EnvelopeClosedIcon15 } from '@quendal/icons/icons-15'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Textareas'

/**
 * `items-start` keeps each cell at its own height. Without it, a textarea that grows would stretch
 * the cells beside it in the same row.
 */
const GRID = 'grid grid-cols-[repeat(auto-fill,minmax(min(15rem,100%),1fr))] items-start gap-4'

const named = (name: string) => ({ placeholder: name, 'aria-label': name })

/**
 * In the overlay example the same words lie in a layer beneath the textarea. That layer ignores
 * the pointer and is hidden from assistive technology, so the text is neither clicked nor read
 * twice. In the floating labels, `name` is the id that ties label to textarea and must be unique
 * on the page. "Resting" has no `floated`, so it falls back to false and the textarea starts
 * empty; the others start with a text.
 */
export default function Textareas() {
  return (
    <>
      <Example title="Of the control family" className={GRID}>
        <ControlTextarea {...named('Grows with its text')} autoGrow rows={2} maxHeight={160} />
        <ControlTextarea {...named('Hero')} hero="chat" autoGrow />
        <ControlTextarea {...named('Code')} mono defaultValue={LONG_NAME} />
        <ControlTextarea {...named('Invalid')} invalid />
        <ControlTextarea {...named('Bare')} variant="bare" />
        <ControlTextarea {...named('Switched off')} disabled />
        <div className="relative">
          <div aria-hidden className="pointer-events-none absolute px-[11px] py-[7px] text-success-ink text-sm">
            Ink from below
          </div>
          <ControlTextarea aria-label="Overlay" variant="overlay" defaultValue="Ink from below" />
        </div>
      </Example>
      <Example title="Of pages" className={GRID}>
        <Textarea {...named('Grows with its text')} autoGrow minHeight={56} />
        <Textarea {...named('Invalid')} invalid />
        <BasicTextarea {...named('Basic')} />
        <TextareaWithPrefix {...named('With a prefix')} prefix={<EnvelopeClosedIcon15 />} />
      </Example>
      <Example title="Floating label" className={GRID}>
        {[
          { name: 'Resting' },
          { name: 'Floated', floated: true },
          { name: 'Has the keyboard', floated: true, focused: true },
          { name: 'Refused', floated: true, invalid: true, focused: true },
          { name: 'Switched off', floated: true, disabled: true },
        ].map(({ name, floated = false, ...states }) => (
          <div key={name} className="relative mt-2">
            <Textarea id={name} rows={2} disabled={states.disabled} defaultValue={floated ? 'A text' : ''} />
            <FloatingLabel htmlFor={name} rest="text" floated={floated} {...states}>
              {name}
            </FloatingLabel>
          </div>
        ))}
      </Example>
    </>
  )
}
