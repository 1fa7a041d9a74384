/*
 * Turns a host's rows and callbacks into the source that a deck reads. Rows are mapped to cards,
 * and each card's id is linked back to its row, so that the deck can speak of cards while the host
 * is called with its own rows. The host's write and notice callbacks are read through a latest ref
 * when they are called, so new functions alone do not rebuild the source. Changed rows, keys or
 * status do rebuild it. The person's place is kept in local storage under the resume key, and the
 * finished source passes through withPeerAnswers together with the links.
 */
import type { AnswerDetail, Choice, Proposal } from '@quendal/design-system/deck-rules/records'
import { useLatestRef } from '@quendal/design-system/layers'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage } from '@quendal/kit/page-storage'
import { useMemo, useState } from 'react'
import { type PeerAnswers, withPeerAnswers } from './peer-answers'
import type { ProposalSource, WriteOptions, WriteResult } from './source'

const GONE = 'This card is no longer in the list.'
const RESUME_KEY = 'orvek.answer-deck.resume.'

export interface AnswerDeckSourceOptions<Row> {
  readonly rows: readonly Row[]
  map(row: Row): Proposal
  /** The card of the same row is made again only when this changes. */
  cardKey?(row: Row): string
  answeredOf?(row: Row): string | null | undefined
  readonly answers?: readonly Choice[]
  answer(
    row: Row,
    answer: string,
    detail: AnswerDetail | null,
    options: WriteOptions,
  ): WriteResult | Promise<WriteResult>
  takeBack?(row: Row, answer: string, options: WriteOptions): unknown
  given?(row: Row, answer: string | null, detail: AnswerDetail | null): void
  retry?(): unknown
  readonly status?: ProposalSource['status']
  readonly error?: unknown
  readonly dealKey?: unknown
  readonly final?: boolean
  readonly irreversible?: boolean
  /** Names the place at which the person goes on next time. */
  readonly resumeKey?: string
  onCurrent?(card: Proposal | null): void
  readonly links?: PeerAnswers
}

interface MadeCard {
  readonly key: string
  readonly card: Proposal
}

/** The cards of a host's rows. A row keeps its card, and a card that has left the rows still finds its row. */
class RowCards<Row> {
  /**
   * Keyed by the row object itself: a host that builds new row objects gets new cards, even when
   * their content is equal.
   */
  readonly #made = new WeakMap<object, MadeCard>()
  /**
   * Entries are added or replaced but not removed, so a late answer or take-back still finds the
   * row of a card that has left.
   */
  readonly #rows = new Map<string, Row>()

  cardOf(row: Row, key: string, map: (row: Row) => Proposal): Proposal {
    // A WeakMap refuses keys such as strings and numbers, so a row of that kind is mapped anew on
    // each call.
    if (typeof row !== 'object' || row === null) return map(row)
    const before = this.#made.get(row)
    if (before?.key === key) return before.card
    const card = map(row)
    this.#made.set(row, { key, card })
    return card
  }

  link(id: string, row: Row): void {
    this.#rows.set(id, row)
  }

  has = (id: string): boolean => this.#rows.has(id)

  rowOf(id: string): Row {
    // Asks has() and not for an undefined result, because a row may itself be undefined.
    if (!this.#rows.has(id)) throw new Error(GONE)
    return this.#rows.get(id) as Row
  }
}

const readResumePoint = (key: string | undefined): string | null =>
  key === undefined ? null : (nullIfThrown(() => pageStorage('localStorage')?.getItem(RESUME_KEY + key)) ?? null)

/** Without storage nothing is remembered, and the deck starts at its first card. */
function keepResumePoint(key: string, card: Proposal | null): void {
  nullIfThrown(() => {
    const storage = pageStorage('localStorage')
    if (card) storage?.setItem(RESUME_KEY + key, card.id)
    else storage?.removeItem(RESUME_KEY + key)
  })
}

/** The source of an answer deck over a host's own rows. */
export function useAnswerDeckSource<Row>(options: AnswerDeckSourceOptions<Row>): ProposalSource {
  const latest = useLatestRef(options)
  // State and not a memo, which React may drop: losing this object would lose the links of cards
  // already dealt.
  const [cards] = useState(() => new RowCards<Row>())
  const { rows, answeredOf, cardKey, status = 'ready', error, dealKey, final, irreversible, resumeKey, links } = options
  // Read once per key, so the places written while the person goes on do not move the starting
  // point under them.
  const resumeAt = useMemo(() => readResumePoint(resumeKey), [resumeKey])
  // Whether a callback exists shapes the source object, so its coming or going rebuilds the
  // source, while a mere change of function does not.
  const has = {
    takeBack: options.takeBack !== undefined,
    retry: options.retry !== undefined,
    onCurrent: options.onCurrent !== undefined,
    given: options.given !== undefined,
  }

  // One string lets the memo compare keys by content. The separator keeps the keys 'ab', 'c' apart
  // from 'a', 'bc'.
  const keys = cardKey ? rows.map((row) => cardKey(row)).join('\0') : ''
  // biome-ignore lint/correctness/useExhaustiveDependencies: the rows' content changes with their keys.
  const proposals = useMemo(
    () =>
      rows.map((row) => {
        const card = cards.cardOf(row, cardKey?.(row) ?? '', options.map)
        cards.link(card.id, row)
        return card
      }),
    [rows, keys, cards],
  )
  const answered = useMemo(
    () =>
      answeredOf &&
      Object.fromEntries(
        rows.flatMap((row, at) => {
          // A null or undefined answer leaves the row out. The function should keep its identity
          // between renders, as a new one makes a new record and with it a new source.
          const answer = answeredOf(row)
          return answer == null || !proposals[at] ? [] : [[proposals[at].id, answer]]
        }),
      ),
    [rows, proposals, answeredOf],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: the rest of the options is read when it is called.
  const source = useMemo((): ProposalSource => {
    const { answers = [] } = options
    return {
      status,
      error,
      proposals,
      answers,
      ...(dealKey !== undefined && { dealKey }),
      ...(answered && { answered }),
      // Being async, it turns the throw of rowOf for an unknown id into a rejected promise.
      answer: async ({ id }, answer, detail, options) =>
        latest.current.answer(cards.rowOf(id), answer, detail, options),
      ...(has.given && {
        given: ({ id }, answer, detail) => {
          // An unknown id is passed over here, where answer and takeBack would fail.
          if (cards.has(id)) latest.current.given?.(cards.rowOf(id), answer, detail)
        },
      }),
      ...(has.takeBack && {
        takeBack: async ({ id }, answer, options) => latest.current.takeBack?.(cards.rowOf(id), answer, options),
      }),
      ...(has.retry && { retry: () => latest.current.retry?.() }),
      ...(final === true && { final }),
      ...(irreversible === true && { irreversible }),
      ...(resumeKey !== undefined && { resumeAt }),
      ...((resumeKey !== undefined || has.onCurrent) && {
        onCurrent: (card) => {
          if (resumeKey !== undefined) keepResumePoint(resumeKey, card)
          latest.current.onCurrent?.(card)
        },
      }),
    }
  }, [
    status,
    error,
    proposals,
    dealKey,
    answered,
    final,
    irreversible,
    resumeKey,
    resumeAt,
    has.takeBack,
    has.retry,
    has.onCurrent,
    has.given,
    latest,
    cards,
  ])
  return useMemo(() => withPeerAnswers(source, links), [source, links])
}
