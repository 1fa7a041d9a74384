import { cn } from '@quendal/design-system/cn'
import { ErrorActions } from '@quendal/design-system/errors/host-slots'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import {
  type CSSProperties,
  type Ref,
  useEffect,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { type JsonFault, readJsonText } from '../../source/json-text/format'
import { HIGHLIGHT_MAX_CHARS } from '../viewer/colours'
import { FieldEditor } from './field-editor'
import { type CodeLanguage, loadLanguage } from './languages'
import { withEditorBreaks } from './text-change'

export interface CodeFieldHandle {
  /** Replaces the text, by default in a way that the person can undo. `onChange` doesn't hear of it. */
  write(text: string, options?: { readonly canUndo: boolean }): void
  /** Calls `onChange` with what was typed in a long text and still waits for a pause. */
  flush(): void
  /** Selects a stretch, and shows it in the middle. */
  select(from: number, to: number): void
}

export interface CodeFieldProps {
  value: string
  onChange?(text: string): void
  /** Keys are being pressed in a text so long that `onChange` waits for a pause. */
  onTyping?(): void
  onBlur?(): void
  language?: CodeLanguage
  placeholder?: string
  readOnly?: boolean
  minRows?: number
  maxRows?: number
  id?: string
  ariaLabel?: string
  /** Stands under the field in place of what its own check says. Null keeps that quiet, for an owner that checks. */
  error?: string | null
  /** Where in the text the owner's error is. */
  errorOffset?: number
  className?: string
  /** Decided when the field is first drawn. */
  tabIndents?: boolean
  /** Takes the height of its place. */
  fill?: boolean
  /** Without a frame, for a field that lies in one. */
  bare?: boolean
  ref?: Ref<CodeFieldHandle>
}

/** In rem: the height of a line, and of all that is around them. */
const CODE_FIELD_ROW_REM = 0.8125 * 1.55
const CODE_FIELD_FRAME_REM = 1
const CHECKED_AT_ONCE_CHARS = 200_000

const heightOf = (rows: number) => `${rows * CODE_FIELD_ROW_REM + CODE_FIELD_FRAME_REM}rem`

/** What is wrong with a text that should be JSON. A blank text is no mistake: nobody has written it yet. */
const jsonParseError = (text: string): JsonFault | undefined =>
  text.trim() === '' ? undefined : readJsonText(text).fault

export function CodeField(props: CodeFieldProps) {
  const { value, language = 'plain', placeholder, readOnly = false, minRows = 3, maxRows = 18, id, ariaLabel } = props
  const { error, errorOffset, className, tabIndents = true, fill = false, bare = false, ref } = props
  const host = useRef<HTMLDivElement>(null)
  const latest = useLatestRef(props)
  const [editor, setEditor] = useState<FieldEditor>()
  const [typed, setTyped] = useState(value)
  const describedBy = useId()

  useLayoutEffect(() => {
    if (!host.current) return
    const created = new FieldEditor({
      parent: host.current,
      text: latest.current.value,
      tabIndents: latest.current.tabIndents ?? true,
      onChange(text) {
        setTyped(text)
        latest.current.onChange?.(text)
      },
      onTyping: () => latest.current.onTyping?.(),
      onBlur: () => latest.current.onBlur?.(),
    })
    setEditor(created)
    return () => created.destroy()
  }, [latest])

  useLayoutEffect(() => {
    editor?.take(value)
    if (editor) setTyped(editor.text)
  }, [editor, value])
  useImperativeHandle(
    ref,
    () => ({
      write(text, { canUndo } = { canUndo: true }) {
        editor?.write(text, canUndo)
        setTyped(withEditorBreaks(text))
      },
      flush: () => editor?.flush(),
      select: (from, to) => editor?.select(from, to),
    }),
    [editor],
  )

  useLayoutEffect(() => {
    editor?.setOptions({
      readOnly,
      placeholder,
      attributes: {
        ...(id && { id }),
        ...(ariaLabel && { 'aria-label': ariaLabel }),
        'aria-multiline': 'true',
        'aria-describedby': describedBy,
      },
    })
  }, [editor, readOnly, placeholder, id, ariaLabel, describedBy])

  const isColoured = typed.length <= HIGHLIGHT_MAX_CHARS
  useEffect(() => {
    if (!editor || !isColoured) return
    let isGone = false
    loadLanguage(language).then((support) => isGone || editor.setLanguage(support), console.error)
    return () => {
      isGone = true
      editor.setLanguage([])
    }
  }, [editor, language, isColoured])

  const checksItself = language === 'json' && error === undefined && typed.length <= CHECKED_AT_ONCE_CHARS
  const fault = checksItself ? jsonParseError(typed) : undefined
  const message = error ?? (fault && `JSON error: ${fault.message}`)
  const mistakeAt = message ? (errorOffset ?? fault?.offset) : undefined
  // A mistake with a place lies in the text itself. Whoever types is about to mend it, so it shows as guidance, not as
  // an error.
  const isGuidance = mistakeAt !== undefined
  useEffect(() => editor?.mark(mistakeAt), [editor, mistakeAt])

  const style = {
    minHeight: heightOf(minRows),
    ...(!fill && { maxHeight: heightOf(maxRows) }),
  } satisfies CSSProperties
  return (
    <div data-code-field={language} className={cn('flex min-w-0 flex-col', fill && 'min-h-0 flex-1', className)}>
      <div
        ref={host}
        style={style}
        className={cn(
          'flex min-h-0 flex-col overflow-hidden font-mono [&>.cm-editor]:min-h-0 [&>.cm-editor]:flex-1',
          fill && 'flex-1',
          readOnly && 'opacity-80',
          !bare && [
            'rounded-control border bg-background focus-within:border-ring focus-within:ring-2 focus-within:ring-ring/40',
            message ? 'border-destructive' : 'border-border',
          ],
        )}
      />
      <span id={describedBy} className="sr-only">
        {tabIndents && !readOnly && 'Tab indents. To leave the field, press Escape, then Tab. '}
        {message}
      </span>
      {message && (
        <div role="status" className="flex items-center gap-1 px-1 pt-1 text-destructive-ink text-footnote">
          <span className="min-w-0 [overflow-wrap:anywhere]">{message}</span>
          <ErrorActions message={message} {...(isGuidance && { state: 'guidance' })} />
        </div>
      )}
    </div>
  )
}
