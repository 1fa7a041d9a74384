// Carries out what an agent proposes in an answer, once a person has pressed for it.
import type { ApplyRequest, ConfirmAnswer, DirectiveHost } from '@quendal/agents-ui/directives'
import { recordIdOf } from '@quendal/agents-ui/directives/apply'
import { type DirectiveItem, parseDirectiveKind } from '@quendal/content-ir/directives'
import { getOrMake } from '@quendal/data/remember'
import { isUnanswered, MAY_BE_SAVED } from '@quendal/data/wire/lost-write'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { sha256Of } from '@quendal/kit/sha-256'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import { signalOfPerson } from '@quendal/rich-content/blocks/state/person'
import type { ActionRunner } from '../../applets/host/ports'
import { isProposedNoun } from './records'

const VERBS: Readonly<Record<string, string>> = { create: 'Create', update: 'Change', delete: 'Delete' }

interface Change {
  readonly verb: string
  readonly noun: string
  /** Such as "task.create". */
  readonly action: string
}

/** What a directive changes; nothing for one that nobody here can carry out. */
export function changeOf(directive: string): Change | undefined {
  const { directiveClass = '', noun = '' } = parseDirectiveKind(directive) ?? {}
  const verb = Object.hasOwn(VERBS, directiveClass) ? VERBS[directiveClass] : undefined
  return verb && isProposedNoun(noun) ? { verb, noun, action: `${noun}.${directiveClass}` } : undefined
}

export const carriesOut = (directive: string): boolean => changeOf(directive) !== undefined

/**
 * What is sent of an item: no more than its card has shown. Cards show no organization, name a record by its `id` alone, and show
 * nothing else of a deletion. What is new has no `id` yet: by one, an answer could name a record to be written over.
 */
export function inputOf({ verb, noun }: Change, item: DirectiveItem): DirectiveItem {
  const given = withoutUnseenTexts(item)
  const isNamed = verb !== 'Create' && recordIdOf(given) !== null
  const unseen = ['__kind', 'organization_id', `${noun}_id`, ...(isNamed ? [] : ['id'])]
  return Object.fromEntries(
    Object.entries(given).filter(([name]) => !unseen.includes(name) && (verb !== 'Delete' || name === 'id')),
  )
}

/** Whoever reads that nothing was done would do it by hand, and have it twice. */
export const explainLostAnswer: NonNullable<DirectiveHost['explainFailure']> = ({ raw }) =>
  raw === MAY_BE_SAVED ? { what: MAY_BE_SAVED, next: 'Try again: it happens only once.' } : null

interface CarryOutOptions {
  /** Names the answer that proposes. A later one in the same conversation may mean the same anew, such as this week's report. */
  readonly answer?: string | undefined
  /** Two requests with one key happen once. */
  readonly actions: ActionRunner
  /** The values of the record before the change; null when they can't be had. */
  valuesOf(noun: string, id: string): Promise<Readonly<Record<string, unknown>> | null>
}

export function carryOutWith({ answer, actions, valuesOf }: CarryOutOptions): NonNullable<DirectiveHost['confirm']> {
  /** Of the directives that people have had run again, the latest time, by their contents. */
  const again = new Map<string, string>()
  /** The same of those that change records, until all of it is done. */
  const unfinished = new Map<string, string>()

  return async function carryOut({ __kind, items, conversationId, force }: ApplyRequest): Promise<ConfirmAnswer> {
    const change = changeOf(__kind)
    if (!change) throw new Error("This app can't apply such a change.")
    const { verb, noun, action } = change
    const person = signalOfPerson()
    const contents = JSON.stringify([__kind, items, conversationId])
    if (force) again.set(contents, crypto.randomUUID())
    // A later answer may propose the same change anew, once the record has become another one. To make it twice does no harm.
    const time = verb === 'Change' ? getOrMake(unfinished, contents, () => crypto.randomUUID()) : again.get(contents)

    const records: { noun: string; id: string }[] = []
    const before: (Readonly<Record<string, unknown>> | null)[] = []
    let applied = 0
    let message: string | undefined
    for (const [index, item] of items.entries()) {
      const input = inputOf(change, item)
      const target = textFieldOf(input, 'id')
      before.push(verb === 'Change' ? await valuesOf(noun, target) : null)
      person.throwIfAborted()
      // Made of what is proposed and where, so that neither a lost answer nor a reload has it happen twice.
      const place = [conversationId, answer ?? null]
      const idempotencyKey = await sha256Of(JSON.stringify([__kind, item, index, ...place, time ?? null]))
      try {
        const result = await actions.run({ name: action, input, by: 'person', idempotencyKey })
        if (result.status === 'applied') {
          applied += 1
          records.push({ noun, id: textFieldOf(result.output, 'id') || target })
        } else message ??= result.message
      } catch (failure) {
        // Nobody answers, so the rest would fail as well.
        message ??= isUnanswered(failure) ? MAY_BE_SAVED : peopleErrorSentence(failure)
        break
      }
    }
    if (applied === items.length) unfinished.delete(contents)
    return { applied, failed: items.length - applied, message, records, before }
  }
}
