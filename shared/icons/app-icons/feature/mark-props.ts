import type { CSSProperties } from 'react'

export interface MarkStyling {
  readonly className?: string
  readonly style?: CSSProperties
}

/** Props that make markup an element's content. Only for what this package draws: it escapes all outside text. */
export const holding = (markup: string) => ({ dangerouslySetInnerHTML: { __html: markup } })
