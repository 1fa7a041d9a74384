import { isText } from '@quendal/design-system/children'
import type { ReactNode } from 'react'

/** One button of a segmented control or of tabs. */
export interface SegmentItem {
  readonly value: string
  readonly label: ReactNode
  readonly icon?: ReactNode
  readonly count?: number | string | null
  readonly status?: { readonly label: string; readonly tone: string } | null
  readonly title?: string
  /** For a label that is only an icon. */
  readonly ariaLabel?: string
  readonly disabled?: boolean
  readonly dataAttrs?: Readonly<Record<string, string | number | boolean | undefined>>
}

/** The item in a place for text alone. */
export function segmentText({ label, ariaLabel, title, value }: SegmentItem): string {
  return isText(label) ? String(label) : (ariaLabel ?? title ?? value)
}
