// What other people have already answered, folded into a source as a suggestion.
import type { AnswerDetail, Choice, Proposal } from '@quendal/design-system/deck-rules/records'
import { errorOfResult } from './proposal-writes'
import { isNotGiven, type ManyResult, type ProposalSource, type WriteResult } from './source'

export interface PeerAnswer {
  readonly recipient: string
  readonly label: string
  /** The id of a choice, or of one of a choice's options. */
  readonly value: string
  readonly changed?: string
  /** The answer must not be offered as a suggestion. */
  readonly checkFirst?: boolean
  readonly sittingId: string
}

export interface PeerAnswers {
  /**
   * Asked again at each use, so the peers settled after an answer are those listed at that moment,
   * not those the card was drawn with.
   */
  answersFor(cardId: string): readonly PeerAnswer[]
  /** Marks an answer as dealt with. */
  settle(sittingId: string, cardId: string): Promise<unknown>
  report(error: unknown): void
}

/**
 * Adds just a "d" after a final e: "Approve" from Ada gives "Approved on Ada's suggestion", and
 * "Reject" gives "Rejected on Ada's suggestion".
 */
const suggestionWords = (label: string, who: string): string =>
  `${label.trim()}${/e$/i.test(label.trim()) ? 'd' : 'ed'} on ${who}'s suggestion`

const peersLabel = (peers: readonly PeerAnswer[]): string =>
  peers.length === 1 && peers[0] ? peers[0].recipient : `${peers.length} people`

const hasValue = (choice: Choice, value: string) =>
  choice.id === value || choice.options?.some((option) => option.id === value) === true

/**
 * Puts each peer's answer on the card as a field, and adds a recommendation if they all gave the
 * same value, none must be checked first, and a choice or option carries that value. Without peers
 * the same proposal object comes back.
 */
function withPeerSuggestion(proposal: Proposal, peers: readonly PeerAnswer[], fallback: readonly Choice[] = []) {
  const [first] = peers
  if (!first) return proposal
  const said = peers.map(({ recipient, label, changed }) => ({
    label: `${recipient} said`,
    value: changed ? `${label} (${changed})` : label,
  }))
  const withFields = { ...proposal, fields: [...(proposal.fields ?? []), ...said] }
  const answers = proposal.answers ?? fallback
  const agree = peers.every(({ value, checkFirst }) => value === first.value && !checkFirst)
  const suggested = agree ? answers.find((choice) => hasValue(choice, first.value)) : undefined
  if (!suggested) return withFields

  // `words` is taken off the choice and put back just when it is required, then with a sentence to
  // start from. Optional words are filled in by `withWords` at sending.
  const { words, ...choice } = suggested
  const who = peersLabel(peers)
  const offered: Choice = {
    ...choice,
    ...(words === 'required' && { words, wordsStart: suggestionWords(first.label, who) }),
    ...(suggested.id !== first.value && { optionChosen: first.value }),
  }
  return {
    ...withFields,
    answers: answers.map((other) => (other === suggested ? offered : other)),
    recommendation: {
      answer: suggested.id,
      label: `${who}: ${first.label}`,
      ...(proposal.recommendation?.reason && { reason: proposal.recommendation.reason }),
    },
  }
}

export function withPeerAnswers(source: ProposalSource, links: PeerAnswers | undefined): ProposalSource {
  const peersOf = (id: string) => links?.answersFor(id) ?? []
  // Without peers the very same source goes back, so a reader that compares sources by identity
  // sees no change.
  if (!links || source.proposals.every(({ id }) => peersOf(id).length === 0)) return source
  // Called below as bare functions, so a host's versions must not rely on `this`.
  const { answer, answerMany, change } = source

  const settle = (cardId: string) => {
    for (const { sittingId } of peersOf(cardId)) {
      // Starting inside `then` sends a plain throw of `links.settle` to `report` too, not just a
      // rejection.
      Promise.resolve()
        .then(() => links.settle(sittingId, cardId))
        .catch((error: unknown) => links.report(error))
    }
  }
  const withWords = (proposal: Proposal, value: string, detail: AnswerDetail | null): AnswerDetail | null => {
    const peers = peersOf(proposal.id)
    // The card handed in may be the shaped one, whose optional `words` are gone, so the choice is
    // looked up by id in the unshaped source.
    const own = source.proposals.find(({ id }) => id === proposal.id)?.answers ?? source.answers
    // A peer may have named an option: for the answer "ok" with option "b", peers who said "ok"
    // and peers who said "b" both count.
    const isTheirs = peers.length > 0 && peers.every((peer) => [value, detail?.option].includes(peer.value))
    const takesWords = own.find(({ id }) => id === value)?.words === 'optional'
    if (!isTheirs || !takesWords || detail?.words || !peers[0]) return detail
    return { ...detail, words: suggestionWords(peers[0].label, peersLabel(peers)) }
  }

  return {
    ...source,
    proposals: source.proposals.map((proposal) => withPeerSuggestion(proposal, peersOf(proposal.id), source.answers)),
    async answer(proposal, value, detail, options): Promise<WriteResult> {
      const result = await answer(proposal, value, withWords(proposal, value, detail), options)
      // An answer that the host declined or failed leaves the peers' answers open.
      if (!isNotGiven(result) && !errorOfResult(result)) settle(proposal.id)
      return result
    },
    ...(answerMany && {
      async answerMany(proposals, value, options) {
        const result = await answerMany(proposals, value, options)
        if (errorOfResult(result)) return result
        const { refused = [], notGiven = [] } = (result ?? {}) as ManyResult
        // Cards that the host left out stay open while the rest of the batch is settled.
        for (const { id } of proposals) if (!refused.includes(id) && !notGiven.includes(id)) settle(id)
        return result
      },
    }),
    ...(change && {
      async change(changes, options) {
        const result = await change(changes, options)
        if (errorOfResult(result)) return result
        for (const record of changes) if (record.kind === 'answer') settle(record.proposal.id)
        return result
      },
    }),
  }
}
