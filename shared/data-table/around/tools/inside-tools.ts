import { createContext, use } from 'react'

const InsideToolsContext = createContext(false)
export const InsideToolsProvider = InsideToolsContext.Provider

/** Whether the tool lies in the menu or the sheet of tools, where it is a row with its name. */
export const useInsideTools = (): boolean => use(InsideToolsContext)

/** Buttons that lead on within the menu or the sheet. */
const KEEPS_OPEN = '[aria-haspopup], [role=combobox], [data-orvek-table-tools-keep-open] *'

/** Whether the press chose a tool, so that the menu or the sheet of them has done its work. */
export function choosesTool(target: EventTarget): boolean {
  const button = target instanceof Element ? target.closest('button') : null
  return button !== null && !button.matches(KEEPS_OPEN)
}
