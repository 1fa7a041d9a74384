import { useCallback, useState } from 'react'
import { useLatestRef } from './latest-ref'

export interface OpenStateProps {
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?(open: boolean): void
}

/** The open state of an overlay, the caller's when `open` is given. The setter keeps its identity. */
export function useOpenState({ open, defaultOpen = false, onOpenChange }: OpenStateProps) {
  const [own, setOwn] = useState(open ?? defaultOpen)
  const latest = useLatestRef({ controlled: open !== undefined, onOpenChange })
  const setOpen = useCallback(
    (next: boolean) => {
      if (!latest.current.controlled) setOwn(next)
      latest.current.onOpenChange?.(next)
    },
    [latest],
  )
  return [open ?? own, setOpen] as const
}
