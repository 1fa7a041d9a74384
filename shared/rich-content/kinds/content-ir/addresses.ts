/*
 * Checks addresses by their shape alone, without reading any record. kindAddressProblem sends a
 * value to the rules of its form: saved shape, table record, slot or relation, and a plain kind
 * only has its slug tested. Within a form, unknown keys are named before bad values.
 * recordAddressProblem builds on this and also asks for a record id, and recordRelationAddress
 * makes a relation of the form that these rules accept.
 */
import { isUuid } from '@quendal/kit/format'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

// A block that shows a record keeps the record's address, never a copy of its values. These rules say whether an address
// is well formed, and which of them is broken, in a sentence for the person who writes it.

type Members = Readonly<Record<string, unknown>>

/**
 * Dots and hyphens are allowed here but not in an entity token: a.b-c_1 is a slug and no token.
 */
const KIND_SLUG = /^[a-z][a-z0-9_.-]*$/
const ENTITY_TOKEN = /^[a-z][a-z0-9_]*$/
const TABLE_KIND = 'table:'
/**
 * Typed as unknown so that includes takes an unchecked value.
 */
const RELATION_KINDS: readonly unknown[] = ['relation', 'platform_record']
const COPY_IN_SLOT = 'A slot keeps a relation, never a copy of the record (snapshot).'

/** The first rule that a kind's address or a value tagged with its kind breaks; nothing when it is well formed. */
export function kindAddressProblem(value: unknown): string | null {
  if (!isRecord(value)) return 'A kind address is an object.'
  // Comes first and looks at nested values too, so a blank kind deep in a list is named before
  // anything about the outer address.
  if (holdsBlankKind(value)) return 'A __kind is named or absent, never blank (rule 31).'
  if (!has(value, KIND_KEY)) {
    const isSaved = has(value, 'kindDefinitionId') || has(value, 'instanceId')
    return isSaved ? savedShapeProblem(value) : 'A kind address names its kind in __kind.'
  }
  const kind = value[KIND_KEY]
  if (typeof kind !== 'string') return 'A __kind is a kind slug.'
  if (kind.startsWith(TABLE_KIND)) return tableRecordProblem(kind, value)
  // Only the tokens in SLOT_FORMS leave for the slot rules. Others, such as record, go on to
  // relationProblem, which wants a record id.
  if (kind === 'relation' && typeof value.token === 'string') {
    const token = Object.keys(SLOT_FORMS).find((form): form is SlotToken => form === value.token)
    if (token) return slotProblem(token, value)
  }
  // Must stand before the slug test: relation and platform_record are slugs themselves and would
  // pass there with their members unchecked.
  if (RELATION_KINDS.includes(kind)) return relationProblem(value)
  return KIND_SLUG.test(kind) ? null : `${kind} is not a kind slug.`
}

/** As above; the caller's sentence when the value is well formed but points at no record. */
export function recordAddressProblem(value: unknown, sentence: string): string | null {
  const problem = kindAddressProblem(value)
  if (problem || !isRecord(value)) return problem
  const kind = value[KIND_KEY]
  const isAddress = RELATION_KINDS.includes(kind) || (typeof kind === 'string' && kind.startsWith(TABLE_KIND))
  // A run without _record_id is well formed, yet it ends here with the caller's sentence.
  return isAddress && isUuid(recordIdOf(value)) ? null : sentence
}

export const tableRecordAddressProblem = (value: unknown): string | null =>
  recordAddressProblem(value, 'A Rivoro kind block keeps an address (a relation or a table record), never a copy.')

/**
 * The record id is trimmed but not checked, so a bad one shows up only in the rules above. A table
 * id that is no id is left out.
 */
export function recordRelationAddress(recordId: string, tableId?: string | null) {
  const table = tableId?.trim()
  return {
    [KIND_KEY]: 'relation',
    token: 'record',
    _record_id: recordId.trim(),
    ...(isUuid(table) && { table_id: table }),
  } as const
}

function savedShapeProblem(value: Members): string | null {
  const odd = keyOutside(value, ['kindDefinitionId', 'instanceId', 'kind', 'title'])
  if (odd !== undefined) {
    return `A saved-shape address holds kindDefinitionId, instanceId, kind and title only, not ${odd}.`
  }
  if (!isUuid(value.kindDefinitionId) || !isUuid(value.instanceId)) {
    return 'A saved-shape address names its kindDefinitionId and instanceId as ids.'
  }
  return isAbsentOrWords(value.kind) ? null : 'A saved-shape address names its kind, or leaves it out.'
}

function tableRecordProblem(kind: string, value: Members): string | null {
  if (!isUuid(kind.slice(TABLE_KIND.length))) return 'A table kind is table:<the table id>.'
  const odd = keyOutside(value, [KIND_KEY, '_record_id', 'label'])
  if (odd !== undefined) {
    return `A table record address holds its record id and a label only, not ${odd}: the values are read live.`
  }
  return isUuid(value._record_id) ? null : 'A table record address names the record by its id (_record_id).'
}

/**
 * The sentence in holds has no full stop, because slotProblem appends the odd key to it. problemOf
 * gives false when nothing is wrong, so that checks can be chained with ||.
 */
interface SlotForm {
  readonly keys: readonly string[]
  readonly holds: string
  readonly problemOf: (value: Members) => string | false
}

/** Relations that point at something else than a record. */
const SLOT_FORMS = {
  run: {
    keys: ['_record_id', 'node'],
    holds: 'A run address holds _record_id, node and label only',
    // Only undefined counts as left out: an id of null is a problem.
    problemOf: ({ _record_id: id, node }) =>
      (id !== undefined &&
        !isUuid(id) &&
        'A run address names the run by its id (_record_id), or leaves it out for the run the page shows.') ||
      (!isAbsentOrWords(node) && 'A run address names its node, or leaves it out.'),
  },
  operation: {
    keys: ['_record_id'],
    holds: 'An operation address holds _record_id and label only',
    problemOf: ({ _record_id: id }) =>
      !isUuid(id) && 'An operation address names the operation by its id (_record_id).',
  },
  page_value: {
    keys: ['name'],
    holds: 'A page value address holds name and label only',
    problemOf: ({ name }) => !isWords(name) && 'A page value address names the value (name).',
  },
} satisfies Record<string, SlotForm>

type SlotToken = keyof typeof SLOT_FORMS

function slotProblem(token: SlotToken, value: Members): string | null {
  const form: SlotForm = SLOT_FORMS[token]
  const odd = keyOutside(value, [KIND_KEY, 'token', 'label', ...form.keys])
  if (odd !== undefined) return odd === 'snapshot' ? COPY_IN_SLOT : `${form.holds}, not ${odd}.`
  // A false from problemOf falls through to the label, which is checked last.
  return form.problemOf(value) || labelProblem(value)
}

/**
 * The key record_id is let through for both relation kinds, but recordIdOf reads it for
 * platform_record alone. A relation with only record_id therefore fails on its missing id and not
 * on an odd key.
 */
function relationProblem(value: Members): string | null {
  const odd = keyOutside(value, [KIND_KEY, '_record_id', 'record_id', 'token', 'table_id', 'label'])
  if (odd !== undefined) {
    return odd === 'snapshot'
      ? COPY_IN_SLOT
      : `A relation holds _record_id, token, table_id and label only, not ${odd}.`
  }
  if (!isUuid(recordIdOf(value))) return 'A relation names the record it points at by its id (_record_id).'
  const { token, table_id: table } = value
  if (token !== undefined && !(typeof token === 'string' && ENTITY_TOKEN.test(token))) {
    return 'A relation\'s token is "record" or an entity token.'
  }
  if (table != null && !isUuid(table)) return "A relation's table_id is a table id."
  return labelProblem(value)
}

/**
 * More lenient than isWords: null and an empty label both pass.
 */
const labelProblem = ({ label }: Members) =>
  label == null || typeof label === 'string' ? null : "A relation's label is words."

/** Platform records may name their record by an older key. */
function recordIdOf(value: Members): unknown {
  return value._record_id ?? (value[KIND_KEY] === 'platform_record' ? value.record_id : undefined)
}

/**
 * Walks objects and arrays with a stack of its own, so depth costs no call stack, and seen ends
 * the walk on values that contain themselves. Only the empty string counts as blank; a space is
 * left to the slug test.
 */
function holdsBlankKind(value: object): boolean {
  const open: unknown[] = [value]
  const seen = new Set<unknown>()
  while (open.length > 0) {
    const next = open.pop()
    if (typeof next !== 'object' || next === null || seen.has(next)) continue
    seen.add(next)
    if (isRecord(next) && has(next, KIND_KEY) && next[KIND_KEY] === '') return true
    for (const member of Object.values(next)) open.push(member)
  }
  return false
}

const has = (value: Members, key: string) => Object.hasOwn(value, key)
/**
 * Gives the first unknown key in the object's own order, so one odd key is named at a time.
 */
const keyOutside = (value: Members, known: readonly string[]) => Object.keys(value).find((key) => !known.includes(key))
const isWords = (value: unknown) => typeof value === 'string' && value.trim() !== ''
/**
 * Null is not absent here: a node or kind of null is a problem.
 */
const isAbsentOrWords = (value: unknown) => value === undefined || isWords(value)
