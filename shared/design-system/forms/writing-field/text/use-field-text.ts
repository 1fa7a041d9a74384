import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { type ChangeEvent, type RefObject, useLayoutEffect, useMemo, useState } from 'react'
import { inOneLine, shownText } from './shown-text'
import { insertAtCaret, type TextElement, writeText } from './write-text'

export interface FieldTextProps<Element extends TextElement> {
  /** Anything; an object shows as JSON. */
  value?: unknown
  defaultValue?: unknown
  readOnly?: boolean
  onChange?(event: ChangeEvent<Element>): void
}

/** An editor of the host in the place of the element. */
export interface TextHandle {
  write(text: string): boolean
  getValue(): string
  getSelection(): { readonly start: number; readonly end: number }
}

interface FieldText<Element extends TextElement> {
  readonly text: string
  onChange(event: ChangeEvent<Element>): void
  /** As it is at this moment. */
  getText(): string
  /** The one way in which the field's own features change the text. */
  write(text: string): boolean
  insert(text: string): boolean
  getSelection(): { readonly start: number; readonly end: number }
}

/** Elements hold their lines parted by line feeds alone, and one-line fields none at all. */
const writable = (element: TextElement, text: string): string =>
  element instanceof HTMLTextAreaElement ? text.replaceAll(/\r\n?/g, '\n') : inOneLine(text)

/** The given text as such an element shows it: without what its type refuses, such as spaces around an address. */
function shownBy(element: TextElement, text: string): string {
  const twin = element.cloneNode() as TextElement
  twin.value = text
  return twin.value
}

export function useFieldText<Element extends TextElement>(
  { value, defaultValue, readOnly, onChange }: FieldTextProps<Element>,
  elementRef: RefObject<Element | null>,
  editor?: RefObject<TextHandle | null>,
): FieldText<Element> {
  const isControlled = value !== undefined
  const [kept, setKept] = useState(() => shownText(defaultValue))
  const given = useMemo(() => shownText(value), [value])
  const text = isControlled ? given : kept
  const latest = useLatestRef({ text, readOnly })

  // Before the first paint: a browser that restores a page fills its fields before the page's code runs.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only what stands there at first can be a restored text.
  useLayoutEffect(() => {
    const element = elementRef.current
    if (!element || element.value === text || element.value === shownBy(element, text)) return
    if (!isControlled) return setKept(element.value)
    const restored = element.value
    if (!onChange || !restored) return
    element.value = ''
    writeText(element, restored)
  }, [])

  const operations = useMemo(() => {
    const getText = () => editor?.current?.getValue() ?? elementRef.current?.value ?? latest.current.text
    return {
      getText,
      write(next: string): boolean {
        if (latest.current.readOnly) return false
        if (editor) return editor.current?.write(next) ?? false
        const element = elementRef.current
        return element !== null && writeText(element, writable(element, next))
      },
      insert: (inserted: string) =>
        !latest.current.readOnly && elementRef.current !== null && insertAtCaret(elementRef.current, inserted),
      getSelection() {
        const { selectionStart, selectionEnd } = elementRef.current ?? {}
        const end = getText().length
        return editor?.current?.getSelection() ?? { start: selectionStart ?? end, end: selectionEnd ?? end }
      },
    }
  }, [elementRef, editor, latest])

  return {
    ...operations,
    text,
    onChange(event) {
      if (!isControlled) setKept(event.currentTarget.value)
      onChange?.(event)
    },
  }
}
