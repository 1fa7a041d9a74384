import { readPageBindings } from '@quendal/backend/page-bindings'
import { globalSlot } from '@quendal/kit/global-slot'
import { tellEach } from '@quendal/kit/listeners'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, jsonOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'

/** What a person has decided about the inputs of a mandate. */
export interface InputChoice {
  /** The variables that the choice was made about. */
  readonly subject: ServerRecord
  readonly withheld: readonly string[]
  /** Typed by hand, by the name of the input. */
  readonly manual: ServerRecord
  readonly unconfirmed?: unknown
}

export interface MandateInputChoices {
  /** By the key of the mandate. */
  readonly choices: Map<string, InputChoice>
  readonly listeners: Set<() => void>
  revision: number
  readonly owner: { person: string | null; organization: string | null; session: boolean | null }
}

const registry = () =>
  globalSlot<MandateInputChoices>('quendal.api.mandate-input-choices.binding', () => ({
    choices: new Map(),
    listeners: new Set(),
    revision: 0,
    owner: { person: null, organization: null, session: null },
  }))

const differ = (before: string | null, now: string | null) => before !== null && now !== null && before !== now

/** The page's choices. They go when the person, the organization or the sign-in has changed since they were last read. */
export function mandateInputChoices(): MandateInputChoices {
  const held = registry()
  const { owner, choices, listeners } = held
  const { person, organization, isSignedIn } = readPageBindings()
  const hasSignedOut = owner.session === true && isSignedIn === false
  const hasChanged = differ(owner.person, person) || differ(owner.organization, organization) || hasSignedOut
  owner.person = person ?? owner.person
  owner.organization = organization ?? owner.organization
  owner.session = isSignedIn ?? owner.session
  if (!hasChanged) return held

  if (isSignedIn === false) Object.assign(owner, { person: null, organization: null })
  if (choices.size > 0) {
    choices.clear()
    held.revision += 1
    const complaint = 'intelligence: a listener of the mandate input choices threw; the others were still told'
    queueMicrotask(() => tellEach(listeners, complaint, (listener) => listener()))
  }
  return held
}

function isAbout(subject: ServerRecord, variables: ServerRecord): boolean {
  return Object.entries(subject).every(([name, value]) => jsonOf(ownValue(variables, name)) === jsonOf(value))
}

/** The body of a mandate run with what the person has decided about its inputs. */
export function withInputChoices(mandateKey: string, body: ServerRecord): ServerRecord {
  const choice = 'input_choices' in body ? undefined : mandateInputChoices().choices.get(mandateKey)
  if (!choice) return body
  const { subject, withheld, unconfirmed } = choice
  const hasManual = Object.keys(choice.manual).length > 0
  const isSame = isAbout(subject, isRecord(body.variables) ? body.variables : {})
  if (hasManual && !isSame) {
    const what = `values typed by hand for ${jsonOf(subject)} were not sent: this run is about another subject.`
    console.warn(`[mandate-input-choices] "${mandateKey}": ${what}`)
  }
  const manual = isSame ? { ...choice.manual } : {}
  if (withheld.length === 0 && Object.keys(manual).length === 0 && unconfirmed === undefined) return body
  return {
    ...body,
    input_choices: { withheld: [...withheld], manual, ...(unconfirmed !== undefined && { unconfirmed }) },
  }
}
