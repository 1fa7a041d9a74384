import { EyeOffGlyph } from '@quendal/icons/glyphs'
import { useBlockMenuRowsOnRef } from '@quendal/rich-content/blocks/menu/scope'
import { useMemo, useRef, useState } from 'react'
import { JsonDocument } from '../viewer/document'
import { hiddenEntry, maskHidden } from './hidden-parts'
import type { JsonPlace } from './use-json-place'

/** The key whose button or list the element lies in. */
export const keyAround = (target: EventTarget | null): string | undefined =>
  target instanceof Element ? target.closest<HTMLElement>('[data-json-key]')?.dataset.jsonKey : undefined

/** Lets people hide the content of the key that they are at, in the menu of the element that gets `box`. */
export function useHiddenKeys({ keys, document }: JsonPlace) {
  const box = useRef<HTMLDivElement>(null)
  const [hidden, setHidden] = useState<readonly string[]>([])
  const [focused, setFocused] = useState<string>()
  const [rowCount, setRowCount] = useState(keys.length)
  if (rowCount !== keys.length) {
    setRowCount(keys.length)
    setHidden([])
  }

  const isFocusedHidden = focused !== undefined && hidden.includes(focused)
  useBlockMenuRowsOnRef(box, [
    focused !== undefined && {
      id: 'hide',
      icon: EyeOffGlyph,
      label: isFocusedHidden ? 'Show content' : 'Hide content',
      run: () => setHidden(isFocusedHidden ? hidden.filter((entry) => entry !== focused) : [...hidden, focused]),
    },
  ])

  return {
    box,
    isHidden: (key: string) => hidden.includes(hiddenEntry(key)),
    focusKey({ target }: { readonly target: EventTarget | null }): void {
      // The menus of the rows lie elsewhere in the page, and leave the focused entry as it is.
      if (target instanceof Node && !box.current?.contains(target)) return
      const key = keyAround(target)
      setFocused(key === undefined ? undefined : hiddenEntry(key))
    },
    /** What is left to see of the place. */
    shown: useMemo(
      () => (hidden.length > 0 ? new JsonDocument(maskHidden(document.json, hidden)) : document),
      [document, hidden],
    ),
  }
}
