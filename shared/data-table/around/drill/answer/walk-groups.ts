import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'

const STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }

/** The groups are one tab stop, with all that the one holds. The arrows lead to the names of the others. */
export function walkGroups(event: KeyboardEvent<HTMLElement>): void {
  const { key, target, currentTarget: body } = event
  const step = STEPS[key]
  const hasModifier = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey
  if (step === undefined || hasModifier || event.defaultPrevented || isImeKey(event)) return
  // Events also come from the menus that groups open.
  const row = target instanceof Element && body.contains(target) ? target.closest('tr') : null
  const names = [...body.querySelectorAll<HTMLElement>('[data-orvek-drill-into]')]
  const at = names.findIndex((name) => row?.contains(name))
  const next = at === -1 ? undefined : names[at + step]
  if (!next) return
  event.preventDefault()
  next.focus()
}
