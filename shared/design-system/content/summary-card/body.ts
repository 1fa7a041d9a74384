import type { Word } from '@quendal/design-system/attributes'
import type { TableHeadProps } from '@quendal/design-system/table/table'
import type { ReactNode } from 'react'

/** Stands before a row's first cell, or an item's value. */
export interface SummaryCardMark {
  readonly src?: string
  readonly node?: ReactNode
  readonly round?: boolean
}

export interface SummaryTable {
  readonly kind: 'table'
  readonly columns: readonly {
    readonly key: string
    readonly label: ReactNode
    readonly width?: TableHeadProps['width']
    readonly align?: Word<'end'>
  }[]
  readonly rows: readonly {
    readonly key: string
    /** By the columns' keys. */
    readonly cells: Readonly<Record<string, ReactNode>>
    readonly href?: string
    readonly label?: string
    readonly mark?: SummaryCardMark
  }[]
}

export interface SummaryList {
  readonly kind: 'list'
  readonly items: readonly {
    readonly key: string
    readonly label: ReactNode
    readonly help?: string
    readonly menu?: ReactNode
    readonly value?: ReactNode
    readonly mark?: SummaryCardMark
  }[]
  /** What could be added. */
  readonly missing?: readonly {
    readonly key: string
    readonly label: string
    readonly href?: string
    onAdd?(): void
  }[]
}

interface SummaryText {
  readonly kind: 'text'
  readonly text: ReactNode
  /** A word for the card's head. */
  readonly state?: string
}

export interface SummaryTrend {
  readonly kind: 'trend'
  /** The oldest first. */
  readonly values: readonly number[]
  readonly from: string
  readonly to: string
  readonly label?: string
}

export interface SummaryThumbnails {
  readonly kind: 'thumbnails'
  readonly items: readonly {
    readonly key: string
    readonly alt: string
    readonly src?: string
    readonly caption?: string
    /** A colour, for an item without a picture. */
    readonly swatch?: string
    /** Whether the picture is light or dark. */
    readonly ink?: Word<'light' | 'dark'>
    readonly fit?: Word<'contain' | 'cover'>
    readonly href?: string
    onOpen?(): void
  }[]
}

export type SummaryCardBody = SummaryTable | SummaryList | SummaryText | SummaryTrend | SummaryThumbnails

/** The body as it is drawn: lists that a record left out are empty, and a trend has numbers alone. */
export function normalizedBody<Body extends SummaryCardBody>(body: Body): Body {
  switch (body.kind) {
    case 'table':
      return { ...body, columns: body.columns ?? [], rows: body.rows ?? [] }
    case 'trend':
      return { ...body, values: (body.values ?? []).filter(Number.isFinite) }
    case 'list':
    case 'thumbnails':
      return { ...body, items: body.items ?? [] }
    default:
      return body
  }
}

/** How many entries a body has that `normalizedBody` has read. */
export function entryCount(body: SummaryCardBody): number {
  switch (body.kind) {
    case 'table':
      return body.rows.length
    case 'trend':
      return body.values.length
    case 'text':
      return body.text == null || body.text === false || body.text === '' ? 0 : 1
    default:
      return body.items.length
  }
}

export const missingOf = (body: SummaryCardBody) => (body.kind === 'list' ? (body.missing ?? []) : [])

export const isCaptioned = (caption: string | undefined): boolean => Boolean(caption?.trim())
