/*
 * Draws a note and lets it be written in where it lies. A click, an edit request from the canvas
 * or autoFocus sets one state, which swaps the shown text for a textarea. Each change goes to
 * onChange at once, so ending the writing, by Escape or by a press elsewhere, has nothing left to
 * save. What a reader may do comes from the behaviour, and a note that can't be typed in never
 * shows the field.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ProTextarea } from '@quendal/design-system/writing-field'
import { isImeKey } from '@quendal/kit/keys'
import { NodeResizer } from '@xyflow/react'
import { type ComponentType, type MouseEvent, useRef, useState } from 'react'
import type { NodeFace } from '../edit-marks/with-edit-marks'
import { behaviourIn, type InfoFaceOptions, type InfoFaceProps, textIn } from './face-options'
import { hasCorner, InfoCorner, UnsavedMark } from './info-corner'
import { InfoHandles } from './info-handles'
import { noteTint } from './tints'
import {
  focusAtEnd,
  focusBoxOf,
  useEditRequest,
  useEndOfWriting,
  useFocusWhileWriting,
  useOwnText,
} from './use-writing'

/** A press on these does something else than to begin writing. */
const OWN_PRESSES = 'button, a, input, [role^="menu"], .react-flow__handle, .react-flow__resize-control'

/**
 * Matches min-w-30 and min-h-15 on the face: at Tailwind's default spacing of 4 px these are 30 ×
 * 4 = 120 and 15 × 4 = 60. Change them together.
 */
const LEAST_SIZE = { minWidth: 120, minHeight: 60 }

/** A note that is written in its place. */
export function makeNoteFace(options: InfoFaceOptions = {}): NodeFace {
  // Each call makes a new component, so call this outside of rendering, or notes would be mounted
  // anew. It also fixes useBehaviour for the life of the face, as a hook must not change between
  // renders.
  const { useBehaviour = behaviourIn, Markdown } = options
  return function NoteFace({ id, data, selected }: InfoFaceProps) {
    const behaviour = useBehaviour(id, data)
    const { readOnly, onChange, onResize, onSelect, pending, unsaved, autoFocus = false } = behaviour
    const canType = !readOnly && onChange !== undefined
    // A note without onChange can still be resized if it has onResize or its data says editing.
    // Read-only rules out all three.
    const canResize = !readOnly && (canType || onResize !== undefined || data.editing === true)
    // autoFocus counts only when the note is mounted; a later change of it doesn't open the field.
    const [wantsToWrite, setWriting] = useState(autoFocus)
    // Worked out at each render, so the field closes as soon as typing is no longer allowed. The
    // wish itself stays, and the field comes back if typing is allowed again.
    const isWriting = wantsToWrite && canType
    const root = useRef<HTMLDivElement>(null)
    useEditRequest(root, id, () => canType && setWriting(true))
    useEndOfWriting(root, isWriting, () => setWriting(false))
    useFocusWhileWriting(root, isWriting)

    function press({ target, defaultPrevented }: MouseEvent) {
      // A child that has dealt with the click can keep the note closed by preventing the default.
      if (!canType || defaultPrevented || !(target instanceof Element) || target.closest(OWN_PRESSES)) return
      // While writing, a click on the note's padding takes the keyboard from the textarea, so it
      // is given back with the caret at the end. A click in the textarea is left alone, to keep
      // the caret where it was put.
      const field = root.current?.querySelector('textarea')
      if (!isWriting) setWriting(true)
      else if (field && !field.contains(target)) focusAtEnd(field)
    }
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: The box that it lies in has the keyboard, and its menu says "Edit".
      <div
        ref={root}
        className={cn(
          'group/info relative flex h-full min-h-15 min-w-30 flex-col rounded-md border p-2.5 shadow-md',
          // The text keeps clear of the button that removes it.
          hasCorner(behaviour, options) && 'pr-7',
          canType && !isWriting && 'cursor-text',
          pending && 'border-2 border-dashed',
          selected && 'ring-2 ring-primary',
        )}
        style={noteStyle(data.color, pending)}
        data-info-face="note"
        data-pending={flag(pending)}
        data-editing={flag(isWriting)}
        onPointerDownCapture={() => onSelect?.()}
        onClick={press}
      >
        <NodeResizer
          isVisible={selected && canResize}
          {...LEAST_SIZE}
          onResizeEnd={(_event, size) => onResize?.(size)}
        />
        {isWriting && onChange ? (
          <NoteField
            text={textIn(data.text)}
            onChange={(text) => onChange({ text })}
            onLeave={() => {
              setWriting(false)
              // The state change takes effect after this handler, so the box takes the focus while
              // the textarea is still there.
              focusBoxOf(root.current)
            }}
            voice={options.voice}
            fieldMenu={options.fieldMenu}
          />
        ) : (
          <NoteText text={textIn(data.text)} canType={canType} Markdown={Markdown} />
        )}
        {unsaved && <UnsavedMark />}
        <InfoCorner
          id={id}
          data={data}
          behaviour={behaviour}
          selected={selected}
          label="Remove note"
          options={options}
          className="top-1 right-1"
        />
        <InfoHandles />
      </div>
    )
  }
}

/** The tint lies on the card's colour, and not on what is behind the note. */
function noteStyle(color: unknown, pending: boolean | undefined) {
  // A gradient between two equal colours is a flat layer, which CSS can lay over the opaque card
  // colour. A yellow note gets the warning colour at 0.2 on top of the card.
  const { borderColor, backgroundColor } = noteTint(color)
  return {
    borderColor: pending ? 'hsl(var(--primary))' : borderColor,
    background: `linear-gradient(${backgroundColor}, ${backgroundColor}), hsl(var(--card))`,
  }
}

interface NoteFieldProps {
  readonly text: string
  onChange(text: string): void
  onLeave(): void
  readonly voice: boolean | undefined
  readonly fieldMenu: boolean | undefined
}

/**
 * Options left out arrive as undefined and take these defaults, so makeNoteFace() gives voice and
 * the full menu, and only an explicit false turns them off.
 */
function NoteField({ text, onChange, onLeave, voice = true, fieldMenu = true }: NoteFieldProps) {
  // The field is mounted only while the note is written in, so its own text goes with it and needs
  // no settling.
  const { value, write } = useOwnText(text, onChange)
  return (
    <ProTextarea
      bare
      aria-label="Note"
      auxiliaryControlsLabel="Note"
      placeholder="Write a note"
      value={value}
      enableVoice={voice}
      menuActions={fieldMenu ? 'all' : 'none'}
      wrapperClassName="nodrag nopan nowheel min-h-0 flex-1"
      className="h-full resize-none bg-transparent p-0 text-callout outline-none"
      onChange={({ currentTarget }) => write(currentTarget.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || isImeKey(event)) return
        // The canvas would unselect the note.
        event.stopPropagation()
        onLeave()
      }}
    />
  )
}

interface NoteTextProps {
  readonly text: string
  readonly canType: boolean
  readonly Markdown?: ComponentType<{ readonly text: string }> | undefined
}

function NoteText({ text, canType, Markdown }: NoteTextProps) {
  if (!text) {
    return <span className="text-callout text-muted-foreground">{canType ? 'Click to write' : 'Empty note'}</span>
  }
  // Without a Markdown component the text is shown as typed, with its line breaks kept.
  return (
    <div
      dir="auto"
      className={cn(
        'min-h-0 flex-1 overflow-hidden break-words text-callout text-foreground',
        '[&_li]:my-0 [&_ol]:list-decimal [&_ol]:pl-4 [&_p+*]:mt-1 [&_ul]:list-disc [&_ul]:pl-4',
        !Markdown && 'whitespace-pre-wrap',
      )}
      data-info-note-text
    >
      {Markdown ? <Markdown text={text} /> : text}
    </div>
  )
}
