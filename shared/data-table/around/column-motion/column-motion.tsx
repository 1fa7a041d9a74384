/*
 * Draws nothing and reads neither of its props.
 */
import type { RefObject } from 'react'

export function ColumnMotion(_: { table: RefObject<HTMLElement | null>; order: string }) {
  return null
}
