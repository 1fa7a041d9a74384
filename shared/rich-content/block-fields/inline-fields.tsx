import { cn } from '@quendal/design-system/cn'
import { type FocusEvent, type KeyboardEvent, type ReactNode, useState } from 'react'
import { HeaderTitleText } from '../block-header/block-header-row'
import { LateCellInput, LateInlineRow, useControlsPanelReady } from './late-panel'
import type { InlineRowPopoverBodyProps } from './panel'
import type { BlockControlsModel } from './use-block-controls'

export interface InlineControlFieldProps {
  controls: BlockControlsModel | null | undefined
  fieldKey: string
  value: unknown
  className?: string
  children?: ReactNode
}

const EDITED_IN_PANEL = ['rows', 'choice', 'toggle', 'textarea']

/** A value in a block's view, such as its title, that a press turns into its field. */
export function InlineControlField({ controls, fieldKey, value, className, children }: InlineControlFieldProps) {
  const [presses, setPresses] = useState(0)
  const { ready, warm } = useControlsPanelReady(presses)
  const field = controls?.inline(fieldKey)
  const content = typeof children === 'string' ? <HeaderTitleText text={children} /> : children
  if (!controls || !field || EDITED_IN_PANEL.includes(field.kind)) return <span className={className}>{content}</span>

  const edit = () => setPresses((count) => count + 1)
  if (presses > 0 && ready) {
    const endEditing = ({ currentTarget, relatedTarget }: FocusEvent) => {
      if (!currentTarget.contains(relatedTarget as Node | null)) setPresses(0)
    }
    return (
      // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the field inside is left.
      <span className={className} onBlur={endEditing}>
        <LateCellInput field={field} value={value} autoFocus onCommit={(next) => controls.set(fieldKey, next)} />
      </span>
    )
  }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a title may hold links, which no button may.
    <span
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
        edit()
      }}
    >
      {content}
    </span>
  )
}

/** Edits one row where the block's view shows it. */
export function InlineRowPopover(props: InlineRowPopoverBodyProps) {
  const { ready } = useControlsPanelReady(1)
  return ready ? <LateInlineRow {...props} /> : null
}
