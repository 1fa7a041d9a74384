import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { markFocusReturning, useOpener } from '@quendal/design-system/focus/focus-return'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { globalSlot } from '@quendal/kit/global-slot'
import { type RefObject, useId, useLayoutEffect, useRef, useState } from 'react'
import { holdPage } from './page-hold'

/** Keeps the page from scrolling while the sheet is open. */
export function usePageHold(isOpen: boolean, lockScroll: boolean): void {
  const isOpenNow = useLatestRef(isOpen)
  useLayoutEffect(() => {
    if (!isOpen || !lockScroll) return
    const release = holdPage()
    // A sheet that leaves the page while open goes with what it stood over.
    return () => release(!isOpenNow.current)
  }, [isOpen, lockScroll, isOpenNow])
}

const titleHolder = () =>
  globalSlot('quendal.design-system.sheet-title', () => ({ id: undefined as string | undefined }))

/** The id of the sheet's title, while it is open. A second open sheet has one of its own, or one would be read by the other's. */
export function useTitleId(isOpen: boolean): string | undefined {
  const ownId = useId()
  const [titleId, setTitleId] = useState<string>()
  useLayoutEffect(() => {
    if (!isOpen) return
    const holder = titleHolder()
    holder.id ??= ownId
    setTitleId(holder.id === ownId ? 'sheet-title' : ownId)
    return () => {
      if (holder.id === ownId) holder.id = undefined
      setTitleId(undefined)
    }
  }, [isOpen, ownId])
  return titleId
}

/** Gives the sheet the keyboard as it opens, and hands it back as it closes. */
export function useSheetFocus(sheet: RefObject<HTMLElement | null>, isOpen: boolean, initialFocus: boolean): void {
  const openerOf = useOpener(isOpen)
  const wasOpen = useRef(false)
  useLayoutEffect(() => {
    if (isOpen && initialFocus) focusInPlace(sheet.current)
    if (!isOpen && wasOpen.current) {
      const focused = focusedElement()
      if (!focused || sheet.current?.contains(focused)) {
        markFocusReturning()
        focusInPlace(openerOf(sheet.current))
      }
    }
    wasOpen.current = isOpen
  }, [sheet, isOpen, initialFocus, openerOf])
}

/** Puts what scrolls in the sheet back to where it was left. */
export function useKeptScroll(body: RefObject<HTMLElement | null>, isOpen: boolean, keeps: boolean): void {
  const offset = useRef(0)
  useLayoutEffect(() => {
    const element = body.current
    if (!isOpen || !keeps || !element) return
    element.scrollTop = offset.current
    return () => {
      offset.current = element.scrollTop
    }
  }, [body, isOpen, keeps])
}
