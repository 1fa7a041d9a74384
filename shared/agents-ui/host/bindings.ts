// What directives need of the application around them, each with a fallback. The dialogs that take over blocks use it too.
import { bindHostHook } from '@quendal/rich-content/blocks/app-bindings/bind'
import { nothing } from '@quendal/rich-content/blocks/app-bindings/fallbacks'
import type { ReactNode } from 'react'
import { type ReferenceFields, referenceDisplayName } from './references'

type Maybe<Value> = Value | null | undefined

/** What the application knows of a comment by its handle. */
export interface Remark {
  /** The chat answer that it was made on. */
  readonly messageId?: string | null
  /** The record that it was made on. */
  readonly record?: { readonly token: string; readonly id: string; readonly title?: string | null } | null
  readonly commentId?: string | null
  readonly body?: string | null
}

export interface ReferenceLabel {
  /** The first line is the name; further lines describe the thing. */
  readonly display: string
  readonly status: 'idle' | 'loading' | 'ready' | 'missing' | 'fallback'
}

/** How the thing opens that a reference names. */
export interface ReferenceDoor {
  readonly canOpen: boolean
  /** Says what opening does. */
  readonly title: string
  readonly primaryHref: string | null
  /** Opens it in place, where it has no address. */
  activate(): unknown
  readonly newTabHref: string | null
  /** Drawn beside the reference. */
  readonly peek: ReactNode
  readonly trashed: boolean
  /** With the kind "address", the reference offers a quick look at the thing. */
  readonly door?: { readonly kind?: string } | null
}

declare module '@quendal/rich-content/blocks/app-bindings/app-record' {
  interface AppFunctions {
    useRemarkByHandle(conversationId: string | null, handle: string): Maybe<Remark>
    useOpenItemPresentation(): Maybe<
      (kind: string, id: string, item: { name: string; about: string | null }) => unknown
    >
    useOpenTaskEditor(): Maybe<(task: { taskId: string }) => unknown>
    useAppNavigate(): Maybe<(href: string) => unknown>
    useResolvedReferenceLabel(reference: ReferenceFields, type: string): ReferenceLabel
    useReferenceDoor(type: string, reference: Readonly<Record<string, string>>, name: string): ReferenceDoor
  }
}

export const useRemarkByHandle = bindHostHook(
  'useRemarkByHandle',
  nothing,
  'a comment reply finds its thread from the ledger alone',
)
export const useOpenItemPresentation = bindHostHook(
  'useOpenItemPresentation',
  nothing,
  'a record opens on its page, not in place',
)
export const useOpenTaskEditor = bindHostHook('useOpenTaskEditor', nothing, 'a task row does not open')
export const useAppNavigate = bindHostHook('useAppNavigate', nothing, 'an app link navigates as a plain link')
export const useResolvedReferenceLabel = bindHostHook(
  'useResolvedReferenceLabel',
  (reference, type) => ({ display: referenceDisplayName(reference, type), status: 'fallback' }),
  'a reference shows the name it carries, not a live read',
)

const NO_DOOR: ReferenceDoor = Object.freeze({
  canOpen: false,
  title: '',
  primaryHref: null,
  activate: nothing,
  newTabHref: null,
  peek: null,
  trashed: false,
})
export const useReferenceDoor = bindHostHook('useReferenceDoor', () => NO_DOOR, 'a reference is a name with no door')
