import { createContext, use } from 'react'

const InsideToolsContext = createContext(false)
export const InsideToolsProvider = InsideToolsContext.Provider

/** Whether the tool lies in the menu or the sheet of tools, where it is a row with its name. */
export const useInsideTools = (): boolean => use(InsideToolsContext)
