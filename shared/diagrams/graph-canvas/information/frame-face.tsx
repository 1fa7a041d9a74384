/*
 * Draws an open frame as a tinted, resizable box with a title and, where the options ask for it, a
 * description. makeFrameFace binds the options once and returns the component that React Flow
 * draws for each frame. That component works out what may be edited and hands it down; title and
 * description then switch between a pressable text and a field. Edits leave as small patches
 * through onChange, and the new text is seen once it comes back in the data. Whether a field is
 * open is local state and never part of the data.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { GROUP_HANDLES } from '@quendal/diagrams/layouts/node-facts'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type NodeProps, NodeResizer } from '@xyflow/react'
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import type { NodeFace } from '../edit-marks/with-edit-marks'
import { behaviourIn, type InfoBehaviour, type InfoData, type InfoFaceOptions, textIn } from './face-options'
import { FrameField } from './frame-field'
import { InfoCorner, UnsavedMark } from './info-corner'
import { InfoHandles } from './info-handles'
import { frameTint } from './tints'
import { FrameTitle } from './title-layer'
import { focusBoxOf, useEditRequest } from './use-writing'

/**
 * The same least size as `min-w-40` and `min-h-25` on the box: at a 16px root, 40 × 4 = 160 and 25
 * × 4 = 100. Change them together, or the resizer and the box disagree.
 */
const LEAST_SIZE = { minWidth: 160, minHeight: 100 }

/**
 * `||` also passes over an empty title: '' with the label 'Billing' gives 'Billing'. If neither
 * holds text the result is empty, and whoever draws it puts 'Frame' there.
 */
export const frameTitleOf = ({ title, label }: InfoData): string => textIn(title) || textIn(label)

const TITLE_CHIP = 'rounded-md border bg-card px-2 py-0.5 font-medium text-footnote text-foreground shadow-sm'
const CLASSIC_TITLE_CHIP = `${TITLE_CHIP} block truncate`
const CURRENT_TITLE_CHIP = `${TITLE_CHIP} line-clamp-2 break-words`

/** A frame around a part of the canvas, with its title above it. */
export function makeFrameFace(options: InfoFaceOptions = {}): NodeFace {
  // Call this outside of rendering. Each call makes a new component type, and React would remount
  // every frame drawn with the former one, losing open fields.
  const { useBehaviour = behaviourIn, useClassicFrame = () => false, frameHandles = true } = options
  return function FrameFace(props: Omit<NodeProps, 'data'> & { readonly data: InfoData }) {
    // The width can be missing, and the title then gets the least width.
    const { id, data, selected, positionAbsoluteX: x, positionAbsoluteY: y, width = LEAST_SIZE.minWidth } = props
    const behaviour = useBehaviour(id, data)
    const { readOnly, onChange, onResize, onSelect, pending, unsaved, autoFocus = false } = behaviour
    // Without onChange an edit would have nowhere to go, so the texts stay plain even if the frame
    // isn't read-only.
    const canEdit = !readOnly && onChange !== undefined
    // Wider than canEdit: a frame with `editing: true` but no onChange can be resized though its
    // title can't be changed. Read-only overrules all three reasons.
    const canResize = !readOnly && (canEdit || onResize !== undefined || data.editing === true)
    const classic = useClassicFrame()
    // autoFocus counts only when the frame is mounted; turning it on later doesn't open the field.
    const [isRenaming, setRenaming] = useState(autoFocus)
    const root = useRef<HTMLDivElement>(null)
    // The classic look needs no request, because its title is a field for as long as it can be
    // edited.
    useEditRequest(root, id, () => canEdit && !classic && setRenaming(true))

    const { borderColor, backgroundColor } = frameTint(data.color, classic ? 'gray' : 'purple')
    // Selected and proposed frames change only their border to the primary colour; the background
    // keeps the frame's own tint.
    const isPrimary = selected || pending
    return (
      <div
        ref={root}
        className={cn(
          'group/info relative h-full min-h-25 min-w-40 rounded-lg border-2',
          (classic || pending) && 'border-dashed',
        )}
        style={{ backgroundColor, borderColor: isPrimary ? 'hsl(var(--primary))' : borderColor }}
        data-info-face="frame"
        data-pending={flag(pending)}
        onPointerDownCapture={() => onSelect?.()}
      >
        <NodeResizer
          isVisible={selected && canResize}
          {...LEAST_SIZE}
          onResizeEnd={(_event, size) => onResize?.(size)}
        />
        <FrameTitle classic={classic} id={id} x={x} y={y} width={width}>
          <TitleContent
            data={data}
            behaviour={behaviour}
            classic={classic}
            canEdit={canEdit}
            isRenaming={isRenaming}
            onRename={setRenaming}
            onEndByKey={() => focusBoxOf(root.current)}
          />
        </FrameTitle>
        {options.frameDescription && (
          <Description data={data} canEdit={canEdit} selected={selected} onChange={onChange} />
        )}
        {unsaved && <UnsavedMark />}
        <InfoCorner
          id={id}
          data={data}
          behaviour={behaviour}
          selected={selected}
          label="Remove frame"
          options={options}
          className="top-1 right-1"
        />
        {frameHandles && <InfoHandles ids={GROUP_HANDLES} />}
      </div>
    )
  }
}

interface TitleContentProps {
  readonly data: InfoData
  readonly behaviour: InfoBehaviour
  readonly classic: boolean
  readonly canEdit: boolean
  readonly isRenaming: boolean
  onRename(isRenaming: boolean): void
  onEndByKey(): void
}

function TitleContent({ data, behaviour, classic, canEdit, isRenaming, onRename, onEndByKey }: TitleContentProps) {
  const title = frameTitleOf(data)
  // In the classic look the field stays after it is left, as isRenaming isn't asked there. It must
  // not take the focus by itself either, or each such frame would grab it on being drawn.
  // Otherwise the field lasts from onRename(true) to onRename(false).
  if (canEdit && (classic || isRenaming)) {
    return (
      <FrameField
        label="Frame title"
        placeholder="Frame"
        text={title}
        least={6}
        most={40}
        autoFocus={!classic}
        onChange={(text) => behaviour.onChange?.({ title: text })}
        onLeave={() => onRename(false)}
        onEndByKey={onEndByKey}
      />
    )
  }
  // The whole chip can be pressed, its padding and count included. A press on the text runs both
  // handlers, which is no matter since they set the same value.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: The text in it does the same for the keyboard.
    <div
      dir="auto"
      className={cn(classic ? CLASSIC_TITLE_CHIP : CURRENT_TITLE_CHIP, canEdit && 'cursor-text')}
      data-info-frame-drag
      data-info-frame-title-text={flag(!classic)}
      onClick={() => canEdit && onRename(true)}
    >
      <TextToEdit canEdit={canEdit} name={`Rename frame ${title || 'Frame'}`} onEdit={() => onRename(true)}>
        {title || 'Frame'}
      </TextToEdit>
      {isFiniteNumber(data.count) && (
        <span className="ml-1.5 text-muted-foreground" data-info-frame-count>
          {data.count}
        </span>
      )}
    </div>
  )
}

interface DescriptionProps {
  readonly data: InfoData
  readonly canEdit: boolean
  readonly selected: boolean
  readonly onChange: InfoBehaviour['onChange']
}

/**
 * Keeps its own open state, apart from that of the title. While it is empty and the frame isn't
 * selected, the prompt is transparent rather than absent, so the Tab key still reaches it and
 * focus or hovering brings it out.
 */
function Description({ data, canEdit, selected, onChange }: DescriptionProps) {
  const [isDescribing, setDescribing] = useState(false)
  const text = textIn(data.description)
  // Readers who can't edit get no prompt, and so no empty strip over the frame.
  if (!canEdit && !text) return null
  return (
    <div className="nodrag nopan absolute top-1.5 right-12 left-2" data-info-frame-description>
      {canEdit && isDescribing ? (
        <FrameField
          label="Frame description"
          placeholder="Describe this frame"
          text={text}
          least={16}
          most={60}
          autoFocus
          onChange={(description) => onChange?.({ description })}
          onLeave={() => setDescribing(false)}
        />
      ) : (
        <TextToEdit
          canEdit={canEdit}
          name={text ? `Edit description: ${text}` : 'Add a frame description'}
          onEdit={() => setDescribing(true)}
          className={cn(
            'block w-max max-w-full truncate text-footnote text-muted-foreground',
            !text && !selected && 'opacity-0 focus-visible:opacity-100 group-hover/info:opacity-100',
          )}
          data-info-frame-description-text=""
        >
          {text || 'Add a description'}
        </TextToEdit>
      )}
    </div>
  )
}

interface TextToEditProps {
  readonly canEdit: boolean
  readonly name: string
  onEdit(): void
  readonly className?: string
  readonly children: ReactNode
  /**
   * Such attributes end up on the span, so callers can mark the text for styles or lookups.
   */
  readonly [attribute: `data-${string}`]: string | undefined
}

/** A text that becomes a field when it is pressed. */
function TextToEdit({ canEdit, name, onEdit, className, children, ...attributes }: TextToEditProps) {
  // Where editing isn't allowed this is `false`, and spreading that adds nothing: the text has no
  // role, no tab stop and no handlers.
  const edit = canEdit && {
    role: 'button',
    tabIndex: 0,
    'aria-label': name,
    onClick: onEdit,
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Enter') return
      // The canvas would open the frame's details.
      event.preventDefault()
      event.stopPropagation()
      onEdit()
    },
  }
  // `edit` is spread last, so no passed attribute can replace its role or handlers.
  return (
    <span dir="auto" className={cn(className, canEdit && 'nopan cursor-text')} {...attributes} {...edit}>
      {children}
    </span>
  )
}
