import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { POPPER_WRAPPER } from '@quendal/design-system/layers/outside-presses'
import { MENU_PANEL } from '@quendal/design-system/menu-parts/menu-panel'
import { type RefObject, useEffect, useState } from 'react'
import { INFO_EDIT_EVENT, type InfoEditRequest } from './edit-request'

/** What a field opens elsewhere in the page. */
const OPENED_BY_FIELD = `${MENU_PANEL}, ${POPPER_WRAPPER}, [role="dialog"], [role="alertdialog"], [role="listbox"]`
const LOOK_AGAIN_MS = 50
const MOST_LOOKS = 20

/** Calls when the canvas asks for this note or frame to be written in. */
export function useEditRequest(face: RefObject<Element | null>, id: string, onRequest: () => void): void {
  const latest = useLatestRef(onRequest)
  useEffect(() => {
    const canvas = face.current?.closest('.react-flow')
    const answer = (event: Event) => {
      if ((event as CustomEvent<InfoEditRequest>).detail?.id === id) latest.current()
    }
    canvas?.addEventListener(INFO_EDIT_EVENT, answer)
    return () => canvas?.removeEventListener(INFO_EDIT_EVENT, answer)
  }, [face, id, latest])
}

/** A press elsewhere ends the writing, but not one in a menu or dialog that the field has opened. */
export function useEndOfWriting(face: RefObject<Element | null>, isWriting: boolean, end: () => void): void {
  const latest = useLatestRef(end)
  useEffect(() => {
    if (!isWriting) return
    const press = ({ target }: Event) => {
      if (!(target instanceof Element) || face.current?.contains(target) || target.closest(OPENED_BY_FIELD)) return
      latest.current()
    }
    document.addEventListener('pointerdown', press, true)
    return () => document.removeEventListener('pointerdown', press, true)
  }, [face, isWriting, latest])
}

export function focusAtEnd(field: HTMLTextAreaElement | HTMLInputElement): void {
  field.focus({ preventScroll: true })
  field.setSelectionRange(field.value.length, field.value.length)
}

/** Gives the keyboard to the field within the element, which may load a little later. */
export function useFocusWhileWriting(face: RefObject<Element | null>, isWriting: boolean): void {
  useEffect(() => {
    if (!isWriting) return
    let looks = 0
    let timer: ReturnType<typeof setTimeout> | undefined
    const look = () => {
      const field = face.current?.querySelector<HTMLTextAreaElement | HTMLInputElement>('textarea, input')
      if (field) focusAtEnd(field)
      looks += 1
      if (document.activeElement !== field || !field) {
        if (looks < MOST_LOOKS) timer = setTimeout(look, LOOK_AGAIN_MS)
      }
    }
    look()
    return () => clearTimeout(timer)
  }, [face, isWriting])
}

/**
 * The text of a field. While it is written in, it is the field's own: the host's answer comes after the next letter, and
 * would take that away and put the caret at the end.
 */
export function useOwnText(given: string, onChange: (text: string) => void) {
  const [own, setOwn] = useState<string>()
  return {
    value: own ?? given,
    write(text: string) {
      setOwn(text)
      onChange(text)
    },
    /** The field was left: what the host says counts again. */
    settle: () => setOwn(undefined),
  }
}

/** Whoever ends the writing by a key goes on with the box, which else lost the keyboard. */
export const focusBoxOf = (face: Element | null): void =>
  face?.closest<HTMLElement>('.react-flow__node')?.focus({ preventScroll: true })
