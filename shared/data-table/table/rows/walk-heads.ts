import { isImeKey } from '@quendal/kit/keys'
import type { KeyboardEvent } from 'react'

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

/**
 * The heads of the columns are one tab stop: a table of ten columns would else have thirty before its first row. The
 * arrows lead to the same button of the next head, as the eye sees it.
 */
export function walkHeads(event: KeyboardEvent<HTMLTableRowElement>): void {
  const { key, target, currentTarget: row } = event
  const step = STEPS[key]
  const hasModifier = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey
  if (step === undefined || hasModifier || event.defaultPrevented || isImeKey(event)) return
  if (!(target instanceof HTMLElement) || !row.contains(target)) return
  const heads = [...row.children] as HTMLElement[]
  const head = heads.findIndex((other) => other.contains(target))
  const buttonsOf = (at: number) => [...(heads[at]?.querySelectorAll<HTMLElement>('button:not(:disabled)') ?? [])]
  const place = buttonsOf(head).indexOf(target)
  const forward = getComputedStyle(row).direction === 'rtl' ? -step : step
  for (let at = head + forward; at >= 0 && at < heads.length; at += forward) {
    const buttons = buttonsOf(at)
    const next = buttons[place] ?? buttons[0]
    if (!next) continue
    event.preventDefault()
    next.focus()
    return
  }
}
