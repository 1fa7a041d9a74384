/*
 * Draws the client's own record in up to two parts: values to read, then fields to edit.
 * YourDetailsBlock settles the kind of read first, so ReadDetails works only with a document that
 * is there. The host hands in the row and editor components, and storedText gives the editor its
 * starting text.
 */
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentType } from 'react'
import type { YourDetails } from '../reads/your-details'
import { detailRows, HIDDEN_WORD, isHidden } from '../record-words/details'
import { isRelation, type RecordDocument, type ShownField } from '../record-words/shown-field'
import { BlockBox, BlockSection, DashedNote } from './block-frame'

/**
 * Shared by the refused and the readable block, so both stand under the same title and heading id.
 */
const HEADING = { title: 'Your details', headingId: 'portal-details-heading' }

export type DetailRow = ComponentType<{ label: string; value: string; missing: string }>
export type DetailEditor = ComponentType<{ field: ShownField; value: string }>

interface YourDetailsBlockProps {
  read: YourDetails
  row: DetailRow
  editor: DetailEditor
}

/** The client's own record: what the organization knows of them. */
export function YourDetailsBlock({ read, row, editor }: YourDetailsBlockProps) {
  if (read.kind === 'preview') return null
  if (read.kind === 'refused') {
    return (
      <BlockSection data-portal-your-details="" data-portal-your-details-refused="" {...HEADING}>
        <DashedNote>{read.sentence}</DashedNote>
      </BlockSection>
    )
  }
  // A read without a document draws nothing, not even the heading.
  return read.document && <ReadDetails {...{ ...read, document: read.document, row, editor }} />
}

interface ReadDetailsProps {
  fields: readonly ShownField[]
  document: RecordDocument
  editable: ReadonlySet<string>
  row: DetailRow
  editor: DetailEditor
}

function ReadDetails({ fields, document, editable, row: Row, editor: Editor }: ReadDetailsProps) {
  // An empty value is dropped unless the document marks it as hidden; then the row stays and
  // HIDDEN_WORD is handed over as its missing text. Editable fields are left to the editors below.
  const shown = detailRows(document, fields).filter(
    ({ key, value }) => !editable.has(key) && (value || isHidden(document, key)),
  )
  // Unlike the rows above, these stay when their value is empty, so that the client can fill them
  // in.
  const edited = fields.filter((field) => editable.has(field.key) && !isRelation(field))
  if (shown.length === 0 && edited.length === 0) return null
  return (
    <BlockSection data-portal-your-details="" {...HEADING}>
      <BlockBox className="divide-y">
        {shown.length > 0 && (
          <div className="grid gap-x-6 gap-y-3 p-4 sm:grid-cols-2">
            {shown.map(({ key, label, value }) => (
              <Row key={key} label={label} value={value} missing={HIDDEN_WORD} />
            ))}
          </div>
        )}
        {edited.length > 0 && (
          <div data-portal-your-details-edit="" className="grid gap-x-6 gap-y-3 p-4 sm:grid-cols-2">
            {edited.map((field) => (
              <Editor key={field.key} field={field} value={storedText(ownValue(document, field.key))} />
            ))}
          </div>
        )}
      </BlockBox>
    </BlockSection>
  )
}

/** A stored value as a text field would hold it. */
function storedText(value: unknown): string {
  // Entries are joined by the same rule: ['a', 2] gives "a, 2". False and 0 keep their text, while
  // null, undefined and objects become an empty text.
  if (Array.isArray(value)) return value.map(storedText).join(', ')
  return ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : ''
}
