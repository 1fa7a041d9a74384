// What the doors for visitors answer, as columns and rows of applets.
import type { LabelledLink } from '@quendal/applets/contract'
import type { DataPortRow } from '@quendal/data/entity'
import { filledOr, numberOr, recordOf, recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { isRelation, type TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ColumnFrame, columnsFromFields } from '@quendal/records/data-port/columns'
import { linksOf } from '@quendal/records/values'

export interface PublicTable {
  readonly frame: ColumnFrame
  readonly label: string | null
}

/**
 * Only the id and the key are tested at run time. The rest of TableField is the type's word, not
 * something checked here.
 */
const isField = (stored: Stored): stored is Stored & TableField =>
  typeof stored.id === 'string' && typeof stored.key === 'string'

/** The answer's columns. Visitors cannot ask for choices, so those come with them. */
export function publicTableOf(answer: Stored): PublicTable {
  const fields = recordsOf(answer.columns).flatMap((column) => {
    // The id has to be filled in before the guard runs: a column with key "name" and no id takes
    // "name" as its id and passes, while one without a string key is dropped.
    const field = { ...column, id: filledOr(column.id, column.key) }
    return isField(field) ? field : []
  })
  const choices = fields.map(({ id, public_choices }) => {
    const listed = recordsOf(public_choices).map(({ key, label }) => ({
      value: textOr(key, ''),
      label: textOr(label, ''),
    }))
    return [id, listed] as const
  })
  // A column whose list came out empty gets no entry at all, instead of an entry with zero
  // choices.
  const withChoices = new Map(choices.filter(([, listed]) => listed.length > 0))
  return {
    frame: columnsFromFields(fields, textOr(answer.title_field, null), withChoices),
    label: filledOr(answer.label, null),
  }
}

/** Links come with the names of what they lead to. */
const labelledLinks = (value: unknown): LabelledLink[] =>
  [value]
    .flat()
    .flatMap((item) =>
      linksOf(item).map((link) => ({ ...link, label: isRecord(item) ? textOr(item.label, null) : null })),
    )

/**
 * The frame decides which keys a row has, so a value in the document that has no column is left
 * out.
 */
export function publicRowOf(stored: Stored, organizationId: string, { fields }: ColumnFrame): DataPortRow {
  const document = recordOf(stored.document)
  const values = [...fields].map(([key, field]) => {
    const value = ownValue(document, key)
    // A missing value becomes null, so rows of one frame have the same keys whatever their
    // documents hold.
    return [key, isRelation(field) ? labelledLinks(value) : (value ?? null)]
  })
  // The underscored keys come after the spread, so a column with a key such as "_id" cannot
  // replace the row's own id, version or organization.
  return {
    ...Object.fromEntries(values),
    _id: textOr(stored.id, ''),
    _version: numberOr(stored.version, 0),
    _organization_id: organizationId,
  }
}
