import { defaultKeymap, history, historyKeymap, indentWithTab } from '@codemirror/commands'
import { bracketMatching, indentOnInput } from '@codemirror/language'
import { highlightSelectionMatches, search, searchKeymap } from '@codemirror/search'
import {
  Compartment,
  EditorState,
  type Extension,
  StateEffect,
  StateField,
  type Text,
  Transaction,
} from '@codemirror/state'
import { Decoration, EditorView, highlightActiveLine, keymap, placeholder, type ViewUpdate } from '@codemirror/view'
import type { Slices } from '../../source/json-text/format'
import { runInSlices } from '../viewer/run-in-slices'
import { editorLook } from './look'
import { changeBetween, withEditorBreaks } from './text-change'

/** A longer text is handed over when the person pauses, since even reading it takes a while. */
const REPORTED_AT_ONCE_CHARS = 200_000
const PAUSE_MS = 300
/** How long Escape lets the next Tab leave the field. */
const LEAVE_MS = 60_000
const MOST_ECHOES = 50

interface FieldOptions {
  readonly readOnly: boolean
  readonly placeholder?: string
  /** Of the element that takes the text. */
  readonly attributes: Readonly<Record<string, string>>
}

interface FieldEvents {
  onChange(text: string): void
  /** Typing has begun that is not handed over yet. */
  onTyping(): void
  onBlur(): void
}

interface Start extends FieldEvents {
  readonly parent: HTMLElement
  readonly text: string
  readonly tabIndents: boolean
}

/** The editor of a code field, without React. */
export class FieldEditor {
  readonly #view: EditorView
  readonly #options = new Compartment()
  readonly #language = new Compartment()
  /** What was handed over and may come back, oldest first. */
  #handedOver: string[] = []
  #timer: ReturnType<typeof setTimeout> | undefined
  #stopReading: (() => void) | undefined
  /**
   * A text from the owner that came while the person composed a character. Writing it at once would have ended that.
   */
  #waiting: string | undefined
  #isWriting = false

  constructor(private readonly start: Start) {
    this.#view = new EditorView({
      parent: start.parent,
      doc: start.text,
      extensions: [
        history(),
        bracketMatching(),
        indentOnInput(),
        highlightActiveLine(),
        highlightSelectionMatches(),
        search({ top: true }),
        keymap.of([...searchKeymap, ...historyKeymap, ...defaultKeymap]),
        start.tabIndents ? keymap.of([indentWithTab, { key: 'Escape', run: letTabLeave }]) : [],
        EditorView.lineWrapping,
        editorLook,
        mistakeField,
        this.#options.of([]),
        this.#language.of([]),
        EditorView.updateListener.of((update) => this.#hear(update)),
        EditorView.domEventHandlers({
          blur: () => {
            this.flush()
            start.onBlur()
          },
          compositionend: () => {
            // The editor takes the composed text in after this event.
            setTimeout(() => this.#takeWaiting())
          },
        }),
      ],
    })
  }

  get text(): string {
    return this.#view.state.doc.toString()
  }

  setOptions({ readOnly, placeholder: hint, attributes }: FieldOptions): void {
    const options: Extension = [
      EditorState.readOnly.of(readOnly),
      EditorView.editable.of(!readOnly),
      hint ? placeholder(hint) : [],
      // What can't be typed in can still be scrolled and copied from.
      EditorView.contentAttributes.of({ spellcheck: 'false', ...(readOnly && { tabindex: '0' }), ...attributes }),
    ]
    this.#view.dispatch({ effects: this.#options.reconfigure(options) })
  }

  setLanguage(language: Extension): void {
    this.#view.dispatch({ effects: this.#language.reconfigure(language) })
  }

  /** Takes the owner's text, unless it is only what the field itself has handed over. */
  take(text: string): void {
    const echo = this.#handedOver.indexOf(text)
    if (echo >= 0) {
      this.#handedOver = this.#handedOver.slice(echo + 1)
      return
    }
    if (this.#view.composing) this.#waiting = text
    else this.#replace(text, false)
  }

  /** Writes whatever was typed since. */
  write(text: string, canUndo: boolean): void {
    this.#stopWaiting()
    this.#replace(text, canUndo)
  }

  /** Hands over at once what would be handed over after a pause. */
  flush(): void {
    if (this.#timer !== undefined) this.#handOver()
  }

  select(from: number, to: number): void {
    const effects = EditorView.scrollIntoView(from, { y: 'center' })
    this.#view.dispatch({ selection: { anchor: from, head: to }, effects })
    this.#view.focus()
  }

  /** Marks the place of a mistake. */
  mark(offset: number | undefined): void {
    this.#view.dispatch({ effects: setMistake.of(offset) })
  }

  /** What was typed last still reaches the owner, since an element that is removed isn't left first. */
  destroy(): void {
    this.flush()
    this.#view.destroy()
  }

  #hear({ docChanged }: ViewUpdate): void {
    if (!docChanged || this.#isWriting) return
    if (this.#view.state.doc.length <= REPORTED_AT_ONCE_CHARS) {
      this.#handOver()
      return
    }
    if (this.#timer === undefined) this.start.onTyping()
    clearTimeout(this.#timer)
    this.#stopReading?.()
    this.#timer = setTimeout(() => {
      this.#stopReading = runInSlices(readInSlices(this.#view.state.doc), (text) => this.#handOver(text))
    }, PAUSE_MS)
  }

  #handOver(text = this.text): void {
    this.#stopWaiting()
    this.#handedOver = [...this.#handedOver, text].slice(text.length > REPORTED_AT_ONCE_CHARS ? -2 : -MOST_ECHOES)
    this.start.onChange(text)
  }

  #stopWaiting(): void {
    clearTimeout(this.#timer)
    this.#timer = undefined
    this.#stopReading?.()
    this.#stopReading = undefined
  }

  #takeWaiting(): void {
    const text = this.#waiting
    this.#waiting = undefined
    if (text !== undefined) this.take(text)
  }

  #replace(text: string, canUndo: boolean): void {
    const changes = changeBetween(this.#view.state.doc, withEditorBreaks(text))
    if (!changes) return
    this.#isWriting = true
    try {
      this.#view.dispatch({ changes, annotations: Transaction.addToHistory.of(canUndo) })
    } finally {
      this.#isWriting = false
    }
  }
}

const PARTS_OF_A_SLICE = 20_000

function* readInSlices(document: Text): Slices<string> {
  const slices: string[] = []
  let parts: string[] = []
  for (const part of document.iter()) {
    parts.push(part)
    if (parts.length < PARTS_OF_A_SLICE) continue
    slices.push(parts.join(''))
    parts = []
    yield
  }
  return [...slices, ...parts].join('')
}

function letTabLeave(view: EditorView): boolean {
  view.setTabFocusMode(LEAVE_MS)
  return true
}

const setMistake = StateEffect.define<number | undefined>()
const mistake = Decoration.mark({ class: 'cm-mistake' })

const mistakeField = StateField.define({
  create: () => Decoration.none,
  update(marks, { effects, state: { doc }, changes }) {
    const asked = effects.find((effect) => effect.is(setMistake))
    if (!asked) return marks.map(changes)
    const at = asked.value as number | undefined
    if (at === undefined || doc.length === 0) return Decoration.none
    // A mistake at the text's very end has no character of its own, so the last one is marked.
    const from = Math.min(at, doc.length - 1)
    return Decoration.set(mistake.range(from, from + 1))
  },
  provide: (field) => EditorView.decorations.from(field),
})
