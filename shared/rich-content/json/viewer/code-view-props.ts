import type { CSSProperties, RefObject } from 'react'

export interface JsonCodeViewProps {
  text: string
  wrap?: boolean
  highlight?: boolean
  /** Marked wherever it occurs, in any letter case. */
  find?: string
  lineNumbers?: boolean
  /** Follows the end of a growing text, until the reader scrolls away from it. */
  pinEnd?: boolean
  className?: string
  style?: CSSProperties
}

/** Where a reader is, which stays so when a growing text changes from one way of drawing to another. */
export interface ReadingPlace {
  readonly isAtEnd: boolean
  /** In pixels. */
  readonly top: number
}

export interface DrawnCodeProps extends JsonCodeViewProps {
  place: RefObject<ReadingPlace>
}

const AT_END_WITHIN_PX = 24

export const readingPlaceOf = ({ scrollHeight, scrollTop, clientHeight }: Element): ReadingPlace => ({
  isAtEnd: scrollHeight - scrollTop - clientHeight < AT_END_WITHIN_PX,
  top: scrollTop,
})
