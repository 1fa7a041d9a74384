/*
 * Turns a working document or a scratchpad into a context entry, a key with its item.
 * `workingDocumentEntry` picks the key and passes the document to the builder for its kind. For a
 * live document, `savingOf` decides whether the agent may change it and who saves the changes. The
 * two description texts are part of the item and tell the agent how to treat it.
 */
import type { ServerRecord } from '../turn/state'
import {
  CONVERSATION_DOCUMENT_CONTEXT_KEYS,
  CONVERSATION_SCRATCHPAD_PREFIX,
  WORKING_DOCUMENT_CONTEXT_KEY,
} from './page-context'

/** The document that the person and the agent write together. */
interface LiveDocument {
  readonly kind: 'document'
  readonly content: string
  readonly readOnly?: boolean
  /** The host keeps it, and saves what the agent changes. */
  readonly heldByHost?: boolean
  readonly id?: string
  /**
   * Null and absent both mean that there is no saved version to build on, while 0 counts as a
   * version.
   */
  readonly version?: number | string | null
  readonly sourceKind?: string
  /** Makes the record that the document is kept in. */
  readonly materialize?: {
    readonly organizationId: string
    readonly conversationId: string
    readonly kind: string
    readonly title: string
  }
}

export interface Scratchpad {
  readonly kind: 'scratchpad'
  readonly content: string
  readonly label?: string
  readonly attachedId?: string
}

export type WorkingDocument = LiveDocument | Scratchpad

const SAVED_DOCUMENT = 'working_document'
/**
 * Takes the second entry of the list by its position, so the order of that list matters here.
 */
const [, SCRATCHPAD_KEY] = CONVERSATION_DOCUMENT_CONTEXT_KEYS
const ATTACHED_ID_LENGTH = 8

/**
 * The text names the key "working_document" literally, so a change of
 * `WORKING_DOCUMENT_CONTEXT_KEY` has to be matched here.
 */
const DOCUMENT_TEXT =
  'The collaborative working document you build with the user. Read it with context(action="get", ' +
  'key="working_document"); apply every change with context_patch on key working_document. Never discard the user\'s ' +
  'content. The document draws these markdown fences as live blocks (any other fence language shows as plain code): a ' +
  '```json fence holding a kind value draws as that kind, such as a chart: ' +
  '{"__kind":"chart","type":"bar","title":"Visits","data":[{"name":"Web","value":62}]} (type is bar, line, area, pie, ' +
  'scatter or combo; for several series use {"__kind":"chart","x":"month","y":["revenue","profit"],"data":[…]}), ' +
  '```mermaid for a diagram, and ```html for a web page.'

const SCRATCHPAD_TEXT =
  'The user\'s private scratchpad. READ-ONLY: you may read it with context(action="get") on this item\'s key to ' +
  'understand what the user is thinking about, but you must NEVER modify it. It belongs to the user alone.'

/**
 * Saving as "auto" needs an id and a version to name the source and its base. Without either, or
 * when the document is read-only or kept by the host, it is marked "client". In that case it is
 * mutable just when the host holds it and it isn't read-only: an editable document without an id
 * therefore goes out as not mutable.
 */
function savingOf(document: LiveDocument): ServerRecord {
  const { readOnly, heldByHost, id, version = null, sourceKind = SAVED_DOCUMENT, materialize } = document
  if (readOnly || heldByHost || !id || version === null) {
    return { mutable: !readOnly && heldByHost === true, persist: 'client' }
  }
  // The details for making a record are sent just for the default source kind; for another kind
  // they are ignored.
  const made = sourceKind === SAVED_DOCUMENT && materialize
  return {
    mutable: true,
    persist: 'auto',
    source: {
      kind: sourceKind,
      id,
      field: 'content',
      base_version: version,
      ...(made && {
        materialize: {
          organization_id: made.organizationId,
          conversation_id: made.conversationId,
          kind: made.kind,
          title: made.title,
        },
      }),
    },
  }
}

const workingDocumentItem = (document: LiveDocument): ServerRecord => ({
  content: document.content,
  ...savingOf(document),
  type: 'text',
  label: 'Working Document',
  description: DOCUMENT_TEXT,
  max_inline_chars: 0,
})

/**
 * A label of blanks counts as none and gives "My Scratchpad". No field of the input can make the
 * item mutable.
 */
const scratchpadItem = ({ content, label }: Scratchpad): ServerRecord => ({
  content,
  mutable: false,
  persist: 'client',
  type: 'text',
  label: label?.trim() || 'My Scratchpad',
  description: SCRATCHPAD_TEXT,
  max_inline_chars: 0,
})

/** The document's key in the context, and its item. */
export function workingDocumentEntry(document: WorkingDocument): readonly [key: string, item: ServerRecord] {
  if (document.kind === 'document') return [WORKING_DOCUMENT_CONTEXT_KEY, workingDocumentItem(document)]
  const { attachedId } = document
  // An attached id of "1234567890" gives the prefix followed by "12345678", so two ids that agree
  // in their first eight characters share a key. Without an attached id, the general scratchpad
  // key is used.
  const attachedKey = attachedId && CONVERSATION_SCRATCHPAD_PREFIX + attachedId.slice(0, ATTACHED_ID_LENGTH)
  return [attachedKey || SCRATCHPAD_KEY, scratchpadItem(document)]
}
