import { onPersonChange } from '@quendal/auth/custody'
import { globalSlot } from '@quendal/kit/global-slot'
import { ageOf } from '@quendal/kit/time-since'
import { onRecordsReset, type RecordsClient, type RecordsResult } from '@quendal/records'

interface SharedAnswer {
  readonly at: number
  readonly epoch: number
  readonly answer: Promise<RecordsResult<unknown>>
}

const OPTIONS_KEPT_MS = 10_000

/** What stood before the epoch rose may have changed, or was read for somebody else. */
const shared = () =>
  globalSlot('quendal.records-ui.shared-answers', () => {
    const state = { epoch: 0, sources: new WeakMap<object, Map<string, Map<string, SharedAnswer>>>() }
    const forget = () => {
      state.epoch++
    }
    onRecordsReset(forget)
    onPersonChange(forget)
    return state
  })

function answersFor(client: RecordsClient): Map<string, SharedAnswer> {
  const { dataSource, actor } = client.config
  const { sources } = shared()
  const scope = actor ? dataSource : client
  const actors = sources.get(scope) ?? new Map<string, Map<string, SharedAnswer>>()
  sources.set(scope, actors)
  const key = [actor?.actor, actor?.user_id, actor?.on_behalf_of].map((part) => part ?? '-').join('|')
  const answers = actors.get(key) ?? new Map<string, SharedAnswer>()
  actors.set(key, answers)
  return answers
}

/** Asks once for all who want to know within `keptMs`. Failures are not kept. */
export function sharedAnswer<Data>(
  client: RecordsClient,
  key: string,
  ask: () => Promise<RecordsResult<Data>>,
  keptMs: number,
): Promise<RecordsResult<Data>> {
  const answers = answersFor(client)
  const { epoch } = shared()
  const known = answers.get(key)
  if (known?.epoch === epoch && (keptMs <= 0 || ageOf(known.at) < keptMs)) {
    return known.answer as Promise<RecordsResult<Data>>
  }
  const answer = ask()
  const own = { at: Date.now(), epoch, answer }
  answers.set(key, own)
  const drop = () => void (answers.get(key) === own && answers.delete(key))
  answer.then(({ ok }) => (ok && keptMs > 0) || drop(), drop)
  return answer
}

export const sharedFieldOptions = (client: RecordsClient, fieldId: string) =>
  sharedAnswer(client, `field_options:${fieldId}`, () => client.fieldOptions({ field_id: fieldId }), OPTIONS_KEPT_MS)
