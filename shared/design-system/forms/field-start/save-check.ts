import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { shortened } from '@quendal/kit/whole-characters'

/** What a person typed stays within reach for this long. */
const OFFER_MS = 600_000
const LONGEST_SHOWN = 80

type SameValue = (one: unknown, other: unknown) => boolean

export const isSameValue: SameValue = (one, other) =>
  Object.is(one, other) || JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

export const noticeIdOf = (id: string): string => `field-newer:${id}`

export function shownValue(value: unknown): string {
  const text = typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value)
  return shortened(text, LONGEST_SHOWN)
}

export type FieldDecision<Value> =
  { readonly kind: 'unchanged' | 'save' } | { readonly kind: 'newer'; readonly newer: Value }

export function decideSave<Value>(
  { started, current, mine }: { readonly started: Value; readonly current: Value; readonly mine: Value },
  same = isSameValue,
): FieldDecision<Value> {
  if (same(mine, current)) return { kind: 'unchanged' }
  return same(current, started) ? { kind: 'save' } : { kind: 'newer', newer: current }
}

export interface SaveCheck<Value> {
  readonly id: string
  /** What the field held when editing began. */
  readonly started: Value
  readonly current: Value
  readonly mine: Value
  readonly same?: SameValue
  /** Reads what is stored, which may be newer than what the screen holds. */
  readNow?(): Promise<Value | undefined>
  write(value: Value, force: boolean): unknown
  takeNewer?(newer: Value): unknown
}

/** Saves what a person typed, unless the value has changed elsewhere meanwhile: then they choose. */
export async function saveFromStart<Value>(check: SaveCheck<Value>): Promise<'unchanged' | 'saved' | 'offered'> {
  const { mine, same, readNow, write } = check
  let decision: FieldDecision<Value> = decideSave(check, same)
  if (decision.kind === 'save' && readNow) {
    try {
      const stored = await readNow()
      if (stored !== undefined) decision = decideSave({ ...check, current: stored }, same)
    } catch (error) {
      console.error("field-start: the save's own read failed; saving over the value this screen holds", error)
    }
  }
  if (decision.kind === 'newer') {
    offerChoice(check, decision.newer)
    return 'offered'
  }
  if (decision.kind === 'unchanged') return 'unchanged'
  await write(mine, false)
  return 'saved'
}

function offerChoice<Value>(check: SaveCheck<Value>, newer: Value): void {
  const { id, mine, takeNewer } = check
  toast.warning('Changed elsewhere', {
    id: noticeIdOf(id),
    description: `Newer: ${inQuotes(shownValue(newer))} · Yours: ${inQuotes(shownValue(mine))}`,
    duration: OFFER_MS,
    action: { label: 'Keep mine', onClick: () => keepMine({ ...check, started: newer, current: newer }) },
    cancel: { label: 'Use newer', onClick: () => takeNewer?.(newer) },
  })
}

/** Asks once more where the value has changed since the notice came up, which may be long ago. */
async function keepMine<Value>(check: SaveCheck<Value>): Promise<void> {
  try {
    await saveFromStart({ ...check, write: (value) => check.write(value, true) })
  } catch (error) {
    console.error('field-start: "Keep mine" did not save', error)
    await offerAgain(check, error)
  }
}

/** Tells of a save that failed after its field had closed, and keeps what was typed within reach. */
export async function offerAgain<Value>(check: SaveCheck<Value>, error: unknown): Promise<void> {
  const { errorSentenceOf, FALLBACK_ERROR_SENTENCE } = await import('@quendal/kit/error-sentences')
  toast.error('Not saved', {
    id: noticeIdOf(check.id),
    description: `${errorSentenceOf(error) ?? FALLBACK_ERROR_SENTENCE} Yours: ${inQuotes(shownValue(check.mine))}`,
    duration: OFFER_MS,
    action: { label: 'Keep mine', onClick: () => keepMine(check) },
  })
}
