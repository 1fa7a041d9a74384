import type { Word } from '@quendal/design-system/attributes'
import type { ReactNode } from 'react'
import type { Direction } from './directions'

export type AnswerTone = Word<'success' | 'destructive' | 'warning' | 'info' | 'neutral' | 'primary'>

export interface AnswerOption {
  readonly id: string
  readonly label: string
}

export interface ConfirmStep {
  readonly title?: string
  readonly body?: string
  readonly tone?: Word<'danger'>
  readonly confirmLabel?: string
  /** This question also takes the answer's words. */
  readonly words?: boolean
}

type ConfirmSteps = string | ConfirmStep | readonly (string | ConfirmStep)[]

interface AnswerFields {
  readonly id: string
  readonly label: string
  readonly tone?: AnswerTone
  readonly title?: string
  readonly shortcut?: string
  readonly shortcuts?: readonly string[]
  /** Cannot be taken back. */
  readonly final?: boolean
  /** Only a press of its button gives it, never a swipe. A text is what is said to who swipes it. */
  readonly pressOnly?: boolean | string
  readonly options?: readonly AnswerOption[]
  /** The option that holds until another is chosen. */
  readonly optionChosen?: string
  readonly meaning?: string
  /** The one word that the card shows while it is dragged. */
  readonly stamp?: string
  /** Is sent, but not held as the card's answer. */
  readonly transient?: boolean
  /** What the review says instead of the label. */
  readonly tally?: string
  readonly words?: Word<'required' | 'optional'>
  readonly wordsStart?: string
  readonly wordsKind?: Word<'text' | 'secret'>
  readonly icon?: ReactNode
}

/** An answer as a host declares it. */
export interface Choice extends AnswerFields {
  readonly edge?: Word<Direction> | readonly Word<Direction>[]
  /** The card is not done with it: it comes back. */
  readonly later?: boolean
  readonly hidden?: boolean
  /** Stays swipeable although it is final and the source cannot take it back. */
  readonly swipe?: boolean
  confirm?: ConfirmSteps | ((proposal: Proposal) => ConfirmSteps | undefined)
}

/** An answer in its place on a card. */
export interface CardChoice extends AnswerFields {
  /** The better the edge, the higher. */
  readonly rank?: number
  readonly requeue?: boolean
  readonly hidden?: boolean
  readonly confirm?: readonly ConfirmStep[]
}

export type EdgeMap = Readonly<Record<Direction, CardChoice | null>>

export interface Picture {
  readonly src: string
  readonly alt?: string
  readonly shape?: Word<'square' | 'round' | 'fill'>
}

export type Media = Picture | ReactNode

export interface CardField {
  readonly label: string
  readonly value: ReactNode
}

export interface CardMember {
  readonly id: string
  readonly label: string
  readonly media?: Media
}

interface CardBack {
  readonly text?: string
  readonly media?: Media
  readonly fields?: readonly CardField[]
}

export interface DegreeBand {
  readonly from: number
  readonly to: number
  readonly label?: string
  readonly tone?: AnswerTone
  readonly value?: number
  /** The card's answer that the band stands for. */
  readonly answer?: string
}

type TurnResult =
  | { readonly kind: 'scale'; readonly from: number; readonly to: number }
  | { readonly kind: 'value'; readonly value: number }
  | { readonly kind: 'action'; readonly action: Direction }

/** Which angle of a drag gives which value. */
export interface TurnLayout {
  readonly commitPx: number
  readonly step: number
  readonly snaps: readonly { readonly value: number; readonly within: number }[]
  readonly zones: readonly {
    readonly id: string
    readonly fromDeg: number
    readonly toDeg: number
    readonly result: TurnResult
  }[]
}

/** A scale on which a card is answered. */
export interface Degree {
  readonly answer?: { readonly id: string; readonly label: string; readonly tone?: AnswerTone }
  readonly min?: number
  readonly max?: number
  readonly step?: number
  readonly bands?: readonly DegreeBand[]
  readonly edges?: Readonly<Partial<Record<Direction, number>>>
  readonly ends?: { readonly low: string; readonly high: string }
  readonly swipe?: TurnLayout
  /** False keeps the value under the finger from being read out. */
  readonly announce?: boolean
}

export interface DegreeCondition {
  readonly band?: number | readonly number[]
  readonly gte?: number
  readonly gt?: number
  readonly lte?: number
  readonly lt?: number
  readonly near?: number
  readonly within?: number
}

export type ShowIf =
  | { readonly all: readonly ShowIf[] }
  | { readonly any: readonly ShowIf[] }
  | { readonly not: ShowIf }
  | {
      readonly item: string
      readonly is?: readonly string[]
      readonly isNot?: readonly string[]
      readonly answered?: boolean
      readonly degree?: DegreeCondition
    }

/** A stretch of a card's words. Both ends are indexes of words, and belong to it. */
export interface PartMark {
  readonly start: number
  readonly end: number
  readonly categories: readonly string[]
  readonly suggested: string | null
  readonly answer: string | null
}

interface DeclaredPart extends Partial<PartMark> {
  readonly phrase?: string
}

interface CardFields {
  readonly line?: string
  readonly media?: Media
  readonly fields?: readonly CardField[]
  readonly group?: string
  readonly degree?: Degree
  readonly readOnly?: boolean
  readonly members?: readonly CardMember[]
  readonly back?: CardBack
  readonly reveal?: unknown
  readonly titleMax?: number
  readonly choicesOnCard?: boolean
  readonly mediaLayout?: Word<'thumb' | 'stage'>
  /** An author's condition, or one that was read. */
  readonly showIf?: unknown
  readonly predict?: Degree | false
  readonly correct?: string | readonly string[]
  readonly correctDegree?: DegreeCondition
  readonly parts?: readonly DeclaredPart[]
  readonly quoted?: boolean
  readonly teachPhrase?: string
}

/** One card as a host gives it. */
export interface Proposal extends CardFields {
  readonly id: string
  readonly title: string
  readonly value: string
  readonly answers?: readonly Choice[]
  readonly recommendation?: { readonly answer: string; readonly label?: string; readonly reason?: string }
  readonly reason?: string
  readonly tag?: string
  /** A card with another version is dealt again. */
  readonly version?: unknown
}

/** One card as a deck draws it. */
export interface DeckItem extends Omit<CardFields, 'showIf'> {
  readonly id: string
  readonly text: string
  readonly kicker: string
  readonly answers: EdgeMap
  readonly more: readonly CardChoice[]
  readonly tag?: string
  readonly suggested?: string
  readonly suggestedLabel?: string
  readonly reason?: string
  readonly showIf?: ShowIf
}

export interface AnswerDetail {
  readonly via?: 'swipe' | 'key' | 'tap'
  /** In whole degrees, from straight right against the clock. */
  readonly angle?: number
  readonly option?: string
  readonly words?: string
  readonly degree?: number
  readonly band?: number
  readonly label?: string
  readonly revealed?: boolean
  readonly revealMs?: number
  readonly predicted?: number
  readonly predictedBand?: number
  readonly round?: number
  /** The members that were switched off. */
  readonly off?: readonly string[]
  readonly timedOut?: boolean
  readonly [more: string]: unknown
}

export interface DeckCategory {
  readonly name: string
  readonly answer: string | null
  readonly row?: string
}

export interface DeckState {
  readonly answers: Readonly<Record<string, string>>
  readonly details: Readonly<Record<string, AnswerDetail>>
  readonly picks: Readonly<Record<string, string>>
  readonly parts: Readonly<Record<string, readonly PartMark[]>>
  readonly categories: Readonly<Record<string, DeckCategory>>
}

export interface AnswerOp {
  readonly kind: 'answer'
  readonly itemId: string
  readonly answer: string | null
  readonly detail?: AnswerDetail | null
}

export type DeckOp =
  | AnswerOp
  | { readonly kind: 'pick'; readonly group: string; readonly itemId: string | null }
  | { readonly kind: 'parts'; readonly itemId: string; readonly parts: readonly PartMark[] }
  | {
      readonly kind: 'category'
      readonly name: string
      readonly answer: string | null
      readonly row?: string
      readonly remove?: boolean
    }

/** One entry of the history that undo walks back. */
export interface DeckStep {
  readonly ops: readonly DeckOp[]
  readonly inverse: readonly DeckOp[]
  /** The side to which the card left. */
  readonly from: Direction | null
  /** Nothing before it can be undone. */
  readonly final?: boolean
  readonly transient?: boolean
  /** Its cards go to the end of the line. */
  readonly requeue?: boolean
}

/** What the functions over a deck's state have to know of the deck. */
export interface DeckRules {
  /** The answers that hold for the whole deck. */
  readonly key: EdgeMap
  readonly more: readonly CardChoice[]
  /** True for every group, or the groups. */
  readonly pickOne?: boolean | readonly string[]
}
