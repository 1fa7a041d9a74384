// What becomes of an edited value between the person who types and the owner who saves. All steps are pure, since the
// order in which keys, saves and new values arrive is where typing gets lost.
import { type JsonDocument, READ_AT_ONCE_CHARS, sameJson } from './document'

export interface JsonEdit {
  readonly document: JsonDocument
  /** As it was typed. */
  readonly text: string
  /** What the owner's own reader made of the text. */
  readonly parsed?: { readonly value: unknown }
}

/** What the owner is handed. */
export const editedValue = ({ document, parsed }: JsonEdit): unknown => (parsed ? parsed.value : document.plainValue)

export interface EditState {
  /** The owner's value, as last seen. */
  readonly source: JsonDocument
  /** What the owner was handed and has not handed back yet, oldest first. The last one stands for the source. */
  readonly handedOver: readonly JsonEdit[]
  /** What only this viewer knows yet. */
  readonly copy?: JsonEdit
  readonly applying?: { readonly edit: JsonEdit; readonly cameBack: boolean; readonly wasReset: boolean }
  readonly applyError?: string
  /** Whether the text being written is no JSON, or has not been checked yet. */
  readonly isUnfinished: boolean
  readonly changedElsewhere: boolean
  /** Raised whenever the field has to take the saved text afresh. */
  readonly resets: number
  /** Whose last reset it was. */
  readonly resetBy: 'person' | 'owner'
}

export const initialEditState = (source: JsonDocument): EditState => ({
  source,
  handedOver: [],
  isUnfinished: false,
  changedElsewhere: false,
  resets: 0,
  resetBy: 'owner',
})

/** What counts as saved: the last value that the owner took, also before it comes back. */
export const savedDocument = ({ source, handedOver }: EditState): JsonDocument => handedOver.at(-1)?.document ?? source

export const shownDocument = (state: EditState): JsonDocument => state.copy?.document ?? savedDocument(state)

/** An owner may keep the text, or the value that the engine made of it, which can differ in digits and order. */
function isEcho(source: JsonDocument, edit: JsonEdit): boolean {
  const { document, text } = edit
  if (source === document || source.text === text || source.text === document.prettyText) return true
  // A form hands texts back without their quotes.
  if (source.text === editedValue(edit)) return true
  return sameJson(source, document) || (document.isValid && sameJson(source, document.asPlain))
}

export function sourceArrived(state: EditState, source: JsonDocument): EditState {
  if (source === state.source) return state
  const echo = state.handedOver.findIndex((edit) => isEcho(source, edit))
  if (echo >= 0) return { ...state, source, handedOver: state.handedOver.slice(echo + 1) }
  // A long text isn't read for this: its first lines are to show at once.
  if (source.text.length <= READ_AT_ONCE_CHARS && sameJson(source, state.source)) return { ...state, source }
  if (state.applying && !state.applying.wasReset && isEcho(source, state.applying.edit)) {
    return { ...state, source, applying: { ...state.applying, cameBack: true } }
  }
  const isDirty = state.copy !== undefined || state.isUnfinished
  return {
    ...state,
    source,
    handedOver: [],
    changedElsewhere: state.changedElsewhere || isDirty,
    ...(!isDirty && { resets: state.resets + 1, resetBy: 'owner' }),
  }
}

/** An owner may never hand anything back. */
const MOST_ECHOES = 50

/** Live: the owner gets every edit at once. */
export const handedOver = (state: EditState, edit: JsonEdit): EditState => ({
  ...state,
  handedOver: [...state.handedOver, edit].slice(edit.text.length > READ_AT_ONCE_CHARS ? -2 : -MOST_ECHOES),
  isUnfinished: false,
  changedElsewhere: false,
})

/** An edit that the viewer keeps, unless it leads back to what is saved, which `readSaved` reads as the owner does. */
export function kept(state: EditState, edit: JsonEdit, readSaved = (saved: JsonDocument) => saved): EditState {
  const { applyError: _, copy: __, ...rest } = state
  // While a save runs, nobody knows yet what will be saved.
  const isSaved = !state.applying && isBackAt(savedDocument(state), edit, readSaved)
  return { ...rest, isUnfinished: false, ...(isSaved ? { changedElsewhere: false } : { copy: edit }) }
}

/** Of a long text only the same letters count, or each pause in typing would end with a comparison of all tokens. */
function isBackAt(saved: JsonDocument, { document, text }: JsonEdit, readSaved: (saved: JsonDocument) => JsonDocument) {
  if (text.length > READ_AT_ONCE_CHARS) return text === saved.prettyText
  return sameJson(document, saved) || (saved.text.length <= READ_AT_ONCE_CHARS && sameJson(document, readSaved(saved)))
}

/** The person has changed the text outside of the field, which is to show that and can undo it. */
export const fieldTakesText = (state: EditState): EditState => ({
  ...state,
  resets: state.resets + 1,
  resetBy: 'person',
})

export function reset(state: EditState): EditState {
  const { source, applying, resets } = state
  return {
    ...initialEditState(source),
    handedOver: state.handedOver,
    resets: resets + 1,
    resetBy: 'person',
    ...(applying && { applying: { ...applying, wasReset: true } }),
  }
}

export function applyStarted(state: EditState): EditState {
  const { applyError: _, ...rest } = state
  return state.copy ? { ...rest, applying: { edit: state.copy, cameBack: false, wasReset: false } } : state
}

export function applyFailed({ applying: _, ...state }: EditState, applyError: string): EditState {
  return { ...state, applyError }
}

/** What was typed since stays a copy of its own. */
export function applySucceeded({ applying, ...state }: EditState): EditState {
  if (!applying || applying.wasReset) return state
  const { copy, ...rest } = state
  const isLatest = copy === undefined || copy === applying.edit || sameJson(copy.document, applying.edit.document)
  return {
    ...rest,
    handedOver: applying.cameBack ? state.handedOver : [...state.handedOver, applying.edit],
    ...(isLatest ? { changedElsewhere: false } : { copy }),
  }
}
