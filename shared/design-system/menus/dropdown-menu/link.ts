import { type RefObject, useId, useMemo, useRef } from 'react'

/** How a panel and its trigger find each other. */
export interface DropdownLink {
  readonly trigger: RefObject<HTMLElement | null>
  readonly triggerId: string
  readonly contentId: string
}

export function useDropdownLink(): DropdownLink {
  const trigger = useRef<HTMLElement>(null)
  const id = useId()
  return useMemo(() => ({ trigger, triggerId: `${id}-trigger`, contentId: `${id}-menu` }), [id])
}
