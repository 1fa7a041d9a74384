import type { DirectiveClass, DirectiveItem, KindLookup } from '@quendal/content-ir/directives'
import { useDirectiveHost } from '@quendal/icons/directives'
import type { ReactNode } from 'react'

type Maybe<Value> = Value | null | undefined
type Fields = Readonly<Record<string, unknown>>

export interface RecordTarget {
  readonly noun: string
  readonly id: string
}

/** A record that a directive has written, with whatever else the host needs to draw it. */
export type AppliedRecord = RecordTarget & Fields

/** The values of each item's record before the change, by the item's place. */
export type ValuesBefore = readonly Maybe<Fields>[]

export interface ApplyRequest {
  readonly __kind: string
  readonly items: readonly DirectiveItem[]
  readonly conversationId?: string
  /** Set to run once more what has run already. */
  readonly force?: true
}

interface Outcome {
  readonly message?: Maybe<string>
  readonly records?: Maybe<readonly AppliedRecord[]>
  readonly before?: Maybe<ValuesBefore>
}

export interface ConfirmAnswer extends Outcome {
  /** How many items were applied, and how many weren't. */
  readonly applied: number
  readonly failed: number
}

export interface ApplyStateAnswer extends Outcome {
  /** "applied", "in_flight", or any other word for a directive that has not run. */
  readonly state: string
  /** How often it has run. */
  readonly copies?: Maybe<number>
}

export type ApplyStateReader = (request: ApplyRequest) => Promise<ApplyStateAnswer>

export interface FailureFacts {
  readonly raw: string
  readonly directiveClass: DirectiveClass
  readonly noun: string
  readonly nounLabel: string
  readonly failed?: number
  readonly total?: number
}

export interface FailureExplanation {
  readonly what: string
  readonly next: string
  readonly details?: Maybe<string>
}

/**
 * What the page around gives to the views of directives. Each view does without what is missing.
 *
 * Make the functions once, not at every draw. Outcomes are remembered under `confirm`: under a new one, other cards of
 * the same directive don't know that it is being applied, and offer to apply it again. Records are remembered under
 * `readRecord` in the same way.
 */
// No interface, since the provider takes any record, and an interface is none.
export type DirectiveHost = {
  /** Carries a directive out. */
  confirm?(request: ApplyRequest): Promise<ConfirmAnswer>
  /** Whether `confirm` can carry a directive out. Left out, it can all of them. */
  carriesOut?(directive: string): boolean
  applyState?: ApplyStateReader
  /** Asks the person whether to go ahead. */
  ask?(question: {
    readonly directive: string
    readonly items: readonly DirectiveItem[]
    readonly nounLabel: string
    readonly again?: true
  }): Promise<boolean>
  reportError?(message: string): void
  nouns?: KindLookup
  renderRecord?(
    record: AppliedRecord & { fallback: ReactNode; context: 'row' | 'applied'; trashed?: boolean },
  ): ReactNode
  explainFailure?(failure: FailureFacts): Maybe<FailureExplanation>
  /** The record's values now; nothing when they can't be had. */
  readRecord?(target: RecordTarget): Promise<Maybe<Fields>>
  itemKind?(directive: string): Maybe<string>
  /** Opens one item to be read. */
  openItem?(item: {
    readonly item: DirectiveItem
    readonly itemKind: string | null
    readonly title: string
    readonly subtitle: string
    readonly directive: string
    readonly index: number
    readonly total: number
  }): unknown
  renderCopy?(copy: {
    readonly label: string
    readonly value: unknown
    readonly size: 'icon' | 'xs'
    readonly kind?: Maybe<string>
    readonly record?: RecordTarget
  }): ReactNode
  /** A stored value as people know it. */
  valueLabel?(value: { readonly noun: string; readonly field: string; readonly value: string }): Maybe<string>
  referenceIdentity?(noun: string): Maybe<{
    readonly icon?: Maybe<React.ComponentType<{ className?: string; size?: number; strokeWidth?: number }>>
    readonly color?: Maybe<string>
    readonly label?: Maybe<string>
  }>
}

/** The host of the page around; empty when it gives none. */
export const useDirectives = (): DirectiveHost => useDirectiveHost()
