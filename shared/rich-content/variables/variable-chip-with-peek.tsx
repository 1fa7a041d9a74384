import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { useWakeSwap } from '@quendal/rich-content/contexts/wake-swap'
import { useKeepFromLink } from '@quendal/rich-content/media/in-link'
import { type ComponentProps, type RefObject, useCallback, useRef, useState } from 'react'
import { useVariableActions } from './definitions'
import type { OrvekVariablePeekPillProps, VariableTokenProps } from './peek-pill'
import { variableChipLabel, variableTokenState } from './token-state'
import { VariableChip } from './variable-chip'

type PeekPill = typeof import('./peek-pill')
type WokenBy = NonNullable<OrvekVariablePeekPillProps['wokenBy']>

const pill = createDeferredLoader(() => loadWithRecovery(() => import('./peek-pill')))

interface WokenPillProps extends OrvekVariablePeekPillProps {
  module: PeekPill
  chip: RefObject<HTMLElement | null>
}

function WokenPill({ module: { OrvekVariablePeekPill }, chip, wokenBy, ...props }: WokenPillProps) {
  // While this is first drawn the light chip is still in the page. If it has the keyboard, the pill must take it.
  const [woken] = useState(() => (document.activeElement === chip.current ? 'focus' : wokenBy))
  return <OrvekVariablePeekPill {...props} wokenBy={woken} />
}

export type VariableChipWithPeekProps = VariableTokenProps & Omit<ComponentProps<'span'>, keyof VariableTokenProps>

/** The chip of a variable in prose. When somebody approaches it, a pill with a card takes its place. */
export function VariableChipWithPeek({ node: _, ...props }: VariableChipWithPeekProps & { node?: unknown }) {
  const { name: otherName, 'data-name': name = otherName, 'data-raw': written } = props
  const actions = useVariableActions()
  const keepFromLink = useKeepFromLink()
  const chip = useRef<HTMLSpanElement>(null)
  const [wake, setWake] = useState<{ readonly by: WokenBy }>()
  const load = useCallback(async () => {
    try {
      return await pill.load()
    } catch (error) {
      // The next approach asks again.
      setWake(undefined)
      throw error
    }
  }, [])
  const { body, holdProps } = useWakeSwap(load, wake)
  if (!name) return null
  if (body) return <WokenPill {...props} module={body} chip={chip} wokenBy={wake?.by} />

  const wakeFirst = (by: WokenBy) => setWake((woken) => woken ?? { by })
  /** Whoever has gone before the pill came isn't met by its card. */
  const forget = (by: WokenBy) => setWake((woken) => (woken?.by === by ? undefined : woken))
  const token = written ?? `{{${name}}}`
  const state = variableTokenState(token)
  const label = variableChipLabel(state)
  return (
    <VariableChip
      ref={chip}
      state={state.state}
      label={label}
      role="button"
      tabIndex={0}
      aria-label={`Variable ${label}`}
      data-name={name}
      data-raw={token}
      data-orvek-variable=""
      {...holdProps}
      onPointerEnter={({ pointerType }) => pointerType === 'mouse' && wakeFirst('hover')}
      onPointerLeave={() => forget('hover')}
      onFocus={() => wakeFirst('focus')}
      onBlur={() => forget('focus')}
      onClick={(event) => {
        keepFromLink(event)
        if (actions) event.stopPropagation()
        setWake({ by: 'click' })
      }}
    />
  )
}
