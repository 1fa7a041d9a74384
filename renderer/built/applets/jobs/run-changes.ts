// Which records a run was to change, and which it did.
import { listOf } from '@quendal/data/stored-values'
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

type Members = Readonly<Record<string, unknown>>

interface MadeRecord {
  readonly recordType: string
  readonly recordId: string
  readonly label: string | null
  readonly operation: string | null
}

interface ExpectedChange {
  readonly recordType: string
  readonly recordTypeLabel: string | null
  readonly kind: string | null
  readonly operations: readonly string[]
  readonly required: boolean
  readonly atLeast: number
  /** Null for any number. */
  readonly atMost: number | null
  readonly note: string | null
  /** How many there were. */
  readonly made: number
  readonly verdict: 'met' | 'over' | 'unmet'
  readonly message: string | null
}

interface ChangesVerdict {
  readonly verdict: 'met' | 'unmet' | 'not_declared'
  readonly expected: readonly ExpectedChange[]
  readonly made: readonly MadeRecord[]
  readonly warnings: readonly string[]
  /** How many more records the run made than are listed. */
  readonly notListed: number
}

const textsOf = (value: unknown) =>
  listOf(value).filter((item): item is string => typeof item === 'string' && item !== '')
const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null)
const countOr = (value: unknown, other: number) => (isFiniteNumber(value) && value >= 0 ? value : other)
const wordAmong = <Word extends string>(words: readonly Word[], value: unknown, other: Word): Word =>
  words.find((word) => word === value) ?? other

/** Nothing for a change that names no type of records. */
function expectedChangeOf(value: unknown): ExpectedChange | undefined {
  const recordType = textFieldOf(value, 'record_type')
  if (!isRecord(value) || !recordType) return undefined
  const { record_type_label, kind, operations, required, at_least, at_most, note, made, verdict, message }: Members =
    value
  return {
    recordType,
    recordTypeLabel: textOrNull(record_type_label),
    kind: textOrNull(kind),
    operations: textsOf(operations),
    required: required !== false,
    atLeast: countOr(at_least, 1),
    atMost: isFiniteNumber(at_most) ? at_most : null,
    note: textOrNull(note),
    made: countOr(made, 0),
    verdict: wordAmong(['met', 'over', 'unmet'], verdict, 'unmet'),
    message: textOrNull(message),
  }
}

function madeRecordOf(value: unknown): MadeRecord | undefined {
  const [recordType, recordId] = [textFieldOf(value, 'record_type'), textFieldOf(value, 'record_id')]
  if (!isRecord(value) || !recordType || !recordId) return undefined
  return { recordType, recordId, label: textOrNull(value.label), operation: textOrNull(value.operation) }
}

export function changesVerdictOf(changes: unknown): ChangesVerdict | undefined {
  if (!isRecord(changes)) return undefined
  const { verdict, expected, made, warnings, not_listed }: Members = changes
  return {
    verdict: wordAmong(['met', 'unmet', 'not_declared'], verdict, 'not_declared'),
    expected: listOf(expected).flatMap((one) => expectedChangeOf(one) ?? []),
    made: listOf(made).flatMap((one) => madeRecordOf(one) ?? []),
    warnings: textsOf(warnings),
    notListed: countOr(not_listed, 0),
  }
}
