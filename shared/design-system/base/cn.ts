import { globalSlot } from '@quendal/kit/global-slot'
import { type ClassValue, clsx } from 'clsx'

export type ClassMerger = (classes: string) => string

const mergerSlot = () =>
  globalSlot<{ merger: ClassMerger | null }>('@quendal/design-system/class-merger', () => ({ merger: null }))

/** Joins class names. Once the page has registered a merger, a later class replaces an earlier one of its kind. */
export function cn(...inputs: ClassValue[]): string {
  const joined = clsx(inputs)
  const { merger } = mergerSlot()
  return merger ? merger(joined) : joined
}

/** Each page calls this with `mergeClasses` before it draws; null asks for plain joins. */
export function setClassMerger(merger: ClassMerger | null): void {
  mergerSlot().merger = merger
}
