/*
 * Builds the menu of a JSON block and carries out its entries: copying, rewriting the source,
 * converting, saving as a table and downloading. The list is made by a plain function from the
 * block's facts and a set of actions, so it can be tested without React; the hook at the end
 * supplies the real actions. Entries appear only when the facts or actions they need are there.
 * Texts are written when an entry is chosen, not when the menu is built.
 */
import {
  BracesGlyph,
  CodeXmlGlyph,
  FileSpreadsheetGlyph,
  FileTextGlyph,
  Minimize2Glyph,
  ShapesGlyph,
  TableGlyph,
  TextAlignJustifyGlyph,
} from '@quendal/icons/glyphs'
import { useClipboard } from '@quendal/kit/clipboard'
import { delimitedFromRecords } from '@quendal/kit/delimited-text'
import { humanizeLabel } from '@quendal/kit/format'
import { toast } from '@quendal/kit/notify'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useOpenConvertToShapeWindow } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { type SaveSource, useOpenSaveToTable } from '@quendal/rich-content/blocks/table-hooks'
import { useMemo } from 'react'
import {
  detectJsonForm,
  JSON_COPY_FORMS,
  type JsonForm,
  parseWithLongNumbersAsTexts,
  readJsonText,
  stringifyJsonForm,
  writeJsonForm,
} from '../../source/json-text/format'
import { JsonNode, nodeAtKeys } from '../panes/tree/node'
import { type SchemaDocument, type SchemaWrapper, schemaKeyText, stripSchemaDescriptions } from '../schema'
import { type JsonDocument, READ_AT_ONCE_CHARS } from '../viewer/document'
import { downloadText, downloadWorkbook, jsonFileStem, type TabularShape, toNdjson } from '../viewer/rows'

/**
 * The satisfies clause makes a form without a glyph, or a glyph without a form, fail to compile.
 */
export const FORM_GLYPHS = {
  expanded: CodeXmlGlyph,
  condensed: TextAlignJustifyGlyph,
  minified: Minimize2Glyph,
} as const satisfies Record<JsonForm, MenuItem['icon']>

export interface JsonBlock {
  /** The text in force. Nothing while it is no JSON. */
  readonly document: JsonDocument | undefined
  /**
   * Null when the JSON is no schema, which leaves out the schema copies.
   */
  readonly schemaDoc: SchemaDocument | null
  readonly tabular: TabularShape
  /** The schema as providers take it, once they were asked. */
  readonly portableSchema?: unknown
}

/** What the entries do besides saving files. */
export interface JsonBlockActions {
  /**
   * The notice is the message to show once the text is copied.
   */
  copy(text: string, notice: string): unknown
  /** Writes the block's text in another form. */
  applyFormat(text: string): void
  /**
   * Left out or null, its entry isn't offered.
   */
  readonly convertToShape?: ((content: { initialJsonContent: string }) => unknown) | null
  /**
   * Its entry also needs a value that reads as a table.
   */
  readonly saveToTable?: ((source: SaveSource) => unknown) | null
}

/** The form that a text is in. All three are written to find out, so a long one isn't asked. */
export const formOf = (document: JsonDocument | undefined): JsonForm | undefined =>
  document && document.text.length <= READ_AT_ONCE_CHARS ? detectJsonForm(document.json) : undefined

/**
 * Without a document the menu is empty. Otherwise copies come first, then the forms, then
 * converting, saving and downloads, and callers see that order unchanged.
 */
export function jsonBlockMenuItems(block: JsonBlock, actions: JsonBlockActions): MenuItem[] {
  const { document } = block
  if (!document) return []
  return [
    ...copyItems(block, document, actions),
    ...formatItems(document, actions),
    ...createItems(block, document, actions),
  ]
}

/**
 * Each entry gets its text as a function, so a long document is written out only for the entry
 * that is chosen. Any JSON gets the first two entries; the rest need a schema.
 */
function copyItems({ schemaDoc, portableSchema }: JsonBlock, document: JsonDocument, { copy }: JsonBlockActions) {
  const item = (rest: Omit<MenuItem, 'action'>, text: () => string, notice: string): MenuItem => ({
    ...rest,
    category: 'Copy',
    showToast: false,
    // Returns what copy returns, so a caller can wait for it.
    action: () => copy(text(), notice),
  })
  const items = [
    item(
      { key: 'copy-minified', icon: Minimize2Glyph, label: 'Copy minified', description: 'One line, no spaces' },
      () => writeJsonForm(document.json, 'minified'),
      'Copied minified JSON',
    ),
    item(
      {
        key: 'copy-condensed',
        icon: TextAlignJustifyGlyph,
        label: 'Copy condensed',
        description: 'Short objects and lists on one line',
      },
      () => writeJsonForm(document.json, 'condensed'),
      'Copied condensed JSON',
    ),
  ]
  if (!schemaDoc) return items
  // A bare schema is the whole text already, and a copy without its wrapper would offer nothing
  // new.
  if (schemaDoc.wrapper.form !== 'bare') {
    items.push(
      item(
        {
          key: 'copy-inner-schema',
          icon: BracesGlyph,
          label: 'Copy the schema only',
          description: 'Without the name and strict wrapper',
        },
        () => writeJsonForm(readJsonText(schemaSource(document, schemaDoc.wrapper)), 'expanded'),
        'Copied the schema',
      ),
    )
  }
  // Offered for bare and wrapped schemas alike. It is handed the whole value, wrapper included.
  items.push(
    item(
      {
        key: 'copy-without-descriptions',
        icon: Minimize2Glyph,
        label: 'Copy without descriptions',
        description: 'Types, names and rules only, minified',
      },
      () => schemaKeyText(stripSchemaDescriptions(document.value)),
      'Copied the schema without descriptions',
    ),
  )
  // Missing until providers were asked, so this entry can join a menu that lacked it before.
  if (portableSchema) {
    items.push(
      item(
        {
          key: 'copy-as-sent',
          icon: BracesGlyph,
          label: 'Copy as providers receive it',
          description: 'Closed objects, every field required',
        },
        () => stringifyJsonForm(portableSchema, 'expanded'),
        'Copied the schema as sent',
      ),
    )
  }
  return items
}

/** The schema as it is written inside its wrapper. */
function schemaSource({ json }: JsonDocument, wrapper: SchemaWrapper): string {
  // The path from the top of the text to the schema. For {"json_schema": {"schema": …}} it is
  // 'json_schema', then 'schema'. A tool's schema can stand under different names, so its key
  // comes from the wrapper itself.
  const keys = { bare: [], output_envelope: ['schema'], response_format: ['json_schema', 'schema'] }
  // Walks the source and not the parsed value, so that numbers such as 1.50 and the order of
  // members survive the copy.
  const node = nodeAtKeys(new JsonNode(json, 0), wrapper.form === 'tool' ? [wrapper.key] : keys[wrapper.form])
  // If the path leads nowhere, the whole text is used.
  return node?.source ?? json.text
}

/**
 * Gives one entry for each form. The form that the text is in already is disabled, since rewriting
 * it would change nothing.
 */
function formatItems(document: JsonDocument, { applyFormat }: JsonBlockActions): MenuItem[] {
  // Undefined for a text too long to ask about, or one in no known form. No entry is disabled
  // then.
  const current = formOf(document)
  return JSON_COPY_FORMS.map(({ form, label, hint }) => ({
    key: `format-${form}`,
    icon: FORM_GLYPHS[form],
    iconColor: 'text-info-ink',
    label: label.replace(' JSON', ' source'),
    description: `${hint}. Rewrites the JSON text.`,
    category: 'Format',
    showToast: false,
    disabled: form === current,
    // Replaces the block's text through the caller, where the copy entries leave it alone.
    action: () => applyFormat(writeJsonForm(document.json, form)),
  }))
}

/**
 * Gathers the entries that make something new from the block. Those for tables depend on the
 * detected rows, and NDJSON on the value itself.
 */
function createItems({ tabular }: JsonBlock, document: JsonDocument, actions: JsonBlockActions): MenuItem[] {
  const { convertToShape, saveToTable } = actions
  const { isTabular, rows, columns, source, wrapperKey } = tabular
  // Taken once, so all the files offered by one menu share a name and differ in their ending.
  const stem = jsonFileStem()
  const items: MenuItem[] = []
  if (convertToShape) {
    items.push({
      key: 'convert-to-shape',
      icon: ShapesGlyph,
      iconColor: 'text-primary',
      label: 'Convert to Shape…',
      description: 'Create or improve a reusable Shape from this JSON',
      category: 'Create',
      showToast: false,
      // Passes the text as it stands, with its own spacing.
      action: () => convertToShape({ initialJsonContent: document.text }),
    })
  }
  if (isTabular && saveToTable) {
    // Rows found inside a member are named after it, so "order_items" gives "Order Items". Should
    // the label come out empty, the raw key is used. Rows from anywhere else get no title.
    const title = source === 'wrapped-array' && wrapperKey ? humanizeLabel(wrapperKey) || wrapperKey : null
    items.push({
      key: 'save-to-table',
      icon: TableGlyph,
      iconColor: 'text-success-ink',
      label: 'Save to a table…',
      description: 'A new table, or add these rows to one you have',
      category: 'Data',
      showToast: false,
      // An id such as 12345678901234567890 doesn't fit a JavaScript number exactly, so it goes
      // into the table as a text.
      action: () => saveToTable({ value: parseWithLongNumbersAsTexts(document.json), title }),
    })
  }
  // Adds the two fields that the downloads have in common.
  const download = (rest: Omit<MenuItem, 'category' | 'showToast'>) =>
    items.push({ ...rest, category: 'Download', showToast: false })
  const { value } = document
  // Asks for an array at the top and not for a table. Rows wrapped in an object therefore get CSV
  // and Excel but no NDJSON.
  if (Array.isArray(value)) {
    download({
      key: 'download-ndjson',
      icon: FileTextGlyph,
      label: 'Download as NDJSON',
      description: 'One object per line',
      action: () => downloadText(`${stem}.ndjson`, toNdjson(value), 'application/x-ndjson'),
    })
  }
  // Both files are written from the detected rows and columns, so a wrapped list exports its rows
  // without the object around them.
  if (isTabular) {
    download({
      key: 'download-csv',
      icon: FileSpreadsheetGlyph,
      label: 'Download as CSV',
      description: `${rows.length} rows × ${columns.length} cols`,
      action: () => downloadText(`${stem}.csv`, delimitedFromRecords(rows, columns), 'text/csv'),
    })
    download({
      key: 'download-xlsx',
      icon: FileSpreadsheetGlyph,
      label: 'Download as Excel (.xlsx)',
      description: 'Best for spreadsheets',
      action: () => downloadWorkbook(rows, columns, `${stem}.xlsx`),
    })
  }
  return items
}

/**
 * Used by every copy from the menu and the card's header. That is why those entries turn off the
 * menu's own toast.
 */
export const tellCopied = (message: string, tone: 'success' | 'error') =>
  tone === 'error' ? toast.error(message) : toast.success(message)

interface JsonBlockMenuOptions extends JsonBlock {
  /** False where the JSON is shown as the source of a kind. */
  readonly allowConvertToShape: boolean
  applyFormat(text: string): void
}

/**
 * Joins the block's facts to the app's real actions. Call it even while there is no document; the
 * list is then empty.
 */
export function useJsonBlockMenu(options: JsonBlockMenuOptions): MenuItem[] {
  const { document, schemaDoc, tabular, portableSchema, allowConvertToShape, applyFormat } = options
  const { copyText } = useClipboard({ notify: tellCopied })
  const openConvert = useOpenConvertToShapeWindow()
  const saveToTable = useOpenSaveToTable()
  // The hook above runs whether or not converting is allowed, because hooks must run in the same
  // order on each render. Undefined here is what removes the entry.
  const convertToShape = allowConvertToShape ? openConvert : undefined
  // Depends on single fields and not on the options object, which the card spreads anew on each
  // render and which would defeat the memo.
  return useMemo(
    () =>
      jsonBlockMenuItems(
        { document, schemaDoc, tabular, portableSchema },
        { copy: copyText, applyFormat, convertToShape, saveToTable },
      ),
    [document, schemaDoc, tabular, portableSchema, copyText, applyFormat, convertToShape, saveToTable],
  )
}
