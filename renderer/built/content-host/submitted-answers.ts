// What people submit in a form of an answer goes to the agent with their next message in that conversation.

import type { JobsChannel } from '@quendal/applets/contract'
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { pageStorage, storedJson } from '@quendal/kit/page-storage'
import { isRecord } from '@quendal/kit/unknown-value'
import { artifactBlockChipsSlot } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { blockStateHash } from '@quendal/rich-content/blocks/state'

interface Answered {
  readonly question: string
  readonly answer: string
}

/** What a form's view says of its stored state, by the option `remark` of `useArtifactBlockState`. */
export interface AnswersRemark {
  readonly kind: 'answers'
  readonly target: {
    readonly conversationId: string
    readonly messageId: string | null
    readonly blockIndex: number | null
  }
  readonly title: string | null
  readonly answers: readonly Answered[]
}

const SENT = 'orvek:client:sent-answers'
const MOST_SENT = 500

/**
 * Submitted answers that the agents haven't been sent, by conversation and form. They are dropped when another person
 * signs in.
 */
const waiting = new Map<string, Map<string, AnswersRemark>>()
onPersonChange(() => waiting.clear())

const formOf = ({ target }: AnswersRemark) => `${target.messageId}:${target.blockIndex}`
const hashOf = (remark: AnswersRemark) => blockStateHash([formOf(remark), remark.answers])

function sentHashes(): readonly unknown[] {
  const stored = storedJson(pageStorage('localStorage'), SENT)
  return Array.isArray(stored) ? stored : []
}

/** A form tells of its answers again whenever it is read, as after a reload. */
function rememberSent(remarks: readonly AnswersRemark[]): void {
  const hashes = [...sentHashes(), ...remarks.map(hashOf)].slice(-MOST_SENT)
  try {
    pageStorage('localStorage')?.setItem(SENT, JSON.stringify(hashes))
  } catch {
    // A full storage only means that the agent may hear the answers twice.
  }
}

function takeRow({ row, options }: { row: unknown; options: Readonly<Record<string, unknown>> }): void {
  const state = isRecord(row) ? row.state : undefined
  if (!isRecord(state) || typeof options.remark !== 'function') return
  const remark = options.remark(state) as AnswersRemark | null | undefined
  if (remark?.kind !== 'answers' || sentHashes().includes(hashOf(remark))) return
  const { conversationId } = remark.target
  const ofConversation = waiting.get(conversationId) ?? new Map<string, AnswersRemark>()
  waiting.set(conversationId, ofConversation.set(formOf(remark), remark))
}

/** From then on, answers that are submitted in forms wait for the next message. */
export function collectSubmittedAnswers(): () => void {
  const slot = artifactBlockChipsSlot()
  slot.sink = takeRow
  return () => {
    if (slot.sink === takeRow) slot.sink = null
  }
}

const wordsOf = ({ title, answers }: AnswersRemark): string =>
  [
    title ? `My answers to “${title}”:` : 'My answers:',
    ...answers.map(({ question, answer }) => `- ${question}: ${answer}`),
  ].join('\n')

/** The client of the agents, which adds the waiting answers to what a person writes next. */
export function withSubmittedAnswers<Client extends Pick<JobsChannel, 'continue'>>(agents: Client): Client {
  return {
    ...agents,
    async continue(ref, turn, sending) {
      const ofConversation = waiting.get(ref.conversationId)
      const remarks = [...(ofConversation?.values() ?? [])]
      // A message that is answered again keeps its words.
      if (remarks.length === 0 || turn.retry) return agents.continue(ref, turn, sending)
      const userInput = [turn.userInput, ...remarks.map(wordsOf)].join('\n\n')
      const answer = await agents.continue(ref, { ...turn, userInput }, sending)
      if (answer.ok) {
        rememberSent(remarks)
        // A form that was submitted again meanwhile has another remark, which waits for the next message.
        for (const remark of remarks)
          if (ofConversation?.get(formOf(remark)) === remark) ofConversation.delete(formOf(remark))
      }
      return answer
    },
  } satisfies Pick<JobsChannel, 'continue'> & Client
}
