/*
 * Folds made-up peers' answers into a stub host and checks what the card then offers, what the
 * host receives and which peers get settled. One helper builds each case: the stub's answer call
 * records the detail it was handed, while its take-back and its batch change report an error. The
 * tests then compare the shaped card with those records.
 */
import { expect, test } from 'vitest'
import { type PeerAnswer, withPeerAnswers } from './peer-answers'
import type { ProposalSource, WriteOptions } from './source'

const peer = (recipient: string, more: Partial<PeerAnswer> = {}): PeerAnswer => ({
  recipient,
  label: 'Approve',
  value: 'ok',
  sittingId: recipient,
  ...more,
})

const OPTIONS: WriteOptions = { signal: new AbortController().signal, key: 'k' }

function linked(peers: readonly PeerAnswer[]) {
  const sent: unknown[] = []
  const settled: string[] = []
  const source: ProposalSource = {
    status: 'ready',
    answers: [],
    proposals: [{ id: 'c', title: 'T', value: '', answers: [{ id: 'ok', label: 'Approve', words: 'optional' }] }],
    answer: (_, __, detail) => void sent.push(detail),
    takeBack: () => ({ error: 'No' }),
    change: () => ({ error: 'No' }),
  }
  const shaped = withPeerAnswers(source, {
    answersFor: () => peers,
    settle: async (id) => void settled.push(id),
    report: () => undefined,
  })
  return { shaped, sent, settled, card: shaped.proposals[0] }
}

test('two who agree are a suggestion with its words, and both are settled by the answer', async () => {
  const { shaped, sent, settled, card } = linked([peer('Ada'), peer('Ben')])
  expect(card?.recommendation?.label).toBe('2 people: Approve')
  // The stub's choice takes optional words. The suggestion drops that field from the card, and the
  // sentence goes out with the answer instead.
  expect(card?.answers?.[0]?.words).toBeUndefined()
  if (card) await shaped.answer(card, 'ok', null, OPTIONS)
  expect(sent).toEqual([{ words: "Approved on 2 people's suggestion" }])
  // `answer` starts the settling without awaiting it, so it can still be under way here and has to
  // be polled for.
  await expect.poll(() => settled).toEqual(['Ada', 'Ben'])
})

test.for([
  ['who disagree', [peer('Ada'), peer('Ben', { value: 'no' })]],
  ['who must be checked', [peer('Ada', { checkFirst: true })]],
] as const)('those %s only say so', ([, peers]) => {
  const { card } = linked(peers)
  expect([card?.recommendation, card?.fields?.length]).toEqual([undefined, peers.length])
})

test('a refusal of the host is passed on', async () => {
  const { shaped, settled, card } = linked([peer('Ada')])
  if (!card) throw new Error('No card')
  const change = { kind: 'answer', proposal: card, answer: 'ok', detail: null } as const
  expect(await shaped.change?.([change], { ...OPTIONS, keys: {} })).toEqual({ error: 'No' })
  expect(settled).toEqual([])
})
