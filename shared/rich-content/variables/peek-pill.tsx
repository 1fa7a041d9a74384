import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { Peek } from '@quendal/design-system/peek/record/peek'
import { PeekHoverCard } from '@quendal/design-system/peek/surfaces/hover-card'
import { useKeepFromLink } from '@quendal/rich-content/media/in-link'
import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'
import { variableChipLabel, variableTokenState } from './token-state'
import { VariableChip } from './variable-chip'
import { variablePeekRecord } from './variable-peek'

export interface VariableTokenProps {
  'data-name'?: string
  name?: string
  /** The token as it is written. */
  'data-raw'?: string
}

export interface OrvekVariablePeekPillProps
  extends VariableTokenProps,
    Omit<ComponentProps<'span'>, keyof VariableTokenProps> {
  /** What the person did with the chip that this pill replaces. */
  wokenBy?: 'hover' | 'focus' | 'click'
}

/** A variable's chip with a card under it that says what the token is. The card is open from the start. */
export function OrvekVariablePeekPill(props: OrvekVariablePeekPillProps) {
  const { name: otherName, 'data-name': name = otherName, 'data-raw': written, wokenBy, ...rest } = props
  const [open, setOpen] = useState(true)
  const wrapper = useRef<HTMLSpanElement>(null)
  const keepFromLink = useKeepFromLink()
  useLayoutEffect(() => {
    if (wokenBy === 'focus') focusInPlace(wrapper.current?.querySelector<HTMLElement>('[data-orvek-variable]'))
  }, [wokenBy])
  if (!name) return null

  const token = written ?? `{{${name}}}`
  const state = variableTokenState(token)
  const label = variableChipLabel(state)
  const show = () => setOpen(true)
  const chip = (
    <VariableChip
      {...rest}
      state={state.state}
      label={label}
      role="button"
      tabIndex={0}
      aria-label={`Variable ${label}`}
      data-name={name}
      data-raw={token}
      data-orvek-variable=""
      onClick={(event) => {
        keepFromLink(event)
        show()
      }}
      onKeyDown={(event) => (event.key === 'Enter' || event.key === ' ') && show()}
    />
  )
  return (
    <span ref={wrapper} className="contents">
      <PeekHoverCard open={open} onOpenChange={setOpen} side="bottom" align="start" label={label} trigger={chip}>
        <div data-testid="variable-peek" data-variable-name={name} className="contents">
          <Peek record={variablePeekRecord(token, state)} size="sm" density="compact" />
        </div>
      </PeekHoverCard>
    </span>
  )
}

export default OrvekVariablePeekPill
