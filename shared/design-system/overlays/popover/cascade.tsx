// Rows that each have a panel of their own. At most one is open, and resting the mouse on a row switches to its.

import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isEditableElement } from '@quendal/kit/editable'
import { sharedContext } from '@quendal/kit/shared-context'
import { type PointerEvent, type ReactNode, use, useEffect, useId, useMemo, useRef, useState } from 'react'

export const POPOVER_HOVER_INTENT_MS = 120

interface Cascade {
  readonly openId: string | null
  setOpenId(change: string | null | ((openId: string | null) => string | null)): void
  cancel(): void
  /** Opens that row, or none, once the mouse has rested. */
  request(id: string | null): void
}

const CascadeContext = sharedContext<Cascade | null>('@quendal/design-system/popover-cascade', null)

function isTypingInPanel(): boolean {
  const field = focusedElement()
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return false
  return isEditableElement(field) && field.value.trim() !== '' && field.closest('[data-popover-cascade-panel]') !== null
}

export function PopoverCascade({ children }: { children?: ReactNode }) {
  const [openId, setOpenId] = useState<string | null>(null)
  const timer = useRef<number>(undefined)
  useEffect(() => () => window.clearTimeout(timer.current), [])
  const cascade = useMemo<Cascade>(() => {
    const cancel = () => window.clearTimeout(timer.current)
    function request(id: string | null) {
      cancel()
      if (!isTypingInPanel()) timer.current = window.setTimeout(() => setOpenId(id), POPOVER_HOVER_INTENT_MS)
    }
    return { openId, setOpenId, cancel, request }
  }, [openId])
  return <CascadeContext value={cascade}>{children}</CascadeContext>
}

const rowProps = (cascade: Cascade | null, id: string | null, enabled: boolean) => ({
  onPointerEnter({ pointerType }: PointerEvent) {
    if (enabled && pointerType === 'mouse') cascade?.request(id)
  },
  onPointerLeave: () => cascade?.cancel(),
})

/** For a row with a panel. Outside a cascade it is only an open state. */
export function usePopoverCascadeItem({ disabled = false }: { disabled?: boolean } = {}) {
  const cascade = use(CascadeContext)
  const id = useId()
  const [ownOpen, setOwnOpen] = useState(false)
  return {
    open: cascade ? cascade.openId === id : ownOpen,
    setOpen(open: boolean): void {
      if (!cascade) setOwnOpen(open)
      cascade?.cancel()
      cascade?.setOpenId((openId) => (open ? id : openId === id ? null : openId))
    },
    rowProps: rowProps(cascade, id, !disabled),
    panelProps: { onPointerEnter: () => cascade?.cancel(), 'data-popover-cascade-panel': '' },
  }
}

/** For a row without a panel: resting on it closes the open one. */
export function usePopoverCascadePassBy() {
  const cascade = use(CascadeContext)
  return rowProps(cascade, null, Boolean(cascade?.openId))
}
