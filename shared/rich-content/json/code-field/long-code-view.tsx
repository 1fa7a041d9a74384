import { defaultKeymap } from '@codemirror/commands'
import { search, searchKeymap } from '@codemirror/search'
import { Compartment, EditorState, type Extension } from '@codemirror/state'
import {
  Decoration,
  type DecorationSet,
  EditorView,
  keymap,
  lineNumbers as lineNumberGutter,
  MatchDecorator,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view'
import { cn } from '@quendal/design-system/cn'
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { type DrawnCodeProps, type ReadingPlace, readingPlaceOf } from '../viewer/code-view-props'
import { FIND_MARK_COLOR, findPattern, HIGHLIGHT_MAX_CHARS } from '../viewer/colours'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { loadLanguage } from './languages'
import { editorLook } from './look'

/**
 * So many lines are put in at a time, while the first can already be read. How long they are matters little to the
 * editor.
 */
const LINES_OF_A_SLICE = 10_000
/** Until the editor has measured a line, it draws all of it. */
const FIRST_SLICE_CHARS = 16_384

/** A text of any length as read-only code. The editor draws what is in view, and copies all that is selected. */
export default function LongCodeView(props: DrawnCodeProps) {
  const {
    text,
    wrap,
    highlight = true,
    find = '',
    lineNumbers = false,
    pinEnd = false,
    className,
    style,
    place,
  } = props
  const host = useRef<HTMLDivElement>(null)
  const [shown, setShown] = useState<ShownText>()
  useLayoutEffect(() => {
    const created = host.current && new ShownText(host.current, place)
    if (!created) return
    setShown(created)
    return () => created.view.destroy()
  }, [place])

  useLayoutEffect(() => {
    shown?.set('layout', [wrap ? EditorView.lineWrapping : [], lineNumbers ? lineNumberGutter() : []])
  }, [shown, wrap, lineNumbers])
  // After the layout, by which the editor decides how much of a long line it draws.
  useLayoutEffect(() => shown?.take(text, pinEnd), [shown, text, pinEnd])
  const isColoured = highlight && text.length <= HIGHLIGHT_MAX_CHARS
  useEffect(() => {
    if (!shown || !isColoured) return
    let isGone = false
    loadLanguage('json').then((json) => isGone || shown.set('language', json), console.error)
    return () => {
      isGone = true
      shown.set('language', [])
    }
  }, [shown, isColoured])
  useLayoutEffect(() => shown?.set('marks', findMarks(find)), [shown, find])
  return (
    <div
      ref={host}
      data-kind-source="explicit"
      data-orvek-json-code=""
      style={style}
      className={cn(
        'flex min-h-0 flex-col overflow-hidden bg-background [&>.cm-editor]:min-h-0',
        JSON_MONO_CLASS,
        className,
      )}
    />
  )
}

const PARTS = ['language', 'layout', 'marks'] as const

/** An editor that shows a text which arrives or grows piece by piece. */
class ShownText {
  readonly view: EditorView
  readonly #parts = { language: new Compartment(), layout: new Compartment(), marks: new Compartment() }
  /** What is in the editor, and what is to be. */
  #inserted = ''
  #text = ''
  #frame = 0
  #timer: ReturnType<typeof setTimeout> | undefined
  /** Where the reader was in the view before this one, until that much of the text is here. */
  #returnTo: number | undefined

  constructor(
    parent: HTMLElement,
    private readonly place: RefObject<ReadingPlace>,
  ) {
    this.#returnTo = place.current.top
    this.view = new EditorView({
      parent,
      extensions: [
        editorLook,
        search({ top: true }),
        // Who selects or searches everything means the whole text, also while it still comes in.
        keymap.of(['Mod-a', 'Mod-f'].map((key) => ({ key, run: () => this.#insertRest() }))),
        keymap.of([...searchKeymap, ...defaultKeymap]),
        EditorState.readOnly.of(true),
        EditorView.editable.of(false),
        EditorView.contentAttributes.of({ tabindex: '0', 'aria-label': 'JSON', 'aria-readonly': 'true' }),
        PARTS.map((part) => this.#parts[part].of([])),
      ],
    })
    this.view.scrollDOM.addEventListener('scroll', () => {
      if (this.#returnTo === undefined) place.current = readingPlaceOf(this.view.scrollDOM)
    })
  }

  set(part: (typeof PARTS)[number], extension: Extension): void {
    this.view.dispatch({ effects: this.#parts[part].reconfigure(extension) })
  }

  /** Answers the function that stops the text from coming in. */
  take(text: string, pinsEnd: boolean): () => void {
    if (!text.startsWith(this.#inserted)) {
      this.#inserted = ''
      this.view.dispatch({ changes: { from: 0, to: this.view.state.doc.length } })
      this.view.scrollDOM.scrollTop = 0
      this.place.current = { isAtEnd: true, top: 0 }
      this.#returnTo = undefined
    }
    this.#text = text
    const isFirst = this.#inserted === ''
    this.#insertSlice(pinsEnd)
    if (isFirst) requestAnimationFrame(() => this.#goBack())
    return () => {
      cancelAnimationFrame(this.#frame)
      clearTimeout(this.#timer)
    }
  }

  /** By then the editor has measured what it has. */
  #insertAfterFrame(pinsEnd: boolean): void {
    this.#timer = setTimeout(() => this.#insertSlice(pinsEnd))
  }

  #insertUntil(end: number): void {
    const { view } = this
    const inserted = this.#inserted
    const text = this.#text
    if (inserted.length >= text.length) return
    view.dispatch({ changes: { from: view.state.doc.length, insert: text.slice(inserted.length, end) } })
    this.#inserted = text.slice(0, end)
  }

  /** Leaves the key to whoever else hears of it. */
  #insertRest(): false {
    this.#insertUntil(this.#text.length)
    return false
  }

  #insertSlice(pinsEnd: boolean): void {
    const { view } = this
    const inserted = this.#inserted
    const text = this.#text
    this.#insertUntil(inserted === '' ? firstEnd(text) : nextEnd(text, inserted.length))
    if (pinsEnd && this.place.current.isAtEnd) {
      this.#returnTo = undefined
      view.scrollDOM.scrollTop = view.scrollDOM.scrollHeight
    }
    if (this.#inserted.length < text.length) this.#frame = requestAnimationFrame(() => this.#insertAfterFrame(pinsEnd))
  }

  /** Until it has measured the lines there the editor only guesses where they are, which takes a few frames. */
  #goBack(frames = 20): void {
    const { scrollDOM } = this.view
    if (this.#returnTo === undefined) return
    if (frames === 0 || Math.abs(scrollDOM.scrollTop - this.#returnTo) < 1) {
      this.#returnTo = undefined
      return
    }
    scrollDOM.scrollTop = this.#returnTo
    requestAnimationFrame(() => this.#goBack(frames - 1))
  }
}

/** Not between the two signs of one line break. */
const firstEnd = (text: string) => FIRST_SLICE_CHARS + (text[FIRST_SLICE_CHARS - 1] === '\r' ? 1 : 0)

function nextEnd(text: string, from: number): number {
  let end = from
  for (let line = 0; line < LINES_OF_A_SLICE; line++) {
    end = text.indexOf('\n', end) + 1
    if (end === 0) return text.length
  }
  return end
}

const mark = Decoration.mark({
  tagName: 'mark',
  attributes: { 'data-json-find': '', style: `color: inherit; background-color: ${FIND_MARK_COLOR}` },
})

function findMarks(find: string): Extension {
  const regexp = findPattern(find)
  if (!regexp) return []
  const matches = new MatchDecorator({ regexp, decoration: mark })
  return ViewPlugin.define<{ marks: DecorationSet; update(update: ViewUpdate): void }>(
    (view) => ({
      marks: matches.createDeco(view),
      update(update) {
        this.marks = matches.updateDeco(update, this.marks)
      },
    }),
    { decorations: ({ marks }) => marks },
  )
}
