import { isFiniteNumber } from '@quendal/kit/format'
import { isRecord } from '@quendal/kit/unknown-value'

/** A record whose notes and comments are read. */
export interface AnnotationSource {
  /** Its entity type. */
  readonly token: string
  readonly id: string
  readonly title?: string
  readonly body?: string
  readonly contentVersion?: unknown
  /** Present when the person may edit it. */
  save?(body: string): unknown
}

/** Where in a record something sits. */
export interface Anchor extends Readonly<Record<string, unknown>> {
  readonly start: number
}

export interface AnnotationAuthor {
  readonly id: string | null
  readonly name: string
  readonly picture: string | null
  readonly agent?: { readonly id: string | null; readonly name: string }
  readonly system?: true
}

export interface AnnotationReply {
  readonly id: string
  readonly body: string
  readonly author: AnnotationAuthor
  readonly createdAt: string
  readonly mine: boolean
  readonly version: number | null
  readonly editedAt: string | null
}

interface Annotation {
  readonly key: string
  readonly saveState: 'confirmed'
  readonly anchor: Anchor | null
  /** Null when nobody is known. */
  readonly author: AnnotationAuthor | null
  readonly mine: boolean
  readonly createdAt: string
  readonly body: string
  readonly replies: readonly AnnotationReply[]
}

export interface CommentThread extends Annotation {
  readonly kind: 'comment' | 'suggestion'
  readonly author: AnnotationAuthor
  readonly suggestedText: string | null
  readonly resolvedAt: string | null
  readonly commentId: string
  readonly version: number | null
  readonly editedAt: string | null
  readonly clientRequestId?: string
}

/** The person's own mark in a record, or their note on the whole of it. */
export interface PrivateNote extends Annotation {
  readonly kind: 'highlight' | 'note'
  readonly color: string | null
  readonly annotationDocumentId: string
  readonly edgeId: string
}

export interface RecordLink extends Annotation {
  readonly kind: 'link'
  readonly edgeId: string
  readonly link: { readonly token: string; readonly id: string; readonly title: string }
}

export type AnnotationItem = CommentThread | PrivateNote | RecordLink

export const anchorOf = (stored: unknown): Anchor | null =>
  isRecord(stored) && isFiniteNumber(stored.start) ? (stored as Anchor) : null

/** A payload is one anchor, a list of them, or a record that holds the list. */
export function anchorsOf(payload: unknown): Anchor[] {
  const anchors = isRecord(payload) && Array.isArray(payload.anchors) ? payload.anchors : payload
  return (Array.isArray(anchors) ? anchors : [anchors]).flatMap((anchor) => anchorOf(anchor) ?? [])
}
