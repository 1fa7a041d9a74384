// What each editor of a block's text keeps to. An editor reads the text into a model, names the fields that show it, and
// writes a changed model back so that of the text only the changed values change.
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, textOf } from '@quendal/kit/unknown-value'

/** What the fields show, each under its key. A list of rows is one entry. */
export type ControlModel = Readonly<Record<string, unknown>>

/**
 * One row of a list. `source` is its place among the text's rows; a row that was added has none. `from` says where a moved
 * row was before.
 */
export type ControlRow = Readonly<Record<string, unknown>>

export interface ControlRefusal {
  /** A sentence that says why the text can't be edited. */
  readonly error: string
}

interface FieldBasics {
  /** The entry of the model, or of a row, that the field changes. */
  readonly key: string
  readonly label: string
  /** The block's own view may let people change the value where it shows. */
  readonly inline?: boolean
  /** Columns next to each other with the same name of a line share one line of a row's card. */
  readonly line?: string
}

export interface ControlValueField extends FieldBasics {
  readonly kind: 'text' | 'number' | 'toggle' | 'color' | 'date'
}

export interface ControlChoiceField extends FieldBasics {
  readonly kind: 'choice'
  readonly options: readonly { readonly value: string; readonly label: string }[]
  /** `segmented` unless it is given. */
  readonly display?: 'segmented' | 'select'
}

export interface ControlTextAreaField extends FieldBasics {
  readonly kind: 'textarea'
}

export type ControlColumn = ControlValueField | ControlChoiceField

interface ControlList {
  readonly key: string
  readonly label: string
  readonly columns: readonly ControlColumn[]
  readonly addLabel?: string
  readonly minRows?: number
  readonly maxRows?: number
}

/** A list inside each row. */
export interface ControlChildren extends ControlList {
  readonly newRow: (rows: readonly ControlRow[], parent: ControlRow) => ControlRow
  /** Names each parent in the menu that moves a row to another one. Without it rows stay where they are. */
  readonly parentLabel?: (parent: ControlRow, position: number) => string
  readonly accepts?: (parent: ControlRow) => boolean
}

export interface ControlRowsField extends ControlList {
  readonly kind: 'rows'
  readonly inline?: false
  readonly newRow?: (rows: readonly ControlRow[]) => ControlRow
  /** Rows can only be changed: none comes, goes or moves. */
  readonly fixed?: boolean
  readonly children?: ControlChildren
  /** Rows can move between the lists of one group. */
  readonly moveGroup?: string
  readonly moveLabel?: string
  /** A short warning that shows under the row. */
  readonly rowStatus?: (row: ControlRow) => string | undefined
}

export type ControlField = ControlColumn | ControlTextAreaField | ControlRowsField

export interface BlockControlDefinition {
  /** The block type. */
  readonly type: string
  readonly parse: (source: string) => ControlModel | ControlRefusal
  readonly fields: (model: ControlModel) => readonly ControlField[]
  /** The new text; the same one when nothing changed, or when it can't be written without changing more. */
  readonly serialize: (model: ControlModel, source: string) => string
}

interface ReadingControl<Read extends object> extends Pick<BlockControlDefinition, 'type' | 'fields'> {
  readonly read: (source: string) => Read | ControlRefusal
  readonly modelOf: (source: string, read: Read) => ControlModel
  readonly write: (model: ControlModel, source: string, read: Read) => string
}

const wasRefused = <Read extends object>(read: Read | ControlRefusal): read is ControlRefusal => 'error' in read

/** An editor that finds the places of its values first, to show them and to write them. What it can't read stays as it is. */
export const controlThatReads = <Read extends object>(control: ReadingControl<Read>): BlockControlDefinition => ({
  type: control.type,
  parse: (source) => {
    const read = control.read(source)
    return wasRefused(read) ? read : control.modelOf(source, read)
  },
  fields: control.fields,
  serialize: (model, source) => {
    const read = control.read(source)
    return wasRefused(read) ? source : control.write(model, source, read)
  },
})

/** A model may have an entry of that name, among others. */
export const isRefusal = (read: ControlModel | ControlRefusal): read is ControlRefusal =>
  typeof read.error === 'string' && Object.keys(read).length === 1

/** The value as a field shows it: nothing as the empty text. */
export const shownText = (value: unknown): string => (value === undefined || value === null ? '' : textOf(value))

/** Whether a text says a number. `007` is a name. */
export const isNumberText = (text: string): boolean =>
  text.trim() !== '' && !/^\s*[-+]?0\d/.test(text) && Number.isFinite(Number(text))

/** The text, or nothing when it is blank: what then goes from the block. */
export const filled = (text: string): string | undefined => (text.trim() === '' ? undefined : text)

export const textAt = (record: ControlModel, key: string): string => shownText(ownValue(record, key))

export function rowsAt(record: ControlModel, key: string): readonly ControlRow[] {
  const rows = ownValue(record, key)
  return Array.isArray(rows) ? rows.filter(isRecord) : []
}

/** The row's place in the text; nothing for one that was added. */
export const sourceOf = ({ source }: ControlRow): number | undefined =>
  typeof source === 'number' ? source : undefined

/** Whether these are the text's own rows in their order. */
export const areAsRead = (rows: readonly ControlRow[], count: number): boolean =>
  rows.length === count && rows.every(({ source }, index) => source === index)
