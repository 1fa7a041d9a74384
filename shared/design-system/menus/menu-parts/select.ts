import { runReported } from '@quendal/design-system/press/run-reported'
import type { MouseEvent } from 'react'

export type SelectHandler = (event: Event) => unknown

/** A select handler whose rejected promise is told to the person. */
export function reportingSelect<Arguments extends unknown[]>(handler: ((...given: Arguments) => unknown) | undefined) {
  return handler && ((...given: Arguments): void => void runReported(() => handler(...given)))
}

type ClickFacts = Pick<MouseEvent, 'button' | 'metaKey' | 'ctrlKey' | 'shiftKey' | 'altKey'>

export const isNewTabClick = ({ button, metaKey, ctrlKey, shiftKey, altKey }: ClickFacts): boolean =>
  Boolean(button) || metaKey || ctrlKey || shiftKey || altKey

/** For a row that is a link: a new-tab click is the browser's alone, a plain one the handler's alone. */
export function linkItemSelect(handler: SelectHandler | undefined) {
  let click: MouseEvent | undefined
  return {
    onClick(event: MouseEvent): void {
      click = event
    },
    onSelect(event: Event): void {
      const chosenBy = click
      click = undefined
      if (!handler || (chosenBy && isNewTabClick(chosenBy))) return
      // Only now: Radix reports no selection for a click that is already cancelled.
      chosenBy?.preventDefault()
      reportingSelect(handler)?.(event)
    },
  }
}
