import { cn } from '@quendal/design-system/cn'
import { isImeKey } from '@quendal/kit/keys'
import { type FocusEvent, type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { HeaderTitleText } from '../../blocks/header/block-header-row'
import { LateCellInput, LateInlineRow, useControlsPanelReady } from './late-panel'
import type { InlineRowPopoverBodyProps } from './panel'
import type { BlockControlsModel } from './use-block-controls'

interface InlineControlFieldProps {
  controls: BlockControlsModel | null | undefined
  fieldKey: string
  value: unknown
  className?: string
  children?: ReactNode
}

const EDITED_IN_PANEL = ['rows', 'choice', 'toggle', 'textarea']

/** A value in a block's view, such as its title, that a press turns into its field. */
export function InlineControlField({ controls, fieldKey, value, className, children }: InlineControlFieldProps) {
  const [isEditing, setEditing] = useState(false)
  const { ready, warm } = useControlsPanelReady(isEditing, () => setEditing(false))
  const shownValue = useRef<HTMLSpanElement>(null)
  const field = controls?.inline(fieldKey)
  const content = typeof children === 'string' ? <HeaderTitleText text={children} /> : children
  if (!controls || !field || EDITED_IN_PANEL.includes(field.kind)) return <span className={className}>{content}</span>

  const edit = () => setEditing(true)
  if (isEditing && ready) {
    const endEditing = ({ currentTarget, relatedTarget }: FocusEvent) => {
      if (!currentTarget.contains(relatedTarget as Node | null)) setEditing(false)
    }
    function onKeyDown(event: KeyboardEvent): void {
      // The field has committed the text by then, or taken it back. A key that is still held has opened it.
      const isDone = event.key === 'Escape' || (event.key === 'Enter' && event.defaultPrevented)
      if (!isDone || event.repeat || isImeKey(event)) return
      event.stopPropagation()
      flushSync(() => setEditing(false))
      shownValue.current?.focus()
    }
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the field inside is left.
      <span className={className} onBlur={endEditing} onKeyDown={onKeyDown}>
        <LateCellInput field={field} value={value} autoFocus onCommit={(next) => controls.set(fieldKey, next)} />
      </span>
    )
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a title may hold links, which no button may.
    <span
      ref={shownValue}
      role="button"
      tabIndex={0}
      title={`Edit ${field.label.toLowerCase()}`}
      data-control-field={fieldKey}
      className={cn('focus-ring cursor-text rounded-sm hover:bg-muted', className)}
      onPointerEnter={warm}
      onFocus={warm}
      onClick={edit}
      onKeyDown={(event: KeyboardEvent) => {
        if (!['Enter', ' '].includes(event.key) || event.target !== event.currentTarget) return
        event.preventDefault()
        if (!event.repeat) edit()
      }}
    >
      {content}
    </span>
  )
}

/** Edits one row where the block's view shows it. */
export function InlineRowPopover(props: InlineRowPopoverBodyProps) {
  const { ready } = useControlsPanelReady(true)
  return ready ? <LateInlineRow {...props} /> : null
}
