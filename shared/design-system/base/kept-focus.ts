import { useEffect, useRef } from 'react'

/** Where one control takes the place of another, the keyboard goes on with the new one. `shown` tells which is there. */
export function useKeptFocus<Root extends HTMLElement>(shown: unknown, control: string) {
  const root = useRef<Root>(null)
  const before = useRef(shown)
  useEffect(() => {
    if (before.current === shown) return
    before.current = shown
    if (document.activeElement === document.body) root.current?.querySelector<HTMLElement>(control)?.focus()
  }, [shown, control])
  return root
}
