import { filledOr, type Stored, textOr, textsOf } from '@quendal/data/stored-values'
import type { RecordTable } from '@quendal/records'
import type { ImportPlan } from '@quendal/records/client/writes/imports'

export type ImportRow = Readonly<Record<string, string>>

/** The rows to import, as the page hands them over. */
export interface ImportSource {
  readonly name: string
  readonly parsed: { readonly headers: readonly string[]; readonly rows: readonly ImportRow[] }
  /** The store recognises the rows by it. */
  readonly text: string
}

/** What the store makes of a column. */
export interface PlanColumn {
  readonly header: string
  readonly matched: boolean
  readonly fieldKey?: string
  /** What a new field for it would be called. */
  readonly label: string
  readonly type: string
  readonly unit?: string
  readonly why?: string
  readonly samples: readonly string[]
  /** Its dates can be read in two orders. */
  readonly isAmbiguous: boolean
  /** Another column would become the same new field. */
  readonly collides: boolean
  /** The table that it points at. */
  readonly relationTarget?: string
}

export interface Plan {
  readonly columns: readonly PlanColumn[]
  readonly fields: ImportPlan['fields']
}

function planColumnOf(stored: Stored & { readonly header: string }): PlanColumn {
  const texts = {
    fieldKey: stored.field_key,
    unit: stored.unit,
    why: stored.why,
    relationTarget: stored.relation_target,
  }
  return {
    header: stored.header,
    matched: stored.matched === true,
    label: filledOr(stored.label, stored.header),
    type: textOr(stored.type, 'text').toLowerCase(),
    samples: textsOf(stored.samples),
    isAmbiguous: stored.ambiguous === true,
    collides: Boolean(stored.collides_with),
    ...Object.fromEntries(Object.entries(texts).filter(([, text]) => filledOr(text, ''))),
  }
}

export const planOf = ({ columns, fields }: ImportPlan): Plan => ({ columns: columns.map(planColumnOf), fields })

const MOST_SAMPLES = 20

/** What the store looks at to make its plan. Lines that repeat the headers are no samples. */
export const sampledColumns = ({ headers, rows }: ImportSource['parsed'], leftOut: readonly number[] = []) =>
  headers.map((header) => ({
    header,
    samples: rows
      .slice(0, MOST_SAMPLES)
      .filter((_, index) => !leftOut.includes(index))
      .map((row) => row[header] ?? '')
      .filter((text) => text.trim()),
  }))

/** A field's key by the header that goes into it. */
export type Mapping = Readonly<Record<string, string>>

/** The header under which the names of linked records go into the field that names a row. */
export const NAME_HEADER = '__name__'

export const matchedMapping = ({ columns }: Plan): Mapping =>
  Object.fromEntries(
    columns.flatMap(({ matched, fieldKey, header }) => (matched && fieldKey ? [[header, fieldKey]] : [])),
  )

const NO_NAME_TYPES = new Set(
  'range number integer currency percent autonumber created_time modified_time boolean checkbox date datetime'.split(
    ' ',
  ),
)

/** The key of the field that names a row, when a column of texts can go into it. */
export function titleKeyOf({ fields }: Plan, table: RecordTable | null | undefined): string | undefined {
  const named = filledOr(table?.title_field, undefined)
  const field = fields.find((one) => one.key === named || one.field_id === named)
  const key = field?.key ?? named
  return key && !(field && NO_NAME_TYPES.has(field.type.toLowerCase())) ? key : undefined
}
