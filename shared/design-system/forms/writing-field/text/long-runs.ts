import { hasLongUnbrokenRun } from '@quendal/kit/format'
import { useEffect, useLayoutEffect } from 'react'

const setKerning = (element: HTMLElement, isOff: boolean) => {
  element.style.fontKerning = isOff ? 'none' : ''
}

function bringsLongRun({ data, dataTransfer, inputType }: InputEvent): boolean {
  const text = data ?? dataTransfer?.getData('text/plain')
  if (text) return hasLongUnbrokenRun(text)
  return inputType === 'insertFromPaste' || inputType === 'insertFromDrop'
}

/**
 * Turns kerning off while a text has a very long word, such as a key or a picture's data: the engine would lay the whole
 * word out anew at each letter. Answers whether it has one.
 */
export function useLongRuns(element: HTMLElement | null, text: string): boolean {
  const hasLongRun = text.length > 1000 && hasLongUnbrokenRun(text)
  useLayoutEffect(() => {
    if (element) setKerning(element, hasLongRun)
  }, [element, hasLongRun])
  useEffect(() => {
    if (!element) return
    const beforeInput = (event: InputEvent) => bringsLongRun(event) && setKerning(element, true)
    const afterInput = () => setKerning(element, hasLongRun)
    element.addEventListener('beforeinput', beforeInput)
    // When what came was no long run after all, no redraw will say so.
    element.addEventListener('input', afterInput)
    return () => {
      element.removeEventListener('beforeinput', beforeInput)
      element.removeEventListener('input', afterInput)
    }
  }, [element, hasLongRun])
  return hasLongRun
}
